import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, signal, type TemplateRef } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatDivider } from '@angular/material/divider';
import { MatIcon } from '@angular/material/icon';
import { MatToolbar } from '@angular/material/toolbar';
import { KelNgAuthOpts } from '@core/auth/user-menu/user-menu';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { Reloadable } from '../reloadable';
import { SidePanels } from '../side-panels';

/** The top bar: the menu buttons, the organisation's logo, the user menu and the widgets. */
@Component({
  selector: 'kel-toolbar',
  imports: [
    NgTemplateOutlet,
    MatIconButton,
    MatDivider,
    MatIcon,
    MatToolbar,
    KelNgAuthOpts,
    TourStep,
  ],
  templateUrl: './top-bar.html',
  styleUrl: './top-bar.scss',
  host: { role: 'banner' },
})
export class KelToolbar extends Reloadable {
  readonly #config = inject(ConfigService);
  protected readonly shell = inject(ToolbarService);
  protected readonly panels = inject(SidePanels);

  readonly leftSideNav = input(true);
  readonly rightSideNav = input(true);
  readonly widgets = input<TemplateRef<unknown>[]>([]);
  /** Whether the menu button has a menu to open. On a wide screen, that's the second level. */
  readonly toggleMenus = input(false);
  /** True while the menu loads. */
  readonly starting = input(false);

  protected readonly logo = this.#config.getClientCompanyLogo();
  protected readonly logoFailed = signal(false);
  protected readonly schema = this.#config.getConfigValue('schema');
  protected readonly mobile = this.#config.isAppMobile();
  protected readonly names = ownTexts({
    pt: {
      logo: 'Logótipo da organização',
      left: 'Abrir ou fechar o menu',
      right: 'Abrir ou fechar o menu da direita',
    },
    en: {
      logo: 'Organisation logo',
      left: 'Open/Close Left',
      right: 'Open/Close Right',
    },
  });

  toggleLeftSideNav(): void {
    if (this.toggleMenus()) this.panels.toggleLeftByUser();
  }
}
