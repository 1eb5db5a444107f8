import { asRows, type ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import type { FileDescriptor } from '@framework/files/util-service';
import { recordWith } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { isDate } from '@framework/values/value-kinds';

/** Something that a declaration asks for. */
export class DeclarationParameter extends recordWith({
  name: 'name',
  label: 'label',
  /** "INPUT", "DATA" (a date), "DOMG" (a value of the domain `query`) or "TEXTAREA". */
  componentType: 'componentType',
  dataType: 'dataType',
  defaultValue: 'defaultValue',
  obr: 'obr',
  query: 'query',
}) {
  readonly required = this.obr === 'S';

  startValue(): string {
    const { componentType, defaultValue } = this;
    return componentType === 'DATA' ? KelNgDateService.getDateStr(defaultValue) : defaultValue;
  }
}

/** A report about an employee, which the server produces on request. */
export class Declaration extends recordWith({ id: 'id', description: 'description' }) {
  readonly params: DeclarationParameter[];

  constructor(row: ServerRow) {
    super(row);
    this.params = (asRows(row['params']) ?? []).map((param) => new DeclarationParameter(param));
  }
}

/** What an input holds, as the server takes it. */
export function parameterText(value: unknown): string {
  if (isDate(value)) return KelNgDateService.getDateStr(value);
  return asText(isRecord(value) ? value['value'] : value);
}

const FORMAT = 'outputFormat=';

/** The file behind a produced declaration's link, which names the format. */
export function declarationFile(description: string, link: string): FileDescriptor {
  const formats = link.split('&').filter((part) => part.startsWith(FORMAT));
  const name = [description, ...formats.map((part) => part.slice(FORMAT.length))].join('.');
  // A device would take what stands before a "/" for a folder.
  const filename = name.replaceAll('/', '-');
  // With its type announced, a gateway's error page is not saved in a PDF's place.
  return { filename, mimetype: /\.pdf$/i.test(filename) ? 'application/pdf' : undefined };
}
