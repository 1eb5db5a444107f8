/** One breadcrumb. */
export interface HeaderLocation {
  name?: string;
  /** Below the main route, or a full address when it starts with "/". */
  route?: string;
  /** The id of the view whose guided tour and settings link show beside the breadcrumb. */
  group?: string;
  /**
   * The breadcrumb's position. A new breadcrumb replaces the one with the same `order`. The menu
   * uses the `level` of its entries, and most pages use 2.
   */
  order: number | string;
}
