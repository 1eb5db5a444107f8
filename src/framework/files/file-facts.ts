export const isImage = (file: File) => file.type.split('/')[0] === 'image';

/** What stands between the name's first and second dot, in capitals: "PDF". */
export const typeText = (file: File) => (file.name.split('.')[1] ?? '').toUpperCase();

/** The files of a control's value, which is "" or nothing until something is attached. */
export const filesIn = (value: unknown): File[] => (Array.isArray(value) ? value : []);
