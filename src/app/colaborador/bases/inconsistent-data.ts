/** What a tab says when it could not be read and its view has no text for that. */
export const INCONSISTENT_DATA = {
  pt: (employee: string, section: string) =>
    `Existe uma inconsistência nos dados do colaborador  ${employee} na secção ${section}`,
  en: (employee: string, section: string) =>
    `${section}${employee && ` of employee ${employee}`} could not be shown.`,
};
