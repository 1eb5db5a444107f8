/** What the portal tells the layout and the error reports about the application. */
export interface AppInfo {
  name: string;
  /** Menu routes lie below it. */
  mainRoute: string;
  version: string;
  /** The product's web page. */
  link: string;
  /** Where the header's settings button leads, below the main route. */
  uiConfigLink: string;
  /** The Portuguese menu file, relative to the page. It holds the folder "/pt/". */
  menuConfigPath: string;
  /** An entry with sub-entries shows them as cards. */
  autoMenuCards: boolean;
  /** The breadcrumbs follow the selected entry. */
  autoBreadcrumbs: boolean;
}
