/** What the portal tells the layout and the error reports about the application. */
export interface AppInfo {
  name: string;
  /** All routes of the menu lie below this one. */
  mainRoute: string;
  version: string;
  /** The product's web page. */
  link: string;
  /** Where the header's settings button leads, below the main route. */
  uiConfigLink: string;
  /** The menu file, relative to the page. Its "/pt/" is replaced by the user's language. */
  menuConfigPath: string;
  /** Whether the page of an entry with sub-entries shows them as cards. */
  autoMenuCards: boolean;
  /** Whether the menu sets the breadcrumbs for the selected entry. */
  autoBreadcrumbs: boolean;
}
