import { Location, NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, type TemplateRef } from '@angular/core';
import { Router } from '@angular/router';
import { AuthzService } from '@core/authz/authz-service';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { injectAppInfo } from '../inject-app-info';
import type { KelMenu } from '../menu/menu';
import { Reloadable } from '../reloadable';
import type { GuidesService } from './guides-service';
import { KelConfigAccess } from './settings-button';
import { KelGuiasAccess } from './guides-button';

/** The first line of the content: the breadcrumbs (not in the phone app) and the widgets. */
@Component({
  selector: 'kel-header',
  imports: [NgTemplateOutlet, TourStep, KelConfigAccess, KelGuiasAccess],
  templateUrl: './header.html',
  styleUrl: './header.scss',
})
export class KelHeader extends Reloadable {
  readonly #shell = inject(ToolbarService);
  readonly #config = inject(ConfigService);
  readonly #authz = inject(AuthzService);
  readonly #router = inject(Router);
  readonly #location = inject(Location);
  readonly #mainRoute = injectAppInfo().mainRoute;

  readonly widgets = input<TemplateRef<unknown>[]>([]);
  readonly guiasService = input<GuidesService>();
  readonly menu = input<KelMenu>();

  protected readonly mobile = this.#config.isAppMobile();
  protected readonly name = ownTexts({ pt: 'Onde está', en: 'Where you are' });
  protected readonly breadcrumbs = computed(() =>
    this.#shell.getHeaderLocation().filter(({ name }) => name),
  );

  hasConfig(): boolean {
    return (
      this.#config.getConfigValue('services') === 'node' ||
      this.#authz.hasAccess('FW_UI_CONFIGS_ACCESS')
    );
  }

  protected hrefOf(route?: string): string {
    return this.#location.prepareExternalUrl(this.#addressOf(route));
  }

  /**
   * Opens a breadcrumb's address, then selects its menu entry. In this order, because the menu may
   * go on to the entry's default screen, and the last navigation wins.
   */
  protected follow(route = '', click?: MouseEvent): void {
    if (click?.ctrlKey || click?.metaKey || click?.shiftKey) return;
    click?.preventDefault();
    if (click) void this.#router.navigateByUrl(this.#addressOf(route));
    this.menu()?.findMenu(route);
  }

  #addressOf(route = ''): string {
    return route.startsWith('/') ? route : `/${this.#mainRoute}${route && '/'}${route}`;
  }
}
