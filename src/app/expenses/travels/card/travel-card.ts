import { Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { viewChild, type TemplateRef } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { asRows, nothingIfUnread } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { TourStep } from '@core/tour/tour-step';
import { StepperDialog } from '@framework/fields/stepper/stepper-form-dialog';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import { UnreadList } from '@framework/screens/unread-list';
import { EditFormDialogComponent } from '@framework/screens/dialogs/edit-form-dialog';
import { fieldOf } from '@framework/values/field-of';
import { readAmount } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import { HistoricDialogComponent } from '@shell/workflow/historic/historic-dialog';
import { ExpensesService, TRAVEL_DETAIL_VERSION } from '../../expenses-service';
import { StateValue } from '../../state-value';
import { TravelForm } from '../travel-form';
import { TravelRating } from '../travel-rating';
import type { TravelAction, TravelRecord } from '../travel-rows';
import { TravelService } from '../travel-service';
import { DisplacementList } from './displacement-list';
import { RatingValue } from './rating-value';
import { routeOf, SUBMITTED_TEXTS, TravelChanges } from './travel-changes';
import { TravelRatingForm } from './travel-rating-form';

const TOTAL = new Intl.NumberFormat('pt-PT', { minimumFractionDigits: 2 });

/**
 * The card of one travel. Its menu depends on the travel's state, and its texts come from the
 * parent screen's view.
 */
@Component({
  selector: 'travel-card',
  imports: [
    DisplacementList,
    MatButton,
    MatIcon,
    MatProgressBar,
    RatingValue,
    RecordCard,
    RecordScreen,
    RecordValue,
    StateValue,
    TourStep,
    TravelRatingForm,
    UnreadList,
  ],
  templateUrl: './travel-card.html',
  styleUrl: './travel-card.scss',
})
export class TravelCard extends ReadCardBase<undefined> {
  readonly travel = input.required<TravelRecord>();
  /** True in the approvals, where the travel can only be viewed and rated. */
  readonly workFlow = input(false);
  /**
   * The parent screen. If it has a `travelTemplate` (or a signal of one), the card's menu opens the
   * travel in a dialog, except in the phone app.
   */
  readonly context = input<object>();
  /** The suffix of this card's step names in a guided tour. */
  readonly index = input<number>();
  readonly onRefresh = output<true>();
  /** Emits just before the travel's page opens. */
  readonly opened = output();

  readonly #travels = inject(TravelService);
  readonly #http = inject(HttpApiService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #lifetime = inject(DestroyRef);
  readonly #dialog = injectDialog();
  readonly #submitted = ownTexts(SUBMITTED_TEXTS);
  readonly #noFiles = ownTexts({
    pt: 'Esta viagem não tem documentos.',
    en: 'This trip has no documents.',
  });
  readonly #expenses = inject(ExpensesService);
  /** Older servers have no data for the detail page, so it would close at once. */
  readonly #hasDetail = computed(() => this.#expenses.isVersionAct(TRAVEL_DETAIL_VERSION));
  readonly #opening = signal(false);
  readonly #changes = new TravelChanges(() => this.#refresh());
  private readonly ratingTemplate = viewChild.required<TemplateRef<unknown>>('ratingTemplate');

  protected readonly onPhone = inject(ConfigService).isAppMobile();
  protected readonly waitText = ownTexts({
    pt: 'A processar',
    en: 'Processing',
  });
  protected readonly readFailedText = ownTexts({
    pt: 'Não foi possível carregar as deslocações.',
    en: "The legs of this trip couldn't be loaded.",
  });
  protected readonly busy = computed(() => this.#opening() || this.#changes.sending());
  protected readonly heading = computed(() => routeOf(this.travel()));
  protected readonly total = computed(() => {
    const total = this.travel().TOT_EXPENSES || '0';
    const amount = readAmount(total);
    return amount === undefined ? total : TOTAL.format(amount);
  });
  protected readonly offersDetail = computed(
    () =>
      this.#hasDetail() &&
      !this.workFlow() &&
      this.travel().STATUS !== 'O' &&
      this.isVisible('labelConsultar'),
  );

  protected readonly actions = computed((): CardAction[] => {
    const travel = this.travel();
    const own = !this.workFlow();
    const [open, sent] = [own && travel.STATUS === 'O', own && travel.STATUS !== 'O'];
    const canConsult = !open && !this.onPhone && (this.#hasDetail() || !!this.#template());
    const entries = [
      ['menuEdit', 'edit', open, () => this.#edit()],
      ['menuRate', 'star', travel.STATUS === 'Z', () => this.#rate()],
      ['menuClose', 'send', open, () => this.#changes.close(travel)],
      ['menuDelete', 'delete', open, () => this.#changes.delete(travel)],
      ['labelViewTravel', 'visibility', canConsult, () => this.#consult()],
      ['menuHistorico', 'history', sent, () => this.#showHistory()],
      ['menuFiles', 'download', sent, () => this.#saveFiles()],
    ] as const;
    const unlessBusy = (run: () => unknown) => () => void (this.busy() || run());
    const fromServer = (own && asRows<TravelAction>(travel.ACTIONS)) || [];
    return [
      ...entries
        .filter(([, , offered]) => offered)
        .map(([key, icon, , run]) => ({ key, icon, run: unlessBusy(run) })),
      ...fromServer.map((action) => ({
        label: action.Label,
        icon: 'rule',
        run: unlessBusy(() => this.#changes.take(action, this.viewConfig())),
      })),
    ];
  });

  openDetail(): void {
    const travel = this.travel();
    this.#travels.setSelectedTravel(travel);
    this.#travels.setPlanning(false);
    this.#travels.setShowOptExpDetail(travel.STATUS === 'C' || travel.STATUS === 'T');
    this.opened.emit();
    void this.#router.navigate(['detail'], { relativeTo: this.#route });
  }

  async #edit(): Promise<void> {
    const form = await this.#readWhole();
    if (!form) return;
    if (!this.#template()) {
      this.opened.emit();
      return void this.#router.navigate(['viagen'], { relativeTo: this.#route });
    }
    if (!fieldOf(await this.#openSteps('EDIT', form), 'id')) return;
    this.#http.handleSuccessMessage(this.#submitted());
    this.#refresh();
  }

  async #consult(): Promise<void> {
    if (!this.#template()) return this.openDetail();
    // Nothing is saved from here, so a part that can't be read must not hide the others.
    const form = (await this.#readWhole()) ?? new TravelForm(this.travel());
    if (!this.#hasUserLeft()) await this.#openSteps('VIEW', form);
  }

  /**
   * Whether the user has left the screen, or is leaving it while the next screen's code still
   * loads.
   */
  #hasUserLeft(): boolean {
    return this.#lifetime.destroyed || !!this.#router.currentNavigation();
  }

  /**
   * Reads the whole travel and makes it the selected form. Gives `undefined` if that fails, if
   * another form is selected meanwhile, or if the user leaves.
   */
  async #readWhole(): Promise<TravelForm | undefined> {
    this.#opening.set(true);
    const form = await this.#travels
      .getAllTravelInfo(this.travel(), this.onPhone)
      .catch(nothingIfUnread)
      .finally(() => this.#opening.set(false));
    if (!form || form !== this.#travels.getSelectedTravelForm()) return undefined;
    if (this.#hasUserLeft()) this.#travels.setSelectedTravelForm(undefined);
    return this.#travels.getSelectedTravelForm();
  }

  #template(): unknown {
    const template = !this.onPhone && fieldOf(this.context(), 'travelTemplate');
    return typeof template === 'function' ? template() : template;
  }

  #openSteps(mode: 'EDIT' | 'VIEW', card: TravelForm): Promise<unknown> {
    const data = {
      mode,
      viewName: 'FenwaExpenses_Set_Travel',
      template: this.#template(),
      id: this.travel().ID,
      card,
    };
    return firstValueFrom(this.#dialog.open(StepperDialog, { data }).afterClosed());
  }

  #rate(): void {
    const travel = this.travel();
    const card = new TravelRating(travel);
    const data = { mode: 'EDIT', template: this.ratingTemplate(), id: travel.ID, card };
    this.#dialog
      .open(EditFormDialogComponent, { width: '500px', data })
      .afterClosed()
      .subscribe((rating) => fieldOf(rating, 'id') && this.#refresh());
  }

  #showHistory(): void {
    const modelId = asText(this.travel().WFM_INS_MDL_ID);
    const data = { mode: 'EDIT', modelId, colaborador: {}, viewConfig: this.viewConfig() };
    this.#dialog.open(HistoricDialogComponent, { width: '500px', data });
  }

  #saveFiles(): void {
    const link = this.travel().ZIP_ATTACHMENTS_DOWNLOAD;
    // Without a link, the server's front page would be downloaded as the archive.
    if (!link) this.#http.handleErrorMessage(this.#noFiles(), null, 0);
    else this.#travels.setDownloadZip(this.travel());
  }

  #refresh(): void {
    if (!this.#lifetime.destroyed) this.onRefresh.emit(true);
  }
}
