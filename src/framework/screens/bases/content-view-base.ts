import { Directive, inject, model, type OnInit } from '@angular/core';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { KelNgDateService } from '@framework/dates/date-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { valueAt } from '@framework/pipes/value-at';
import { FieldRulesBase } from './field-rules-base';

/** The base of components that show a page's record in read mode. The page binds `viewConfig`. */
@Directive()
export abstract class ContentViewBase<T = unknown> extends FieldRulesBase implements OnInit {
  protected readonly KelFabService = inject(KelFabService);
  protected readonly KelNgViewConfigService = inject(KelNgViewConfigService);
  protected readonly KelNgDateService = inject(KelNgDateService);
  protected readonly kelFwFormSpecBuilder = inject(KelFwFormSpecBuilder);

  readonly content = model.required<T>();
  readonly oldContent = model<T>();

  ngOnInit(): void {
    this.start();
  }

  start(): void {
    this.resetFab();
    this.loaded.set(false);
    this.buildSpec();
    this.configFab();
    this.loaded.set(true);
  }

  /**
   * Takes the floating button, unless another screen uses it, such as an approval that contains
   * this view. The button stays hidden unless a subclass overrides `isFabVisible`.
   */
  configFab(): void {
    if (!this.KelFabService.isFree()) return;
    this.KelFabService.setContext(this);
    this.KelFabService.setVisibility<this>('isFabVisible');
  }

  isFabVisible(): boolean {
    return false;
  }

  getValue(path: string): unknown {
    return valueAt(path, this.content(), { maskDayjs: false });
  }
}
