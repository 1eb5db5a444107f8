import {
  Component,
  ErrorHandler,
  input as inputOf,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatDialog } from '@angular/material/dialog';
import { HttpApiService } from '@core/http/http-api-service';
import { replyTo } from '@core/http/read-reply';
import { ok, refused, settle, shownMessage, type FakeServer } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { EditFormDialogComponent } from '../dialogs/edit-form-dialog';
import { GenericFormDialogComponent } from '../dialogs/generic-form-dialog';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { CardBase } from './card-base';
import { CardDialogBase } from './card-dialog-base';
import { EditFormBase } from './edit-form-base';
import { EditFormValueHelper } from './edit-form-value-helper';
import { FormBase } from './form-base';
import { PageBase } from './page-base';
import { ViewBase } from './view-base';

type Values = Record<string, unknown>;

const input = { visible: true, editable: true };
const required = { ...input, required: true };
const FIELDS = { nome: required, tags: input, codigo: { visible: true } };
// An organisation may require a key for which the form has no input, or make a heading editable.
// That must not prevent a save.
const INSERT = {
  ...FIELDS,
  misspelt: { ...required, addsRequired: true },
  heading: { ...required, type: '1' },
};
const VIEW = { view: { nome: { visible: true } }, edit: FIELDS, insert: INSERT };

const save = vi.fn<(record: Values) => Promise<unknown>>();
const service = { set: save, update: save };
const record = () => ({ id: 5, nome: 'Ana', tags: ['a'], codigo: 'X' });

/**
 * Reads the record without a signal, so the shown value changes only if the form makes Angular
 * render it again.
 */
@Component({ selector: 'stored-name', template: `{{ screen().getValue('nome') }}` })
class StoredName {
  readonly screen = inputOf.required<Pick<FormBase, 'getValue'>>();
}

const TEMPLATE = `
  <stored-name [screen]="this" />
  @if (form().get('nome'); as nome) {
    <input [formControl]="$any(nome)" />
  }
`;

@Component({
  selector: 'plain-form',
  imports: [ReactiveFormsModule, StoredName],
  template: TEMPLATE,
})
class PlainForm extends FormBase {
  constructor() {
    super();
    this.viewName.set('screen');
    this.service.set(service);
    this.mode.set('add');
  }
}

@Component({
  selector: 'edit-form',
  imports: [ReactiveFormsModule, StoredName],
  template: TEMPLATE,
})
class EditForm extends EditFormBase {
  override service = service;

  override childConfigView(): void {
    this.viewName.set('screen');
  }
}

@Component({ template: '' })
class Panel extends ViewBase {}

function type(screen: Pick<FormBase, 'form'>, value: unknown, key = 'nome'): void {
  screen.form().controls[key].markAsDirty();
  screen.form().controls[key].setValue(value);
}

const fab = () => TestBed.inject(KelFabService);
const dialogs = () => TestBed.inject(MatDialog).openDialogs;

async function pressEscape(): Promise<void> {
  document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', keyCode: 27 }));
  await settle();
}

function button(text: string): HTMLButtonElement {
  const buttons = [...document.querySelectorAll('button')];
  return buttons.findLast((it) => it.textContent.trim() === text) as HTMLButtonElement;
}

async function press(text: string): Promise<void> {
  await settle();
  button(text).click();
  await settle();
}

let server: FakeServer;

beforeEach(() => {
  ({ server } = setUpScreen(VIEW));
  save.mockReset().mockResolvedValue({ ...ok('Gravado'), id: 9 });
});

