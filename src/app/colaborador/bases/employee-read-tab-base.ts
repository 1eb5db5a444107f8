import { Directive, inject, type OnInit } from '@angular/core';
import { Router } from '@angular/router';
import { askedEarly } from '@core/asked-early';
import { ownTexts } from '@core/config/own-texts';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { whenStored } from '@framework/screens/when-stored';
import { INCONSISTENT_DATA } from './inconsistent-data';
import { standsAlone } from './stands-alone';

/** A read-only tab. It shows the result of `read`, or an error. */
@Directive()
export abstract class EmployeeReadTabBase<T>
  extends EmployeeViewBase<T | undefined>
  implements OnInit
{
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #stored = whenStored(() => void this.start());
  readonly #inconsistentText = ownTexts(INCONSISTENT_DATA);
  readonly #standsAlone = standsAlone(this);
  #reading!: Promise<T>;

  readonly contentEdit = this.content;
  /** The view key whose label is the tab's breadcrumb. */
  protected locationKey = 'N1';

  /** `employee` is the selected employee, or else the user. The view may still be loading. */
  protected abstract read(employee: string): Promise<T>;

  /**
   * In a tab container, doesn't follow the colleague picker: the container rebuilds its tabs for
   * each employee.
   */
  override ngOnInit(): void {
    if (this.#standsAlone) super.ngOnInit();
    else void this.start();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    const employee = this.colabService.getSelectedOrOwn();
    this.#reading = askedEarly(this.#stored.latest(() => this.read(employee)));
  }

  override setConfigurations(): void {
    this.#toolbar.setHeaderLocation({
      name: this.labelText(this.locationKey),
      route: this.#router.url,
      group: this.viewName(),
      order: 2,
    });
    void this.showWhenRead(this.#reading, (result) => this.content.set(result));
  }

  protected override defaultErrorText(): string {
    const employee = this.colabService.getSelectedOrOwn();
    return this.#inconsistentText()(employee, this.labelText(this.locationKey));
  }
}
