import { asText } from '@framework/values/texts';

export const isImage = (file: File) => file.type.split('/')[0] === 'image';

/** Replaces each "/" in the name: a phone would drop the part before it, as if it were a folder. */
export const fileNameOf = (name: unknown, extension: string) =>
  `${asText(name).replaceAll('/', '-')}.${extension}`;

const OFFICE = 'vnd.openxmlformats-officedocument';
const TYPE_NAMES = new Map([
  [`${OFFICE}.spreadsheetml.sheet`, 'xlsx'],
  ['vnd.ms-excel', 'xls'],
  [`${OFFICE}.presentationml.presentation`, 'pptx'],
  ['vnd.ms-powerpoint', 'ppt'],
  [`${OFFICE}.wordprocessingml.document`, 'docx'],
  ['msword', 'doc'],
]);

/** The short name of a MIME subtype: "docx" for the long one of Word, and "pdf" for "pdf". */
export const shortTypeOf = (subtype: string) => TYPE_NAMES.get(subtype) ?? subtype;

/**
 * Adds the extension of the file's type if the name has none: many devices need it to open a file.
 */
export function withExtension(file: File): File {
  const extension = shortTypeOf(file.type.split('/')[1] ?? '');
  // The end of "Recibo 12.2024" is a year.
  if (/\.(?!\d+$)\w{2,5}$/.test(file.name) || !/^\w{2,5}$/.test(extension)) return file;
  return new File([file], fileNameOf(file.name, extension), { type: file.type });
}

/** The part of the name between its first and second dot, in capitals: "PDF". */
export const typeText = (file: File) => (file.name.split('.')[1] ?? '').toUpperCase();

/** The files in a control's value, which isn't a list until something has been attached. */
export const filesIn = (value: unknown): File[] => (Array.isArray(value) ? value : []);
