import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, type FormArray } from '@angular/forms';
import { By } from '@angular/platform-browser';
import dayjs from 'dayjs';
import { ConfigService } from '@core/config/config-service';
import { ReadFailure } from '@core/http/read-failure';
import { KelNgUiField } from '@framework/fields/field/field';
import { KelNgUiFileUploader } from '@framework/files/uploader/uploader';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { FormBase } from '@framework/screens/bases/form-base';
import { FieldRow } from '@framework/view-config/field-row';
import { ok, settle, type FakeServer } from '@testing/test-client';
import { openScreen, setUpScreen } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { LookUp } from './look-up';
import { RecordCard } from './record-card';
import { RecordField } from './record-field';
import { RecordSaveState } from './record-save-state';
import { RecordScreen } from './record-screen';
import { RecordValue } from './record-value';
import { requireDescription } from './require-description';

const required = (label: string) => ({ label, visible: true, editable: true, required: true });
const FIELDS = {
  nome: required('Nome'),
  oculto: required('Oculto'),
  upload: { visible: true, editable: true, maximumFileSize: '2000' },
  dias: { type: 1, visible: true, editable: true },
  local: required('Local'),
  dia: { label: 'Dia', visible: true },
  fim: { label: 'Fim', visible: true, editable: true },
};

const IMPORTS = [FieldRow, KelNgUiField, RecordField, RecordSaveState, RecordScreen];
const TEMPLATE = `
  @if (loaded()) {
    <div [recordScreen]="this">
      <record-field key="nome" />
      <kel-ng-ui-field [context]="this" [field]="{ name: 'upload', type: 'file' }" />
      @for (row of $any(form().get('dias')).controls; track row) {
        <section [fieldRow]="row">
          <record-field key="dia" />
          <record-field key="local" />
          <kel-ng-ui-field [context]="this" [field]="{ name: 'local', type: 'text' }" />
        </section>
      }
      <record-save-state />
    </div>
  }
`;

@Component({ imports: IMPORTS, template: TEMPLATE })
class PlainForm extends FormBase {
  constructor() {
    super();
    this.mode.set('edit');
  }

  override unchecked(): string[] {
    return ['oculto'];
  }
}

@Component({ imports: IMPORTS, template: TEMPLATE })
class EditForm extends EditFormBase {
  override unchecked(): string[] {
    return ['oculto'];
  }
}

const all = <E extends HTMLElement>(selector: string) => [
  ...document.querySelectorAll<E>(selector),
];

let server: FakeServer;
beforeEach(() => ({ server } = setUpScreen({ view: {}, edit: FIELDS })));

it.each([PlainForm, EditForm])(
  'the fields of %o need only their key, in a row too',
  async (type) => {
    const dias = [
      { local: 'Faro', dia: 'Segunda' },
      { local: 'Beja', dia: 'Quarta' },
    ];
    const content = { id: 1, nome: 'Ana', dias };
    const { screen, fixture } = await openScreen<PlainForm | EditForm>(type, {
      viewName: 'screen',
      content,
    });
    const boxes = all<HTMLInputElement>('input:not([type=file])');
    expect(boxes.map(({ value }) => value)).toEqual(['Ana', 'Faro', 'Faro', 'Beja', 'Beja']);
    expect(boxes.filter(({ required }) => !required)).toEqual([]);
    // The uploader's code is loaded only when a form needs it.
    await waitFor(() => {
      const uploader = fixture.debugElement.query(By.directive(KelNgUiFileUploader));
      expect(uploader.componentInstance.maximumFileSize()).toBe(2000);
    });

    (screen.form().get('dias') as FormArray).removeAt(0);
    boxes[3].value = '';
    boxes[3].dispatchEvent(new Event('input'));
    await settle();
    expect(all('section')[0].textContent).toContain('Quarta');
    expect(all('record-save-state')[0].textContent).toBe('Para gravar, complete: Local');
  },
);

