import { HttpHeaders, type HttpParams } from '@angular/common/http';

/**
 * What every server call ends with. Above 0 a success (2 a whole HTTP response, 3 a reply without
 * envelope), 0 a warning, below 0 an error (-2 an HTTP failure, -3 any other).
 * After a failure `message` holds texts, whatever `T` says: ask for the status first.
 */
export interface ApiResponse<T = unknown> {
  id?: number | string;
  status: number;
  message: T[];
  /** With status -2: the HTTP status, 0 without a connection. */
  httpStatus?: number;
}

export const HTTP_FAILURE = -2;
export const OTHER_FAILURE = -3;

/** The request that an error report describes. */
export interface RequestInfo {
  url?: string;
  method?: string;
  data?: unknown;
  options?: RequestOptions;
}

export class HttpOptions {
  constructor(
    public headers = new HttpHeaders({ 'Content-Type': 'application/x-www-form-urlencoded' }),
    public observe?: 'body' | 'response',
    public params?: HttpParams,
    public reportProgress?: boolean,
    public responseType?: 'arraybuffer' | 'blob' | 'json' | 'text',
    public withCredentials?: boolean,
  ) {}
}

export interface RequestOptions extends Partial<HttpOptions> {
  /** A failure is neither shown nor reported: the caller does that. A lost session is still signalled. */
  quiet?: boolean;
}

export type QueryParams = object | object[];
