import { Component, inject, signal } from '@angular/core';
import { MatDivider } from '@angular/material/divider';
import { MatIcon } from '@angular/material/icon';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { askedEarly } from '@core/asked-early';
import { AuthService } from '@core/auth/auth-service';
import { ownTexts } from '@core/config/own-texts';
import { isRefusal, type ApiResponse } from '@core/http/api-response';
import { failRead, replyTo } from '@core/http/read-reply';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { injectConfirmWrite } from '../inject-confirm-write';
import { QuestionText } from '../question-text';
import type { RgpdConsent, RgpdQuestionGroupList } from '../rgpd-records';
import { RgpdService } from '../rgpd-service';

/**
 * The questions put to the signed-in user, each with the toggle that gives or withdraws consent.
 */
@Component({
  selector: 'kel-ng-ui-rgpd-user',
  imports: [LoadState, MatDivider, MatIcon, MatSlideToggle, QuestionText],
  templateUrl: './rgpd-user.html',
  styleUrl: './rgpd-user.scss',
})
export class KelNgUiRgpdUser extends ViewBase<RgpdQuestionGroupList> {
  readonly cntPendConsents = signal(0);

  /** The ids of the questions whose answer is being saved. */
  protected readonly waiting = signal<string[]>([]);
  protected readonly texts = ownTexts({
    pt: {
      given: 'Consentimento dado',
      pending: 'Consentimento por dar',
      questions: 'Perguntas:',
      failed: 'Não foi possível carregar os consentimentos.',
    },
    en: {
      given: 'Consent given',
      pending: 'Consent not given',
      questions: 'Questions:',
      failed: "The consents couldn't be loaded.",
    },
  });

  readonly #rgpd = inject(RgpdService);
  readonly #auth = inject(AuthService);
  readonly #confirm = injectConfirmWrite();
  /**
   * Reads the questions again after a save. They stay in view, since the user may be answering
   * others.
   */
  readonly #stored = whenStored(() => {
    const show = (groups: RgpdQuestionGroupList) => this.#show(groups);
    void this.unlessOvertaken(this.#read()).then(show, (failure) => this.handleError(failure));
  });
  /** The reply that opened the consent session. Kept, so that a new read doesn't open another. */
  #session?: ApiResponse;
  #reading!: Promise<RgpdQuestionGroupList>;

  constructor() {
    super();
    this.viewName.set(`${this.viewService.getAppName()}UiRgpdUser`);
    this.content.set([]);
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.#session = undefined;
    this.#reading = askedEarly(this.#read());
  }

  override setConfigurations(): void {
    void this.showWhenRead(this.#reading, (groups) => this.#show(groups));
  }

  /** Saves the toggle's new state. After a failure, the toggle returns to the old one. */
  async submitConsent(question: RgpdConsent, toggle: { checked: boolean }): Promise<void> {
    const given = toggle.checked;
    if (this.waiting().includes(question.id)) {
      // A second tap came before the toggle was rendered as disabled.
      toggle.checked = !given;
      return;
    }
    this.waiting.update((ids) => [...ids, question.id]);
    const userId = String(this.#auth.getAuthUser().userId);
    const request = this.#rgpd.submitConsent({ id: question.id, userId, valid: given ? '1' : '0' });
    if (await this.#confirm(request, this.labelText('submitSuccessMsg'))) {
      question.consentGivenDate = given ? String(Date.now()) : '';
      this.#count();
    } else {
      toggle.checked = !given;
    }
    this.waiting.update((ids) => ids.filter((id) => id !== question.id));
  }

  protected override defaultErrorText(): string {
    return this.texts().failed;
  }

  #read(): Promise<RgpdQuestionGroupList> {
    return this.#stored.latest(async () => {
      const session = this.#session ?? (await replyTo(this.#rgpd.submitLoginConsent()));
      if (session.status <= 0) return isRefusal(session) ? [] : failRead(session, 'session');
      this.#session = session;
      return this.#rgpd.getConsents();
    });
  }

  #show(groups: RgpdQuestionGroupList): void {
    this.content.set(groups);
    this.#count();
  }

  #count(): void {
    const questions = this.content().flatMap(({ detalhe }) => detalhe);
    this.cntPendConsents.set(questions.filter(({ consentGivenDate }) => !consentGivenDate).length);
  }
}