describe.each([PlainForm, EditForm])('%o', (formType) => {
  const open = (content: object) => openScreen<PlainForm | EditForm>(formType, { content });

  it.each([
    ['hides the button when an edit is taken back', record(), false],
    ['keeps the button for a new record', { nome: 'Ana' }, true],
  ])('%s', async (_name, content, stillShown) => {
    const { screen } = await open(content);
    const shownAfter = (value: string) => (type(screen, value), fab().isFabVisible());
    expect(fab().isFabVisible()).toBe(false);
    expect(['Rui', '', 'Ana'].map(shownAfter)).toEqual([true, false, stillShown]);
  });

  it('keeps the floating button while a panel comes and goes, and gives it up on leaving', async () => {
    const { screen, fixture } = await open(record());
    type(screen, 'Rui');
    (await openScreen(Panel, { viewName: 'screen' })).fixture.destroy();
    expect(fab().isFabVisible()).toBe(true);
    fixture.destroy();
    expect(fab().isFabVisible()).toBe(false);
  });

  it('notices a list that its input has changed in place', async () => {
    const { screen } = await open(record());
    const tags = screen.form().value.tags;
    tags.push('b');
    type(screen, tags, 'tags');
    expect(fab().isFabVisible()).toBe(true);
  });

  it('saves the record, and can then save the former value again', async () => {
    const content = record();
    const { screen } = await open(content);
    const emitted = vi.fn();
    (screen instanceof PlainForm ? screen.submitted : screen.onSubmit).subscribe(emitted);
    type(screen, 'Rui');
    await fab().click();

    expect(content).toMatchObject({ ...record(), id: 9, nome: 'Rui' });
    expect(emitted).toHaveBeenCalledExactlyOnceWith(content);
    expect(await shownMessage()).toBe('Gravado');
    expect(fab().isFabVisible()).toBe(false);
    type(screen, 'Ana');
    expect(fab().isFabVisible()).toBe(true);
  });

  const send = (screen: PlainForm | EditForm) =>
    screen instanceof PlainForm ? screen.submit() : screen.update();

  it('sends once when asked twice, and stays as it is when nothing confirms the save', async () => {
    const content = record();
    const { screen } = await open(content);
    save.mockResolvedValue({ status: 3, message: [null], withoutEnvelope: 'single' });
    type(screen, 'Rui');
    await Promise.all([send(screen), send(screen)]);
    expect(save).toHaveBeenCalledOnce();
    expect([content.nome, screen.form().dirty]).toEqual(['Ana', true]);
    expect(await shownMessage()).toContain('possível confirmar se ficou registado');
  });

  it('reports a mistake in the code, and does not say that nothing was saved', async () => {
    const reported = vi.spyOn(TestBed.inject(ErrorHandler), 'handleError').mockReturnValue();
    const { screen } = await open(record());
    save.mockImplementation(async () => new Date(NaN).toISOString());
    await send(screen);
    expect(reported).toHaveBeenCalledOnce();
    expect(await shownMessage()).toContain('Não foi possível confirmar');
  });

  it('saves for the employee for whom it was opened, even if `prepareSending` takes long', async () => {
    const colleagues = TestBed.inject(KelColaboradorService);
    const asked: string[] = [];
    const ask = () => void asked.push(colleagues.getCurrentSelectedColaborador());
    colleagues.setColaborador('1008');
    const { screen } = await open(record());
    save.mockImplementation(async () => (ask(), ok()));
    Object.assign(screen, { prepareSending: async () => (ask(), await settle(), true) });
    type(screen, 'Rui');
    const click = fab().click();
    colleagues.setColaborador('1007');
    await click;
    ask();
    expect(asked).toEqual(['1008', '1008', '1007']);
  });

  it('sends nothing if the session is lost during `prepareSending`', async () => {
    const { screen } = await open(record());
    server.on('check', { status: 0, id: 401, message: ['Missing authentication'] });
    const check = () => replyTo(TestBed.inject(HttpApiService).get('check'));
    Object.assign(screen, { prepareSending: async () => (await check(), true) });
    type(screen, 'Rui');
    await fab().click();
    expect(save).not.toHaveBeenCalled();
    expect(fab().isFabVisible()).toBe(true);
  });

  it("keeps the record's id when the reply names none", async () => {
    const content = record();
    save.mockResolvedValue(ok('Gravado'));
    type((await open(content)).screen, 'Rui');
    await fab().click();
    expect(content).toMatchObject({ id: 5, nome: 'Rui' });
  });

  it('sends each row with its own id, or with none', async () => {
    const content = { id: 5, rows: [{ nome: 'Ana', id: 3 }, { nome: 'Rui' }] };
    await open(content);
    await fab().click();
    expect(content.rows).toEqual([
      { nome: 'Ana', id: 3 },
      { nome: 'Rui', id: '' },
    ]);
  });

  it('after a refusal keeps what was typed in the form, and not in the record', async () => {
    const content = record();
    const { screen, fixture } = await open(content);
    const shownName = () => fixture.nativeElement.querySelector('stored-name').textContent;
    const { reply, answer } = lateReply();
    save.mockReturnValue(reply);
    type(screen, 'Rui');
    fab().click();
    expect([content.nome, fab().isFabVisible()]).toEqual(['Rui', false]);
    await settle();
    expect(shownName()).toBe('Rui');

    answer(refused());
    await settle();
    expect(shownName()).toBe('Ana');
    expect(content).toMatchObject(record());
    expect([screen.form().value.nome, fab().isFabVisible()]).toEqual(['Rui', true]);
  });

  it('shows an old value only if the old record has the key field, and differs', async () => {
    const { screen } = await open({ ...record(), numero: 5, novo: 'sim', vazio: '' });
    const old = { nome: 'Eva', numero: '5', novo: 'Campo vazio', vazio: 'Campo vazio' };
    const shown = () => Object.keys(old).filter((key) => screen.showOld(key));
    screen.keyField = 'cadNre';
    screen.oldContent.set(old);
    expect(shown()).toEqual([]);
    screen.oldContent.set({ ...old, cadNre: '1007' });
    expect(shown()).toEqual(['nome', 'novo']);
  });
});

