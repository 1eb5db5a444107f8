import { Directive, inject, signal, type OnInit } from '@angular/core';
import { Router } from '@angular/router';
import { AuthService } from '@core/auth/auth-service';
import { FieldRulesBase } from '../bases/field-rules-base';
import { KelFwFormSpecBuilder } from '@framework/view-config/form-spec-builder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { KelTabManagerService } from '@framework/frame/tabs/tab-manager-service';

// Public API: organisations' own screens use these.

/**
 * A container of tabs. The n-th one shows while the view key "tab" + n is visible, such as "tab1".
 * This application's own screens use `KelNgUiTabs` in their template instead.
 */
@Directive()
export abstract class TabsViewBase extends FieldRulesBase implements OnInit {
  protected readonly KelNgViewConfigService = inject(KelNgViewConfigService);
  protected readonly kelTabManagerService = inject(KelTabManagerService);
  protected readonly kelFwFormSpecBuilder = inject(KelFwFormSpecBuilder);
  protected readonly kelFwAuthService = inject(AuthService);
  protected readonly router = inject(Router);
  protected readonly toolbarService = inject(ToolbarService);

  /** The view ids of all tabs, in order. */
  childs: string[] = [];
  readonly activeChilds = signal<string[]>([]);
  readonly N1 = signal('');
  readonly Titulo = signal('');

  ngOnInit(): void {
    void this.start();
  }

  async start(): Promise<void> {
    this.loaded.set(false);
    this.childInit();
    await this.loadviewConfig();
  }

  childInit(): void {}

  async loadviewConfig(): Promise<void> {
    this.beginRun();
    this.childConfigView();
    if (await this.loadView()) this.afterGetViewConfig();
  }

  childConfigView(): void {}

  afterGetViewConfig(): void {
    this.buildSpec();
    this.setDefinicoes();
    this.loaded.set(true);
  }

  setDefinicoes(): void {
    this.kelTabManagerService.setActiveView(this.viewName());
  }

  /**
   * Sets which tabs show. The active tab stays active if it's still visible. Otherwise the first
   * visible one takes over.
   */
  setChilds(): void {
    const tabs = this.childs
      .map((view, index) => ({ view, key: `tab${index + 1}` }))
      .filter(({ key }) => this.isVisible(key));
    const active = tabs.findIndex(({ view }) => this.kelTabManagerService.isTabActive(view));
    const index = Math.max(active, 0);
    const tab = tabs.at(index);
    this.activeChilds.set(tabs.map(({ view }) => view));
    this.kelTabManagerService.setActiveView(tab?.view);
    this.changeTab({ index, tab: { textLabel: tab ? this.labelText(tab.key) : '' } });
  }

  changeTab({ index, tab }: { index: number; tab: { textLabel: string } }): void {
    this.kelTabManagerService.tabChange({
      status: true,
      tabName: this.activeChilds()[index],
      label: tab.textLabel,
      index,
      ts: Date.now(),
    });
  }

  getSelectedTab(): number {
    return this.childs.findIndex((view) => this.kelTabManagerService.isTabActive(view));
  }

  activeTabIndex(): number {
    return this.kelTabManagerService.getActiveIndex();
  }
}
