import {
  Directive,
  inject,
  signal,
  type OnDestroy,
  type OnInit,
  type TemplateRef,
  type ViewRef,
} from '@angular/core';
import type { Subscription } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { EarlyContent } from '../early-content';
import { ViewBase } from './view-base';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { sameEmployee } from '@framework/values/employee-number';

/** A read-only or container screen about the selected employee. It starts again for each new one. */
@Directive()
export abstract class EmployeeViewBase<T = unknown>
  extends ViewBase<T>
  implements OnInit, OnDestroy
{
  protected readonly colabService = inject(KelColaboradorService);
  protected selectedColabSub?: Subscription;
  readonly #api = inject(HttpApiService);
  readonly #endFormerWfProc = this.colabService.endFormerWfProc();
  #person?: string;
  #early?: EarlyContent;

  /** Empty when nobody is selected. */
  readonly colaboradorSelected = signal('');
  readonly selectedIndex = signal(0);

  override ngOnInit(): void {
    this.#endFormerWfProc();
    this.selectedColabSub ??= this.colabService.getSelectedColaborador().subscribe((employee) => {
      if ((employee ?? '') === this.colaboradorSelected()) return;
      // No selection and the user's own number are one person, and a change of process sends both.
      if (sameEmployee(this.colabService.getSelectedOrOwn(), this.#person)) {
        return this.colaboradorSelected.set(employee ?? '');
      }
      // The content is taken down at once, so that it is gone before its view is, and is always
      // made anew.
      this.loaded.set(false);
      this.viewConfig.set(undefined);
      void this.start();
    });
    super.ngOnInit();
  }

  ngOnDestroy(): void {
    this.selectedColabSub?.unsubscribe();
    this.#early?.drop();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.colaboradorSelected.set(this.colabService.getCurrentSelectedColaborador());
    this.#person = this.colabService.getSelectedOrOwn();
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.colaboradorSelected()];
  }

  override getViewConfig() {
    // The screen's view is asked for before the content is made. Else both might share a request of
    // the content's, whose replies are held back until the content shows.
    const view = super.getViewConfig();
    const template = this.contentAhead();
    this.#early?.drop();
    this.#early = template && new EarlyContent(template, this.#api);
    return view;
  }

  override afterGetView(): void {
    this.acColaborador();
    super.afterGetView();
  }

  /** What will most likely show once the view is there. It starts beside the view. */
  protected contentAhead(): TemplateRef<unknown> | undefined {
    return undefined;
  }

  /** The started content, if it is that of the template which shows. */
  protected takeEarly(template?: TemplateRef<unknown>): ViewRef | undefined {
    if (template && template === this.#early?.template) return this.#early.take();
    this.#early?.drop();
    return undefined;
  }

  /** Screens that must not offer the picker hide it here. */
  acColaborador(): void {
    this.colabService.showColabAutocompleteVisble();
  }
}
