import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatChipsModule } from '@angular/material/chips';
import dayjs from 'dayjs';
import { from, map } from 'rxjs';
import { isRecord } from '@core/is-record';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { fieldOf } from '@framework/values/field-of';
import { itemsOf } from '@framework/fields/field-values';
import type { FieldConfig } from '@framework/fields/field/field-config';
import {
  autoField,
  chipsField,
  dateField,
  type LookUpSource,
} from '@framework/fields/field/field-records';
import { KelNgUiField } from '@framework/fields/field/field';
import { ViewBase } from '@framework/screens/bases/view-base';
import type { EmployeeListItem } from '@framework/frame/colleague/employee-list-item';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { isDate } from '@framework/values/value-kinds';

const STATES = ['ler', 'vazio', 'editar', 'pendente', 'errado', 'inativo'] as const;
type State = (typeof STATES)[number];

const storedValues = () => ({
  nome: 'Beatriz Exemplo Amostra Modelo',
  quilometros: 0,
  notas: 'Primeira linha.\nSegunda linha.',
  nascimento: '1988-03-14',
  mes: '',
  hora: '09:00',
  turno: { key: 'tarde' },
  local: { key: 'casa' },
  aceito: true,
  responsavel: { cadNre: 1007, nomeCompleto: 'Beatriz Exemplo Amostra Modelo' },
  participantes: [{ cadNre: 1008, nomeCompleto: 'Rui Protótipo Maquete' }],
  parentesco: 'F',
  genero: 'F',
  pagamento: { value: 'M' },
  dependentes: [{ value: 'F' }, { value: 'E' }],
  upload: '',
  attachBtn: '',
  assinatura: '',
  cor: '#7a3e6b',
});

/** Every kind of field, in each state that a screen can put it in. */
@Component({
  selector: 'app-sample-fields',
  imports: [KelNgUiField, KelNgUiPreloader, MatButton, MatChipsModule],
  templateUrl: './sample-fields.html',
  styleUrl: './sample-fields.scss',
})
export class SampleFields extends ViewBase {
  readonly #employees = inject(KelColaboradorService);
  readonly #toolbar = inject(ToolbarService);

