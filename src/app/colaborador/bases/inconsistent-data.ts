/** The default error text of a tab that could not be read. */
export const INCONSISTENT_DATA = {
  pt: (employee: string, section: string) =>
    `Existe uma inconsistência nos dados do colaborador  ${employee} na secção ${section}`,
  en: (employee: string, section: string) =>
    `${section}${employee && ` of employee ${employee}`} couldn't be loaded.`,
};
