import type { ComponentType } from '@angular/cdk/portal';
import { Directive, inject, input, output, type OnInit } from '@angular/core';
import type { MatDialogConfig } from '@angular/material/dialog';
import { ConfigService } from '@core/config/config-service';
import { injectDialog } from '@core/inject-dialog';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { KelNgDateService } from '@framework/dates/date-service';
import { valueAt } from '@framework/pipes/value-at';
import type { CardDialogData } from './card-dialog-base';
import { cloneOf } from '@framework/values/clone-of';
import { FieldRulesBase } from './field-rules-base';

/** One record of a list, with its edit and removal dialogs. It gets its view from the list. */
@Directive()
export abstract class CardBase<T = unknown> extends FieldRulesBase implements OnInit {
  protected readonly KelNgViewConfigService = inject(KelNgViewConfigService);
  protected readonly KelNgDateService = inject(KelNgDateService);
  protected readonly dialog = injectDialog();
  protected readonly kelFwFormSpecBuilder = inject(KelFwFormSpecBuilder);
  protected readonly config = inject(ConfigService);

  readonly colaborador = input<number | string>();
  readonly card = input.required<T>();
  readonly oldCard = input<T>();
  /** Whether the card is shown inside an approval. */
  readonly workFlow = input(false);
  /** Emits true when the list must be read again. */
  readonly onRefresh = output<boolean>();

  addComponent?: ComponentType<unknown>;
  removeComponent?: ComponentType<unknown>;

  ngOnInit(): void {
    this.start();
  }

  start(): void {
    this.loaded.set(false);
    this.buildSpec();
    this.childInit();
    this.loaded.set(true);
  }

  childInit(): void {}

  /** Cards can be changed in the browser, but not in the phone app or inside an approval. */
  mayChange(): boolean {
    return !this.workFlow() && !this.config.isAppMobile();
  }

  /** `size` is for instance `{ width: '600px' }`. */
  openEditDialog(size: MatDialogConfig = {}): void {
    if (!this.addComponent) return;
    const data: CardDialogData<T> = {
      mode: 'EDIT',
      card: cloneOf(this.card()),
      oldCard: this.oldCard(),
      colaborador: this.colaborador(),
      viewConfig: this.viewConfig(),
    };
    this.dialog
      .open(this.addComponent, { ...size, data })
      .afterClosed()
      .subscribe((saved) => saved && this.refresh(true));
  }

  openRemoveDialog(): void {
    if (!this.removeComponent) return;
    this.dialog
      .open(this.removeComponent, { data: { card: this.card() } })
      .afterClosed()
      .subscribe((result) => result === 'refresh' && this.refresh(true));
  }

  refresh(value: boolean): void {
    this.onRefresh.emit(value);
  }

  getValue(path: string): unknown {
    return valueAt(path, this.card());
  }

  // Public API: organisations' own screens use these.

  onErrorRefresh(): void {
    this.refresh(true);
  }
}
