import { Component, computed, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { TourStep } from '@core/tour/tour-step';
import type { MenuContext } from './menu-context';

export type FadeState = 'hide' | 'show';

/**
 * The entries of the selected area, or of a group in that area. They show inside the menu on a
 * narrow screen, otherwise in a panel beside the menu.
 */
@Component({
  selector: 'kel-second-level',
  imports: [MatIconButton, MatIcon, TourStep],
  templateUrl: './second-level.html',
  styleUrl: './second-level.scss',
  host: { '[class]': 'state()' },
})
export class KelSecondLevel {
  readonly menu = input.required<MenuContext>();
  readonly state = input.required<FadeState>();
  /** Names the header's step in a guided tour. */
  readonly stepName = input.required<string | undefined>();

  protected readonly parent = computed(() =>
    this.menu().customRoute() ? undefined : this.menu().selectedMenu()?.menuParent,
  );
  protected readonly texts = ownTexts({
    pt: { back: 'Voltar', newWindow: 'abre numa nova janela' },
    en: { back: 'Back', newWindow: 'opens in a new window' },
  });
}
