import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  signal,
  viewChild,
  viewChildren,
  type TemplateRef,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialog } from '@angular/material/dialog';
import { MatExpansionModule, MatExpansionPanelHeader } from '@angular/material/expansion';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { injectDialog } from '@core/inject-dialog';
import { isFocusAdrift } from '@core/keep-focus';
import { ViewBase } from '@framework/screens/bases/view-base';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import type {
  ConfirmDialogData,
  DialogResult,
  GenericFormDialogData,
} from '@framework/screens/dialogs/dialog-data';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { KelNgUiRgpdDownloadForm } from '../download/rgpd-download-form';
import { injectConfirmWrite } from '../inject-confirm-write';
import { QuestionText } from '../question-text';
import {
  questionsOf,
  RgpdDownloadParams,
  formatDay,
  type QuestionGroupRow,
  type QuestionRow,
} from '../rgpd-records';
import { RgpdService } from '../rgpd-service';

/** The menu of the floating button: the key of each entry's label, and the method that it runs. */
const MENU = [
  ['labelCreate', 'addConsent'],
  ['labelDownload', 'downloadConsent'],
] as const;

/**
 * All consent titles with their questions, which the user can add, change and delete. Also exports
 * the users' answers.
 */
@Component({
  selector: 'kel-ng-ui-rgpd-admin',
  imports: [KelNgUiRgpdDownloadForm, LoadState, MatButton, MatExpansionModule, QuestionText],
  templateUrl: './rgpd-admin.html',
  styleUrl: './rgpd-admin.scss',
})
export class KelNgUiRgpdAdmin extends ViewBase<QuestionGroupRow[]> {
  /** The title of the panel that was opened last, which is open again after a reload. */
  consenTitle?: string;

  /**
   * `consenTitle` when the list was read. It doesn't follow later changes, which would close
   * panels.
   */
  readonly #openAtStart = signal<string | undefined>(undefined);
  protected readonly panels = computed(() =>
    this.content().map((group) => ({
      group,
      startsOpen: group.title !== undefined && group.title === this.#openAtStart(),
      questions: questionsOf(group).map((row) => ({ row, validity: this.#validityOf(row) })),
    })),
  );

  private readonly exportForm = viewChild.required<TemplateRef<unknown>>('exportForm');
  private readonly headers = viewChildren(MatExpansionPanelHeader);
  readonly #rgpd = inject(RgpdService);
  readonly #http = inject(HttpApiService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #dialogs = injectDialog();
  readonly #allDialogs = inject(MatDialog);
  readonly #confirm = injectConfirmWrite();
  readonly #failed = ownTexts({
    pt: 'Não foi possível carregar as perguntas.',
    en: "The questions couldn't be loaded.",
  });
  readonly #stored = whenStored(() => this.#reload());
  #reading!: Promise<QuestionGroupRow[]>;
  #reloaded = false;

  constructor() {
    super();
    this.viewName.set(`${this.viewService.getAppName()}UiRgpdAdmin`);
    this.content.set([]);
    // A reload removes the button that had the focus, so focus a panel.
    afterRenderEffect(() => {
      const headers = this.headers();
      if (!this.#reloaded || !isFocusAdrift(document)) return;
      (headers.find(({ panel }) => panel.expanded) ?? headers.at(0))?.focus();
    });
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.#reading = askedEarly(this.#stored.latest(() => this.#rgpd.getParamConsents()));
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#reading, (groups) => {
      this.#openAtStart.set(this.consenTitle);
      this.content.set(groups);
    });
  }

  override configFab(): void {
    if (!this.isVisible('fab')) return;
    const items = MENU.filter(([key]) => this.isVisible(key)).map(([key, elem]) => ({
      label: this.getLabel(key),
      elem,
    }));
    this.fabService.take(this, {
      name: this.getLabel('fab') || { pt: 'Ações', en: 'Actions' },
      icon: 'more_vert',
      visible: 'isFabVisible',
      menu: { items, choose: 'runMenuEntry' },
    });
  }

  isFabVisible(): boolean {
    return this.isVisible('fab');
  }

  runMenuEntry(entry: (typeof MENU)[number][1]): void {
    void this[entry]();
  }

  /**
   * Opens the form for a new question. Without `title`, the user also enters a new consent title.
   */
  addConsent(title?: string): void {
    this.#openForm({}, title);
  }

  editConsent(question: QuestionRow): void {
    this.#openForm(question, question.title);
  }

  async deleteConsent({ id }: QuestionRow): Promise<void> {
    const data: ConfirmDialogData = {
      title: this.getLabel('confirmTitleDel'),
      message: this.getLabel('confirmMsgDel'),
    };
    const question = this.#dialogs.open<unknown, DialogResult>(ConfirmDialogComponent, {
      role: 'alertdialog',
      data,
    });
    if ((await firstValueFrom(question.afterClosed()))?.status !== 1) return;
    const deletion = this.#rgpd.deleteParamConsent(id);
    void this.#confirm(deletion, this.labelText('submitSuccessMsg'));
  }

  /** Exports the users' answers to the question, or to all questions if there's none given. */
  async downloadConsent(question?: QuestionRow): Promise<void> {
    const data: GenericFormDialogData = {
      template: this.exportForm(),
      content: new RgpdDownloadParams(question),
      confirmStaysOn: true,
    };
    const dialog = this.#dialogs.open(GenericFormDialogComponent, { width: '600px', data });
    if (!(await this.unlessOvertaken(firstValueFrom(dialog.afterClosed())))) return;
    this.#allDialogs.closeAll();
    this.#http.handleSuccessMessage(this.labelText('submitSuccessMsg'));
    this.#reload();
  }

  protected override defaultErrorText(): string {
    return this.#failed();
  }

  #reload(): void {
    this.#reloaded = true;
    void this.start();
  }

  #openForm(question: QuestionRow, title: string | undefined): void {
    this.#rgpd.setSelectedParamConsent(question);
    this.#rgpd.setTitleParamConsen(title);
    void this.#router.navigate(['RgpdForm'], { relativeTo: this.#route });
  }

  #validityOf({ dt_ini, dt_end }: QuestionRow): string {
    const start = `${this.labelText('labelStartDate')}: ${formatDay(dt_ini)}`;
    return dt_end ? `${start} - ${this.labelText('labelEndDate')}: ${formatDay(dt_end)}` : start;
  }
}
