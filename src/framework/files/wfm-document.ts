/** A document attached to a workflow process, as the server lists it. */
export interface WfmDocument {
  fileName: string;
  /** A path under the server's address, or a full address. */
  link: string;
  /** The MIME type, despite its name. */
  extension: string;
  description?: string;
}

/** Empty for a record without a pending change. */
export type ProcessId = string | number | null | undefined;
