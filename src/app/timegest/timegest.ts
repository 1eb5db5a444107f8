import { Component, inject, viewChild } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { injectDialog } from '@core/inject-dialog';
import { nextTurn } from '@core/next-turn';
import { ViewBase } from '@framework/screens/bases/view-base';
import { EventTemplates } from './events/event-templates';
import { TimegestEventsService } from './events/events-service';
import { openHistory } from '@shell/workflow/historic/open-history';

/** The root component of the time area. The area's screens start without waiting for its view. */
@Component({
  selector: 'app-timegest',
  imports: [EventTemplates, RouterOutlet],
  template: '<router-outlet /><event-templates hidden [host]="this" />',
})
export class Timegest extends ViewBase {
  readonly #auth = inject(AuthService);
  readonly #events = inject(TimegestEventsService);
  readonly #dialogs = injectDialog();

  /** The templates that `TimegestEventsService` shows in its dialogs. */
  readonly templates = viewChild.required(EventTemplates);

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo');
  }

  /** Waits, so that the open screen's requests go first: only dialogs need the area's view. */
  override ngOnInit(): void {
    nextTurn(this.ifStillCurrent(() => super.ngOnInit()));
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [String(this.#auth.getAuthUser().userCode)];
  }

  override setConfigurations(): void {
    this.#events.setSelf(this);
    super.setConfigurations();
  }

  openHistory(process: unknown): void {
    openHistory(this.#dialogs, process, this.viewConfig());
  }
}
