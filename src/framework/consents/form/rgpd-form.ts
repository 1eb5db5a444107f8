import { Component, DestroyRef, inject, model } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import type { ApiResponse } from '@core/http/api-response';
import { isRecord } from '@core/is-record';
import { KelNgUiEditor, staysInside } from '@framework/editor/editor';
import type { EditorConfig } from '@framework/editor/editor-config';
import { showsSomething } from '@framework/editor/html/clean-html';
import { escapeHtml, unescapeHtml } from '@framework/editor/html/html-references';
import { EditorToolbarViewConfigService } from '@framework/editor/toolbar/toolbar-view-config-service';
import { KelNgUiField } from '@framework/fields/field/field';
import { autoField } from '@framework/fields/field/field-records';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { RecordSaveState } from '@framework/records/record-save-state';
import { RecordScreen } from '@framework/records/record-screen';
import { operationOf } from '@framework/screens/bases/call-service';
import { FormBase } from '@framework/screens/bases/form-base';
import { LoadState } from '@framework/screens/load-state';
import { asText } from '@framework/values/texts';
import { KelNgValidationMsg } from '@framework/view-config/validation/validation-message';
import { PeriodFields } from '../period-fields';
import { RgpdQuestionForm, type QuestionRow, type UserType } from '../rgpd-records';
import { RgpdService } from '../rgpd-service';

/**
 * The form for a new question, or for one that the user has chosen in the administration screen.
 */
@Component({
  selector: 'kel-ng-ui-rgpd-form',
  imports: [
    KelNgUiEditor,
    KelNgUiField,
    KelNgValidationMsg,
    LoadState,
    MatButton,
    MatIcon,
    PeriodFields,
    ReactiveFormsModule,
    RecordSaveState,
    RecordScreen,
  ],
  templateUrl: './rgpd-form.html',
  styleUrl: './rgpd-form.scss',
})
export class KelNgUiRgpdForm extends FormBase<RgpdQuestionForm> {
  /** The consent title that the question belongs to. */
  readonly title = model<string>();

  /** The editor's HTML. If it shows no text or picture, the control `text` has "" instead. */
  protected readonly editedHtml = new FormControl('', { nonNullable: true });
  protected editorConfig: EditorConfig = {};
  protected readonly userTypeField = autoField<UserType>('tipoUsuario', {
    code: 'id',
    text: 'value',
    show: userTypeText,
    search: (text, id, type) => this.#rgpd.getTipoUsuarioAC(userTypeText(type ?? text), id),
  });

  readonly #rgpd = inject(RgpdService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #shell = inject(ToolbarService);
  readonly #editorView = inject(EditorToolbarViewConfigService);
  readonly #lifetime = inject(DestroyRef);
  #question?: QuestionRow;
  /** The text as the server stores it: escaped HTML. */
  #storedText = '';

  constructor() {
    super();
    this.viewName.set(`${this.viewService.getAppName()}UiRgpdForm`);
    this.service.set(this.#rgpd);
    this.submitFn.set(operationOf(this.#rgpd, 'submitParamConsent'));
    this.editedHtml.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.#takeEdit());
  }

  override ngOnInit(): void {
    const question = (this.#question = this.#rgpd.getSelectedParamConsent());
    this.title.set(this.#rgpd.getTitleParamConsen());
    // Replace this address in the history. Otherwise "back" would lead here again and again.
    if (!question) return this.goBack({ replaceUrl: true });
    const content = new RgpdQuestionForm(question);
    this.#storedText = content.text;
    this.content.set(content);
    this.id.set(content.id);
    this.mode.set(content.id === '' ? 'insert' : 'edit');
    // Read the toolbar's view in parallel, so that it doesn't appear late and push the text down.
    void this.#editorView.getViewConfig();
    super.ngOnInit();
  }

  override setConfigurations(): void {
    const html = unescapeHtml(this.#storedText);
    this.editedHtml.reset(html, { emitEvent: false });
    this.content().text = orEmpty(html);
    this.editorConfig = {
      editable: this.isEditable('text'),
      spellcheck: true,
      height: '15rem',
      minHeight: '5rem',
      placeholder: this.labelText('text') + (this.isRequired('text') ? ' *' : ''),
      translate: 'no',
    };
    this.#shell.setHeaderLocation({
      name: this.labelText('locationLabel'),
      route: this.#router.url,
      group: this.viewName(),
      order: 5,
    });
    super.setConfigurations();
  }

  override setFormDefaultValues(): void {
    const title = this.title();
    if (title) this.content().titleCons = title;
    if (title || this.isEditMode()) this.form().get('titleCons')?.disable();
    super.setFormDefaultValues();
  }

  /** Escapes the text only in the record: in the control, the longer text could be invalid. */
  override getFormValues(): void {
    super.getFormValues();
    const { dirty, value } = this.editedHtml;
    this.content().text = dirty ? escapeHtml(orEmpty(value)) : this.#storedText;
  }

  override onSubmitSuccess(reply: ApiResponse): void {
    // Clear the selected question. Otherwise, the browser's "back" would open it with its old text,
    // and a save would restore that.
    if (this.#rgpd.getSelectedParamConsent() === this.#question) {
      this.#rgpd.setSelectedParamConsent(undefined);
    }
    this.form().markAsPristine();
    this.content().id = reply.id ?? this.content().id;
    this.httpService.handleSuccessMessage(this.labelText('submitSuccessMsg'));
    // If the user has already gone to another screen, they stay there.
    if (this.#lifetime.destroyed) return;
    this.id.set(this.content().id);
    const dialogRef = this.dialogRef();
    if (dialogRef) return dialogRef.close(reply);
    this.submitted.emit(this.content());
    this.goBack();
  }

  goBack({ replaceUrl = false } = {}): void {
    void this.#router.navigate(['../'], { relativeTo: this.#route, replaceUrl });
  }

  /**
   * Marks the text as touched when the focus leaves the whole editor. The text's own `blur` would
   * also fire at each click on the toolbar.
   */
  protected leaveText(event: FocusEvent): void {
    if (!staysInside(event)) this.form().get('text')?.markAsTouched();
  }

  #takeEdit(): void {
    const control = this.form().get('text');
    control?.markAsTouched();
    control?.markAsDirty();
    control?.setValue(orEmpty(this.editedHtml.value));
  }
}

function orEmpty(html: string): string {
  return showsSomething(html) ? html : '';
}

function userTypeText(type: unknown): string {
  if (!isRecord(type)) return asText(type);
  const [id, value] = [asText(type['id']), asText(type['value'])];
  return id ? `${id} - ${value}` : value;
}
