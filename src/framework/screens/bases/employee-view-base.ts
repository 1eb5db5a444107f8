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

/** A screen about the selected employee. It starts again when another employee is selected. */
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

  readonly colaboradorSelected = signal('');
  readonly selectedIndex = signal(0);

  override ngOnInit(): void {
    this.#endFormerWfProc();
    this.selectedColabSub ??= this.colabService.getSelectedColaborador().subscribe((employee) => {
      if ((employee ?? '') === this.colaboradorSelected()) return;
      // `setWfProc` first selects nobody, and then the user's own number. Both mean the user: don't
      // start again if the screen already shows the user's data.
      if (sameEmployee(this.colabService.getSelectedOrOwn(), this.#person)) {
        return this.colaboradorSelected.set(employee ?? '');
      }
      // Removes the content at once: it must not render without its view, and must be created anew
      // for the next employee.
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
    // Request the view before creating the content: replies to the content's requests are held back
    // until the view has loaded. If the texts that all views share were among them, it never would.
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

  /**
   * The template that will most likely show once the view has loaded. Its content is created ahead,
   * so that its requests go out together with the view's.
   */
  protected contentAhead(): TemplateRef<unknown> | undefined {
    return undefined;
  }

  /**
   * Returns the content that was created ahead if it comes from `template`, and otherwise drops it.
   */
  protected takeEarly(template?: TemplateRef<unknown>): ViewRef | undefined {
    if (template && template === this.#early?.template) return this.#early.take();
    this.#early?.drop();
    return undefined;
  }

  /** Shows the employee picker. Override this to hide the picker, or to decide that later. */
  acColaborador(): void {
    this.colabService.showColabAutocompleteVisble();
  }
}
