import { Directive, inject, signal, type OnDestroy, type OnInit } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import type { Subscription } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { nextTurn } from '@core/next-turn';
import { ScreenBase } from '../bases/screen-base';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { fieldRule } from '@framework/view-config/field-rule';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { KelTabManagerService } from '@framework/frame/tabs/tab-manager-service';
import { sameEmployee } from '@framework/values/employee-number';

// Public API: organisations' own screens use these.

/** A container of dashboard cards about the selected employee. `C` describes one card. */
@Directive()
export abstract class DashboardBase<C = unknown> extends ScreenBase implements OnInit, OnDestroy {
  protected readonly fabService = inject(KelFabService);
  protected readonly authService = inject(AuthService);
  protected readonly viewService = inject(KelNgViewConfigService);
  protected readonly colabService = inject(KelColaboradorService);
  protected readonly router = inject(Router);
  protected readonly activeRoute = inject(ActivatedRoute);
  protected readonly tabService = inject(KelTabManagerService);
  #selections?: Subscription;
  #person?: string;

  dashBoards: { listConfig: C }[] = [];
  readonly loading = signal(true);
  readonly cardList = signal<C[]>([]);
  /** The dashboard's name and its visible texts, without those of the general view. */
  readonly interfaceConfig = signal<Record<string, string | undefined>>({});
  readonly colaboradorSelected = signal('');

  ngOnInit(): void {
    this.setSubscribers();
    void this.init();
  }

  ngOnDestroy(): void {
    this.#selections?.unsubscribe();
  }

  setSubscribers(): void {
    this.#selections ??= this.colabService.getSelectedColaborador().subscribe((employee) => {
      // `setWfProc` first selects nobody, and then the user's own number. Both mean the user: don't
      // start again if the screen already shows them.
      if (sameEmployee(this.colabService.getSelectedOrOwn(), this.#person)) {
        this.colaboradorSelected.set(employee ?? '');
      } else void this.init();
    });
  }

  init(): Promise<void> {
    this.loaded.set(false);
    this.loading.set(true);
    this.resetFab();
    this.colaboradorSelected.set(this.colabService.getCurrentSelectedColaborador());
    this.paramNames = ['pv_cad_nre'];
    this.#person = this.colabService.getSelectedOrOwn();
    this.paramValues = [this.#person];
    return this.loadViewConfig();
  }

  async loadViewConfig(): Promise<void> {
    this.beginRun();
    if (await this.loadView()) this.afterGetView();
  }

  afterGetView(): void {
    const texts = Object.entries(this.viewConfig()?.view ?? {})
      .filter(([, rule]) => rule.visible && !rule.common)
      .map(([key, rule]) => [key, rule.label]);
    this.interfaceConfig.set({ dashboardName: this.viewName(), ...Object.fromEntries(texts) });
    this.cardList.set(this.dashBoards.map(({ listConfig }) => listConfig));
    this.setConfigurations();
  }

  setConfigurations(): void {
    this.colabService.hideColabAutocompleteVisble();
    nextTurn(this.ifStillCurrent(() => this.loaded.set(true)));
  }

  configFab(): void {}

  onStateChange(state: string): void {
    this.loading.set(state !== 'loaded');
  }

  isVisible(key: string): boolean {
    return this.#rule(key)?.visible || false;
  }

  getLabel(key: string): string {
    return this.#rule(key)?.label || '';
  }

  getHelpText(key: string): string {
    return this.#rule(key)?.helpText || '';
  }

  #rule(key: string) {
    return fieldRule(this.viewConfig(), 'view', key, 'error');
  }
}