it('a stored date may lie after the latest that can be picked, a new one may not', async () => {
  @Component({
    imports: [RecordField, RecordScreen],
    template: `@if (loaded()) {
      <div [recordScreen]="this"><record-field key="fim" type="date" [maxDate]="today" /></div>
    }`,
  })
  class Dependency extends EditFormBase {
    readonly today = new Date(2026, 2, 5);
  }

  const content = { id: 1, fim: new Date(2030, 5, 30) };
  const { screen } = await openScreen(Dependency, { viewName: 'screen', content });
  const { fim } = screen.form().controls;
  expect(fim.valid).toBe(true);
  fim.setValue(dayjs(new Date(2031, 0, 1)));
  expect(Object.keys(fim.errors ?? {})).toEqual(['matDatepickerMax']);
});

it.each([
  ['pt', '17,5'],
  ['en', '17.5'],
])('in "%s", read mode shows the number as "%s"', async (locale, text) => {
  @Component({
    imports: [RecordField, RecordScreen, RecordValue],
    template: `@if (loaded()) {
      <div [recordScreen]="this">
        <record-value key="dia" type="number" />
        <record-field key="dia" type="number" />
      </div>
    }`,
  })
  class Hours extends EditFormBase {}

  TestBed.inject(ConfigService).setConfigValue('locale', locale);
  await openScreen(Hours, { viewName: 'screen', content: { id: 1, dia: '17.5' } });
  expect(all('.value').map((value) => value.textContent.trim())).toEqual([text, text]);
});

it("a locked field shows its control's current value, and the meaning of a code", async () => {
  @Component({
    imports: [KelNgUiField, RecordField, RecordScreen],
    template: `@if (loaded()) {
      <div [recordScreen]="this">
        <record-field key="dia" type="select" domain="DIAS" />
        <kel-ng-ui-field
          [context]="this"
          [field]="{ name: 'dia', type: 'domainSelect', domainName: 'DIAS', forceFirst: false }"
        />
      </div>
    }`,
  })
  class Days extends EditFormBase {}

  server.on(
    'DIAS',
    ok({ values: ['Segunda', 'Quarta'].map((meaning, value) => ({ value, meaning })) }),
  );
  const { screen } = await openScreen(Days, { viewName: 'screen', content: { id: 1, dia: '0' } });
  const texts = () => all('.value').map((value) => value.textContent.trim());
  expect(texts()).toEqual(['Segunda', 'Segunda']);
  screen.form().controls['dia'].setValue('1');
  await settle();
  expect(texts()).toEqual(['Quarta', 'Quarta']);
});

it('a required field prevents a save even if its list could not be read', async () => {
  const lookUp = new LookUp<{ id: string; nome: string }>({
    code: 'id',
    text: 'nome',
    read: () => Promise.reject(new ReadFailure('lost')),
  });
  @Component({
    imports: [RecordField, RecordScreen],
    template: `@if (loaded()) {
      <div [recordScreen]="this"><record-field key="nome" [lookUp]="lookUp" /></div>
    }`,
  })
  class School extends EditFormBase {
    readonly lookUp = lookUp;
    override needsChange = () => false;
  }

  void lookUp.load();
  const { screen } = await openScreen(School, { viewName: 'screen', content: { id: 1 } });
  await waitFor(() => expect(lookUp.state()).toBe('failed'));
  expect(screen.heldBack()).toContain('Nome');
});

it("a card shows a badge and menu entries of the screen's own, without a view", async () => {
  const run = vi.fn();
  await openScreen(RecordCard, { badge: 'Pago', actions: [{ label: 'Reabrir', run }] });
  expect(all('.wfm-status')[0].textContent).toBe('Pago');
  all('button')[0].click();
  await settle();
  const [entry] = all('[role=menuitem]');
  entry.click();
  expect([entry.textContent.trim(), run.mock.calls.length]).toEqual(['Reabrir', 1]);
});

it("a row's documents need that row's description, and no other", () => {
  const [first, second] = [1, 2].map(
    () => new FormGroup({ upload: new FormControl<File[]>([]), fileDesc: new FormControl('') }),
  );
  const screen = {
    form: signal<FormGroup>(new FormGroup({ first, second })),
    initialFormValues: {},
  };
  for (const row of [first, second]) requireDescription(screen, row);
  second.controls.upload.setValue([new File(['a'], 'a.pdf')]);
  expect([first, second].map(({ controls }) => controls.fileDesc.status)).toEqual([
    'DISABLED',
    'INVALID',
  ]);
});