  protected readonly states = STATES;
  protected readonly state = signal<State>('editar');
  protected readonly editing = computed(() => !['ler', 'vazio'].includes(this.state()));
  protected readonly sections = signal<{ key: symbol; title: string; fields: FieldConfig[] }[]>([]);
  protected readonly form = new FormGroup<Record<string, FormControl<unknown>>>({});
  protected readonly chooseMe = {
    icon: 'person',
    label: '',
    event: () =>
      this.#searchPeople(this.#employees.getSelectedOrOwn()).subscribe(([me]) =>
        this.form.controls['responsavel'].setValue(me),
      ),
  };
  readonly #changed = toSignal(this.form.events);

  constructor() {
    super();
    this.viewName.set('FenwaAmostras_campos');
  }

  override setConfigurations(): void {
    const stored = { ...storedValues(), regras: this.labelText('regras').split('\n') };
    for (const [key, value] of Object.entries(stored)) {
      const longest = Validators.maxLength(this.getMaxLength(key) || Infinity);
      this.form.setControl(key, new FormControl<unknown>(value, longest));
    }
    this.chooseMe.label = this.labelText('eu');
    this.#toolbar.setHeaderLocation({ order: 1, name: this.labelText('N1') });
    this.drawAgain();
    super.setConfigurations();
  }

  /** Renders the fields anew, as on a screen that hides them while it saves. */
  protected drawAgain(): void {
    this.sections.set(this.#describeFields());
  }

  protected enter(state: State): void {
    const wasEmptied = ['vazio', 'errado'].includes(this.state());
    const { regras } = this.form.getRawValue();
    if (state === 'vazio' || state === 'errado') this.form.reset({ regras });
    else if (wasEmptied) this.form.reset({ ...storedValues(), regras });
    if (state === 'errado') this.form.markAllAsTouched();
    if (state === 'inativo') this.form.disable();
    else this.form.enable();
    this.state.set(state);
    this.drawAgain();
  }

  protected viewValueOf({ name, type }: FieldConfig): unknown {
    if (type === 'file' || type === 'fileDialog') return undefined;
    const { value } = this.form.controls[name];
    if (type === 'date') return this.getDate(value);
    return fieldOf(value, 'meaning') ?? value ?? '';
  }

  /** The value of each control, as a short text. */
  protected held(): [string, string][] {
    this.#changed();
    return Object.entries(this.form.controls).map(([key, { value, dirty }]) => [
      key,
      itemsOf(value).map(shortText).join(', ') + (dirty ? ' ✎' : ''),
    ]);
  }

  #describeFields() {
    const people: LookUpSource<EmployeeListItem> = {
      code: 'cadNre',
      text: 'nomeCompleto',
      search: (text, employee) => this.#searchPeople(employee || text),
    };
    const pictures = { useAvatar: true, showPictureFunction: ({ foto }: EmployeeListItem) => foto };
    const oneOf = (...keys: string[]) => ({
      listOfValues: keys.map((key) => ({ key })),
      showFunction: ({ key }: { key: string }) => this.labelText(key),
      compareFunction: (a: { key: string }, b: { key: string }) => a.key === b.key,
    });
    const sections: Record<string, FieldConfig[]> = {
      textos: [
        { name: 'nome', type: 'text' },
        { name: 'quilometros', type: 'number' },
        { name: 'notas', type: 'textarea' },
        { name: 'nascimento', type: 'date', maxDate: new Date() },
        { ...dateField('mes'), startView: 'multi-year', startAt: '2024-01-01' },
        { name: 'hora', type: 'time' },
        { name: 'cor', type: 'color' },
      ],
      escolhas: [
        { name: 'turno', type: 'select', ...oneOf('manha', 'tarde', 'noite') },
        { name: 'local', type: 'radio', ...oneOf('escritorio', 'casa') },
        { ...autoField('responsavel', people), ...pictures },
        chipsField('participantes', people),
        { name: 'parentesco', type: 'domainSelect', domainName: 'PARENTESCO', ...this.#forced() },
        { name: 'genero', type: 'domainRadio', domainName: 'SEXO', ...this.#forced() },
        { name: 'pagamento', type: 'domainAuto', domainName: 'PAY_CAD_AGR_TP_PAG_SUB_ESC' },
        { name: 'dependentes', type: 'domainChips', domainName: 'PARENTESCO' },
      ],
      outros: [
        { name: 'upload', type: 'file', canUpload: this.editing(), canRemove: this.editing() },
        { name: 'attachBtn', type: 'fileDialog' },
        { name: 'assinatura', type: 'sign' },
        { name: 'regras', type: 'list' },
        { name: 'aceito', type: 'check' },
      ],
    };
    return Object.entries(sections).map(([title, fields]) => ({
      // With a new key, Angular renders the section anew.
      key: Symbol(),
      title,
      fields: fields.map((field) => ({ ...field, ...this.#pendingMarks() })),
    }));
  }

  #forced() {
    return { forceFirst: !['vazio', 'errado'].includes(this.state()) };
  }

  #pendingMarks() {
    if (this.state() !== 'pendente') return {};
    const [oldText, helpText] = [this.labelText('anterior'), this.labelText('ajuda')];
    return {
      showOld: true,
      oldText,
      oldValue: 'O',
      oldMeaning: oldText,
      showHelpText: true,
      helpText,
    };
  }

  #searchPeople(text: string) {
    const found = this.#employees.getColaboradores(this.#employees.getSelectedOrOwn(), text);
    return from(found).pipe(map(({ lista }) => lista));
  }
}

function shortText(value: unknown): string {
  if (isDate(value)) return dayjs(value).format('YYYY-MM-DD');
  if (!isRecord(value)) return String(value).slice(0, 40);
  return `{${value['cadNre'] ?? value['value'] ?? value['key'] ?? value['name']}}`;
}
