import { asText } from '@framework/values/texts';

export const isImage = (file: File) => file.type.split('/')[0] === 'image';

/** A "/" in a reference or a place would name a folder on the device. */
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

/** "docx" for the long name that its MIME type has, and "pdf" for "pdf". */
export const shortTypeOf = (subtype: string) => TYPE_NAMES.get(subtype) ?? subtype;

/** The file, with its type's extension where its name has none: no device opens it otherwise. */
export function withExtension(file: File): File {
  const extension = shortTypeOf(file.type.split('/')[1] ?? '');
  if (/\.\w{2,5}$/.test(file.name) || !/^\w{2,5}$/.test(extension)) return file;
  return new File([file], fileNameOf(file.name, extension), { type: file.type });
}

/** What stands between the name's first and second dot, in capitals: "PDF". */
export const typeText = (file: File) => (file.name.split('.')[1] ?? '').toUpperCase();

/** The files of a control's value, which is "" or nothing until something is attached. */
export const filesIn = (value: unknown): File[] => (Array.isArray(value) ? value : []);
