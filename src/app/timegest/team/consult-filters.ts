import { Component, computed, inject, input, type OnDestroy, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { of, Subscription, tap, type Observable } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { isRecord } from '@core/is-record';
import { newCodes } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import type { ConfigAuto } from '@framework/fields/field/field-config';
import { autoField } from '@framework/fields/field/field-records';
import { fieldOf } from '@framework/values/field-of';
import { asText } from '@framework/values/texts';
import { isTyped } from '@framework/view-config/validation/unsettled';
import type { HuxNgEventsBase } from './consult-base';
import { HuxNgEventsService } from './consult-service';

/**
 * The keys of code and description in each field's rows. Keep the order of the fields: a choice
 * clears those after it.
 */
const ROW_KEYS = {
  estruturas: ['CD_ESTRUTURA', 'DS_COMP'],
  estabelecimentos: ['CD_ESTAB', 'DS_COMP'],
  areasFuncionais: ['CD_AREAF', 'CD_AREAF_DS_COMP'],
  users: ['CAD_NRE_EMPLOYEE', 'CAD_NRE_EMPLOYEE_NOME_COMP'],
} as const;

type FilterKey = keyof typeof ROW_KEYS;
type FilterRow = Partial<Record<(typeof ROW_KEYS)[FilterKey][number], unknown>>;

const FILTER_KEYS = Object.keys(ROW_KEYS) as FilterKey[];

/**
 * The content of the filters drawer: the search for employees, three fields that narrow it, and
 * "add all".
 */
@Component({
  selector: 'consult-filters',
  imports: [KelNgUiField, MatButton],
  template: `
    @let page = consult();
    @for (field of fields(); track field.key) {
      <!-- "users" exists even if it is hidden: "add all" takes the employees from its list. -->
      @if (field.key === 'users' || page.isVisible(field.key)) {
        <kel-ng-ui-field
          [hidden]="!page.isVisible(field.key)"
          type="auto"
          [id]="field.key"
          [controller]="controls[field.key]"
          [placeholder]="page.getLabel(field.key)"
          [isVisible]="true"
          [isEditable]="true"
          [isRequired]="false"
          [configAuto]="field.config"
        />
      }
    }
    @if (page.isVisible('addAllBtn')) {
      <button
        matButton="outlined"
        type="button"
        disabledInteractive
        [disabled]="!page.canAddAll()"
        (click)="page.addAll()"
      >
        {{ page.labelText('addAllBtn') }}
      </button>
    }
  `,
  // The drawer only lays out its direct children, and these are one level deeper.
  styles: `
    :host {
      display: contents;
    }

    kel-ng-ui-field {
      flex: 1 1 200px;
      min-width: 0;
    }

    button {
      margin-block: var(--kel-space-2) var(--kel-space-4);
    }

    @media (max-width: 599.98px) {
      kel-ng-ui-field,
      button {
        flex-basis: 100%;
        margin-top: 0;
      }
    }
  `,
})
export class ConsultFilters implements OnInit, OnDestroy {
  readonly consult = input.required<HuxNgEventsBase>();

  readonly #service = inject(HuxNgEventsService);
  readonly #httpServer = inject(HttpApiService).getHttpServer();
  readonly #watching = new Subscription();

  protected readonly controls = {
    estruturas: new FormControl<unknown>(null),
    estabelecimentos: new FormControl<unknown>(null),
    areasFuncionais: new FormControl<unknown>(null),
    users: new FormControl<unknown>(null),
  };

  protected readonly fields = computed(() => {
    const service = this.#service;
    const employee = this.consult().employee();
    return [
      this.#field('estruturas', (text) => service.getEstruturas(employee, text)),
      this.#field('estabelecimentos', (text) => service.getEstabelecimentos(employee, text)),
      this.#field('areasFuncionais', (text) => service.getAreasFuncionais(text)),
      this.#field('users', (text) => this.#searchPeople(text), {
        filterMode: this.consult().type() === 'GE' ? 'local' : 'server',
        descValidator: ROW_KEYS.users[1],
        dependsOn: () => this.#narrowing().join(),
        useAvatar: true,
        httpServer: this.#httpServer,
        showPictureFunction: (row) => asText(fieldOf(row, 'PHOTOURL')),
      }),
    ];
  });

  ngOnInit(): void {
    FILTER_KEYS.slice(0, -1).forEach((key, index) =>
      this.#whenChosen(key, () => this.#clear(FILTER_KEYS.slice(index + 1))),
    );
    this.#watching.add(
      this.controls.users.valueChanges.subscribe(() => this.consult().add(this.#codeOf('users'))),
    );
  }

  ngOnDestroy(): void {
    this.#watching.unsubscribe();
  }

  /** Runs `act` when another item is chosen in the field, and when the choice is cleared. */
  #whenChosen(key: FilterKey, act: () => void): void {
    this.#watching.add(newCodes(this.controls[key], () => this.#codeOf(key)).subscribe(act));
  }

  #clear(keys: FilterKey[]): void {
    // Otherwise "add all" could add the previous filter's people until the new search succeeds.
    if (this.consult().type() === 'F') this.consult().acUsers.set([]);
    for (const key of keys) this.controls[key].setValue('');
  }

  #codeOf(key: FilterKey): string {
    const { value } = this.controls[key];
    return isRecord(value) ? asText(value[ROW_KEYS[key][0]]) : '';
  }

  #narrowing(): string[] {
    return FILTER_KEYS.slice(0, -1).map((key) => this.#codeOf(key));
  }

  #searchPeople(text: string) {
    // Once a person is picked, the field contains their name. Don't search for it, since "add all"
    // must still add everybody.
    return this.#peopleFor(isTyped(this.controls.users) ? text : '').pipe(
      tap((rows) => this.consult().acUsers.set(rows)),
    );
  }

  #peopleFor(text: string) {
    const [type, employee] = [this.consult().type(), this.consult().employee()];
    if (type === 'GE') return of(this.#service.getTeamMembersAc());
    if (type !== 'F') return this.#service.getUsersManager(employee, text);
    const [structure, establishment, area] = this.#narrowing();
    return this.#service.getUsers(employee, text, structure, establishment, area);
  }

  #field(key: FilterKey, search: (text: string) => Observable<FilterRow[]>, more: ConfigAuto = {}) {
    const helpText = this.consult().getHelpText(key);
    const [code, name] = ROW_KEYS[key];
    const show = (row: FilterRow) => [row[code], row[name]].map(asText).filter(Boolean).join(' - ');
    const config: ConfigAuto = {
      ...autoField<FilterRow>(key, { code, text: code, show, search }),
      helpText,
      showHelpText: !!helpText,
      ...more,
    };
    return { key, config };
  }
}