describe('FormBase', () => {
  it('builds its form again, once, when the mode changes', async () => {
    const { screen, fixture } = await openScreen(PlainForm, { content: record(), mode: 'view' });
    expect(screen.isEditable('nome')).toBe(false);
    const built = vi.fn();
    screen.formChange.subscribe(built);

    fixture.componentRef.setInput('mode', 'add');
    await settle();
    expect(built).toHaveBeenCalledOnce();
    expect([screen.mode(), screen.form().value]).toEqual(['edit', { nome: 'Ana', tags: ['a'] }]);
  });

  it('is unchanged again at the values that look-ups have completed since it opened', async () => {
    const { screen } = await openScreen(PlainForm, { content: record() });
    screen.form().controls['tags'].setValue([{ code: 'a' }]);
    type(screen, 'Rui');
    type(screen, 'Ana');
    expect(screen.form().dirty).toBe(false);
  });

  it('stays not loaded with a view that is not registered', async () => {
    const { screen } = await openScreen(PlainForm, { viewName: 'other' });
    expect([screen.loaded(), screen.formSpec()]).toEqual([false, undefined]);
  });
});

describe('EditFormBase', () => {
  it.each([
    [{ status: -1, message: [{ text: 'Falhou' }] }],
    [['Falhou', 'de todo']],
    [new Error('Falhou')],
    ['Falhou'],
  ])('tells the failure %o and restores the record', async (failure) => {
    const content = { nome: 'Ana' };
    const { screen } = await openScreen(EditForm, { content });
    save.mockImplementation(async ({ id }) => Promise.reject(id === '' && failure));
    type(screen, 'Rui');
    await screen.update();
    expect(await shownMessage()).toBe('Falhou');
    expect(content).toStrictEqual({ nome: 'Ana' });
  });

  it('reports a service that lacks its operation', async () => {
    const reported = vi.spyOn(TestBed.inject(ErrorHandler), 'handleError').mockReturnValue();
    const { screen } = await openScreen(EditForm, { content: record() });
    Object.assign(screen, { service: {} });
    await screen.update();
    expect(reported).toHaveBeenCalledOnce();
  });

  it.each([{ codigo: 0 }, { rows: [{ codigo: false }] }, { morada: { codigo: null, andar: 2 } }])(
    'sends the locked %j as it came',
    async (stored) => {
      const content = { nome: 'Ana', ...stored };
      type((await openScreen(EditForm, { content })).screen, 'Rui');
      await fab().click();
      expect(content).toMatchObject({ nome: 'Rui', ...stored });
    },
  );

  it('leaves a control that the screen has added its own value', () => {
    const filled = new EditFormValueHelper().setValues({}, { extra: new FormControl(3) }, {});
    expect(filled).toEqual({ extra: 3 });
  });

  it('makes its page wait and read again when it is left during a save', async () => {
    @Component({ template: '' })
    class Page extends PageBase<Values> {
      override service = { get: vi.fn(async () => record()) };
      override usePrt = false;
    }
    const { screen: page } = await openScreen(Page, { viewName: 'screen' });
    const { screen, fixture } = await openScreen(EditForm, { content: page.contentEdit() });
    const { reply, answer } = lateReply();
    server.on('set_record', () => reply);
    save.mockImplementation(() =>
      replyTo(TestBed.inject(HttpApiService).post('set_record', {}, { write: true })),
    );
    type(screen, 'Rui');
    fab().click();
    page.viewModeChange('V');
    fixture.destroy();
    await settle();
    expect([page.loaded(), page.service.get.mock.calls.length]).toEqual([false, 1]);

    answer(ok('Pedido registado'));
    await settle();
    expect([page.loaded(), page.contentEdit()]).toEqual([true, record()]);
  });

  it('shows as text only what is no input', async () => {
    const { screen } = await openScreen(EditForm);
    expect(['nome', 'codigo', 'other'].map((it) => screen.isVisible(it))).toEqual([
      false,
      true,
      '',
    ]);
  });

  it.each([
    ['an empty value', { nome: 0, seccao: null }, { nome: '', seccao: true }],
    ['a choice', { nome: { value: 'S' } }, { nome: { value: 'S' } }],
    ['a list of choices', { rows: ['a', { value: 'S' }] }, { rows: ['a', { value: 'S' }] }],
    ['rows', { rows: [{ nome: null, id: 3, x: 1 }] }, { rows: [{ nome: '', id: 3 }] }],
  ])('fills %s', (_name, content, values) => {
    const fields = { nome: {}, seccao: { type: 1 }, rows: {} };
    const filled = new EditFormValueHelper().setValues(content, {}, fields);
    for (const [key, value] of Object.entries(values)) expect(filled[key]).toEqual(value);
  });
});

