/**
 * The records that a form is saving, each with the end of its save. A form that is taken off the
 * screen meanwhile can tell its page nothing; the record is what the two still share.
 */
export const savesUnderWay = new WeakMap<object, Promise<unknown>>();
