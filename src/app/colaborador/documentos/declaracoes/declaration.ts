import { asRows, type ServerRow } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { KelNgDateService } from '@framework/dates/date-service';
import type { FileDescriptor } from '@framework/files/util-service';
import { recordWith } from '@framework/records/record-fields';
import { asText } from '@framework/values/texts';
import { isDate } from '@framework/values/value-kinds';

/** A value that the user enters for a declaration. */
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

/** An input's value as the text that the server expects. */
export function parameterText(value: unknown): string {
  if (isDate(value)) return KelNgDateService.getDateStr(value);
  return asText(isRecord(value) ? value['value'] : value);
}

const FORMAT = 'outputFormat=';

/** The file name and type of a produced declaration. Its link contains the format. */
export function declarationFile(description: string, link: string): FileDescriptor {
  const formats = link.split('&').filter((part) => part.startsWith(FORMAT));
  const name = [description, ...formats.map((part) => part.slice(FORMAT.length))].join('.');
  // A phone would take the text before a "/" for a folder.
  const filename = name.replaceAll('/', '-');
  // If the type is given, a gateway's error page isn't saved as if it were the PDF.
  return { filename, mimetype: /\.pdf$/i.test(filename) ? 'application/pdf' : undefined };
}