@Component({
  imports: [EditForm, PlainForm],
  template: `
    <ng-template #plain let-data="data" let-dialog="dialog" let-ref="dialogRef">
      <plain-form
        [content]="data.content"
        [dialogRef]="ref"
        (formChange)="dialog.onFormChanges($event)"
      />
    </ng-template>
    <ng-template #edit let-data="data" let-ref="dialogRef">
      <edit-form [content]="data.content" [dialogRef]="ref" [close]="data.close" />
    </ng-template>
  `,
})
class Opener {
  readonly plain = viewChild.required<TemplateRef<unknown>>('plain');
  readonly edit = viewChild.required<TemplateRef<unknown>>('edit');
  readonly editForm = viewChild.required(EditForm);
  readonly plainForm = viewChild.required(PlainForm);
}

describe('a form in a dialog', () => {
  async function open(kind: 'plain' | 'edit', more = {}) {
    const { screen } = await openScreen(Opener);
    const page = {};
    fab().setContext(page);
    const ref = TestBed.inject(MatDialog).open<
      GenericFormDialogComponent | EditFormDialogComponent
    >(kind === 'plain' ? GenericFormDialogComponent : EditFormDialogComponent, {
      data: { template: screen[kind](), content: record(), ...more },
    });
    const closed = vi.fn();
    ref.afterClosed().subscribe(closed);
    await settle();
    await settle();
    if (ref.componentInstance instanceof EditFormDialogComponent) {
      ref.componentInstance.onFormChange(screen.editForm());
    }
    await settle();
    expect(fab().context()).toBe(page);
    return { form: kind === 'plain' ? screen.plainForm() : screen.editForm(), closed };
  }

  it.each([
    ['plain', 'Confirmar'],
    ['edit', 'CONFIRMAR'],
  ] as const)('%s: asks before Escape drops a change', async (kind, yes) => {
    const { form, closed } = await open(kind);
    type(form, 'Rui');
    await pressEscape();
    form.close();
    expect(dialogs()).toHaveLength(2);
    await pressEscape();
    expect(dialogs()).toHaveLength(1);

    await pressEscape();
    await press(yes);
    await settle();
    expect(closed).toHaveBeenCalledExactlyOnceWith(undefined);
  });

  it('closes with the saved record, and cannot be confirmed unchanged', async () => {
    const { form, closed } = await open('plain');
    expect(button('Confirmar').ariaDisabled).toBe('true');
    type(form, 'Rui');
    await press('Confirmar');
    expect(closed.mock.calls).toMatchObject([[{ ...record(), id: 9, nome: 'Rui' }]]);
  });

  it.each([
    ['plain', 0],
    ['edit', 2],
  ] as const)('%s: cancelling a change leaves %i dialogs', async (kind, count) => {
    type((await open(kind)).form, 'Rui');
    await press('Cancelar');
    expect(dialogs()).toHaveLength(count);
  });

  it.each(['plain', 'edit'] as const)('%s: stays open during its save', async (kind) => {
    const { form } = await open(kind);
    save.mockReturnValue(lateReply().reply);
    type(form, 'Rui');
    await press('Confirmar');
    await press('Cancelar');
    await pressEscape();
    expect(dialogs()).toHaveLength(1);
    expect(document.querySelector('mat-progress-bar')).not.toBeNull();
  });

  it("leaves closing to its container's operation", async () => {
    const close = vi.fn();
    await open('edit', { close });
    await pressEscape();
    expect([close.mock.calls.length, dialogs().length]).toEqual([1, 1]);
  });
});

