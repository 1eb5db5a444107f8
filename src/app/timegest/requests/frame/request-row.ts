import { Component, computed, inject, input } from '@angular/core';
import { KelNgUiTimeAutocomplete } from '@framework/fields/time/time-autocomplete';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';
import { RecordField, type RecordFieldType } from '@framework/records/record-field';
import {
  injectScreenFields,
  RecordScreen,
  type EditScreen,
} from '@framework/records/record-screen';
import { isOvernight } from '@framework/records/follow-answer';
import { readDate } from '@framework/values/read-date';
import { FieldRow } from '@framework/view-config/field-row';

/**
 * A group around the fields of one row, labelled with the employee's name if `ColleagueName` shows
 * one. Put the directive `recordScreen` on it and, in a form with a list of rows, `fieldRow`.
 */
@Component({
  selector: 'request-row',
  imports: [ColleagueName],
  template: `<colleague-name [id]="idOf('whom')" /><ng-content />`,
  styles: `
    :host {
      display: block;
    }

    colleague-name:not(:empty) {
      display: block;
      margin-bottom: var(--kel-space-4);
    }
  `,
  host: { role: 'group', '[attr.aria-labelledby]': "idOf('whom')" },
})
export class RequestRow {
  readonly index = input(0);

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;

  /**
   * An id that is unique in the page, which contains all rows at once. Each label needs the id of
   * its own field.
   */
  idOf(key: string): string {
    return `${key}${this.index() || ''}`;
  }
}

/**
 * One field of a row. A locked field shows its value as text, since that is sent too. A locked time
 * is a disabled input.
 */
@Component({
  selector: 'request-field',
  imports: [KelNgUiTimeAutocomplete, RecordField],
  template: `
    @let kind = type();
    @if (kind !== 'time') {
      @if (fields().isVisible(key())) {
        <record-field
          [id]="id()"
          [key]="key()"
          [type]="kind"
          [domain]="domain()"
          [forceFirst]="forceFirst()"
          [notBefore]="notBefore()"
          [minDate]="nextDay()"
          [startAt]="fields().startDate(startAt())"
        />
      }
    } @else if (fields().isVisible(key()) && fields().control(key()); as control) {
      @let help = screen().getHelpText(key());
      <kel-ng-ui-time-autocomplete
        [id]="id()"
        [controller]="control"
        [label]="screen().getLabel(key())"
        [required]="fields().isRequired(key())"
        [showHelpText]="help"
        [helpText]="help"
      />
    }
  `,
  styles: ':host { display: contents }',
})
export class RequestField {
  readonly key = input.required<string>();
  readonly type = input<RecordFieldType | 'time'>('text');
  readonly domain = input('');
  readonly forceFirst = input(true);
  /** For the end of a period: the key of its start date. */
  readonly notBefore = input('');
  /**
   * The key of another date, at which the calendar of this field opens while the field is empty.
   */
  readonly startAt = input('');

  readonly #row = inject(RequestRow);
  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly fields = injectScreenFields();
  protected readonly id = computed(() => this.#row.idOf(this.key()));
  /** If the hours go past midnight, the earliest possible end is the day after the start. */
  protected readonly nextDay = computed(() => {
    const start = this.fields().startDate(this.notBefore());
    const hours = ['horaInicio', 'horaFim'].map((key) => this.fields().control(key));
    return start && isOvernight(hours) ? readDate(start).add(1, 'day') : undefined;
  });
}

/** The imports that the template of every row needs. */
export const ROW_PIECES = [RequestRow, RequestField, RecordScreen, FieldRow] as const;
