/** One error of the client, as the server stores it. */
export interface ErrorReport {
  message: string;
  stack: string;
  location: string;
  app: string;
  schema: string;
  origin: string;
  type: string;
  agent: string;
  user: string;
}