describe('a card', () => {
  class Member {
    nome: string;
    constructor({ NOME = '' }) {
      this.nome = NOME;
    }
  }

  @Component({ template: '' })
  class MemberDialog extends CardDialogBase<Member> {
    override service = service;
    override type = Member;
    override typeTemplate = class {
      NOME = 'Novo';
    };
  }

  @Component({ template: '' })
  class MemberCard extends CardBase {
    override addComponent = MemberDialog;
    override removeComponent = Opener;
  }

  it('is edited as a copy, and asks for a reload only after a save or a removal', async () => {
    const card = Object.assign(new Member({}), record());
    const { screen } = await openScreen(MemberCard, { card, viewConfig: VIEW });
    const refreshed = vi.fn();
    screen.onRefresh.subscribe(refreshed);
    const reloadsAfter = async (open: () => void, act: () => unknown) => {
      refreshed.mockClear();
      open();
      await settle();
      await act();
      await settle();
      return refreshed.mock.calls.length;
    };
    const [edit, remove] = [() => screen.openEditDialog(), () => screen.openRemoveDialog()];
    const change = () => {
      const dialog: MemberDialog = dialogs()[0].componentInstance;
      expect(dialog.data.card).toBeInstanceOf(Member);
      type(dialog, 'Rui');
      return dialog.update();
    };

    expect(await reloadsAfter(edit, pressEscape)).toBe(0);
    expect(await reloadsAfter(edit, change)).toBe(1);
    expect(await reloadsAfter(remove, () => dialogs()[0].close('other'))).toBe(0);
    expect(await reloadsAfter(remove, () => dialogs()[0].close('refresh'))).toBe(1);
    expect({ ...card }).toEqual(record());
  });

  it('is added from a new record of its type', async () => {
    const data = { mode: 'ADD', viewConfig: VIEW };
    const dialog = TestBed.inject(MatDialog).open(MemberDialog, { data }).componentInstance;
    await settle();
    expect(dialog.content()).toBeInstanceOf(Member);
    expect(dialog.form().value.nome).toBe('Novo');
  });
});
