/** One breadcrumb. */
export interface HeaderLocation {
  name?: string;
  /** Below the main route, or a full address when it starts with "/". */
  route?: string;
  /** A view id: it picks the guided tour and the settings link. */
  group?: string;
  /** One breadcrumb per order. The menu uses its levels, pages use 2. */
  order: number | string;
}
