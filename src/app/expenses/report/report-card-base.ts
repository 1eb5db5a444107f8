import { DestroyRef, Directive, inject, input, output } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import type { ApiResponse } from '@core/http/api-response';
import type { ViewConfig } from '@framework/view-config/view-config';
import { ExpensesService } from '../expenses-service';
import { injectConfirm } from '../inject-confirm';

/** The base of a report's expense cards and displacement cards. */
@Directive()
export abstract class ReportCardBase<T> {
  readonly content = input.required<T>();
  readonly viewConfig = input<ViewConfig>();
  readonly edit = output<boolean>();
  /** Emits the server's whole reply to the removal, even if that's a refusal. */
  readonly remove = output<ApiResponse>();

  protected readonly expenses = inject(ExpensesService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #lifetime = inject(DestroyRef);
  readonly #confirm = injectConfirm();
  #removing = false;

  protected label(key: string): string {
    return this.viewConfig()?.view[key]?.label ?? '';
  }

  protected openForm(path: string): void {
    void this.#router.navigate([path], { relativeTo: this.#route });
    this.edit.emit(true);
  }

  protected async removeIfConfirmed(
    [titleKey, messageKey]: [string, string],
    send: () => Promise<ApiResponse>,
  ): Promise<void> {
    if (this.#removing) return;
    this.#removing = true;
    try {
      if (!(await this.#confirm(this.label(titleKey), this.label(messageKey)))) return;
      const reply = await send();
      if (!this.#lifetime.destroyed) this.remove.emit(reply);
    } finally {
      this.#removing = false;
    }
  }
}
