import { Component, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatFabButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** The one floating button, doing what the open screen has told `KelFabService`. */
@Component({
  selector: 'kel-fab',
  imports: [MatFabButton, MatIcon, MatMenu, MatMenuItem, MatMenuTrigger, TourStep],
  templateUrl: './fab.html',
  styleUrl: './fab.scss',
})
export class KelFab {
  protected readonly fab = inject(KelFabService);
  protected readonly trigger = viewChild(MatMenuTrigger);

  /** Screens give only an icon, so the button is named after it. */
  protected readonly names = ownTexts<Record<string, string>>({
    pt: { check: 'Gravar', add: 'Adicionar', edit: 'Editar', other: 'Executar', menu: 'Ações' },
    en: { check: 'Save', add: 'Add', edit: 'Edit', other: 'Go ahead', menu: 'Actions' },
  });

  constructor() {
    inject(ToolbarService)
      .getFabMenuObs()
      .pipe(takeUntilDestroyed())
      .subscribe((open) => (open ? this.trigger()?.openMenu() : this.trigger()?.closeMenu()));
  }
}
