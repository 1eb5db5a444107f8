import {
  afterRenderEffect,
  Component,
  computed,
  DOCUMENT,
  ElementRef,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatFabButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenu, MatMenuItem, MatMenuTrigger } from '@angular/material/menu';
import { ownTexts } from '@core/config/own-texts';
import { isFocusAdrift } from '@core/keep-focus';
import { TourStep } from '@core/tour/tour-step';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';

/** The floating button. The open screen sets in `KelFabService` what the button does. */
@Component({
  selector: 'kel-fab',
  imports: [MatFabButton, MatIcon, MatMenu, MatMenuItem, MatMenuTrigger, TourStep],
  templateUrl: './fab.html',
  styleUrl: './fab.scss',
})
export class KelFab {
  protected readonly fab = inject(KelFabService);
  protected readonly trigger = viewChild(MatMenuTrigger);

  readonly #texts = ownTexts<{ language: 'pt' | 'en'; button: string; menu: string }>({
    pt: { language: 'pt', button: 'Executar', menu: 'Ações' },
    en: { language: 'en', button: 'Go ahead', menu: 'Actions' },
  });

  /**
   * The button's name. Has a default, since an organisation may have emptied the screen's label.
   */
  protected readonly name = computed(() => {
    const [name, { language, button, menu }] = [this.fab.name(), this.#texts()];
    return (
      (typeof name === 'object' ? name[language] : name) || (this.fab.isTrigger() ? menu : button)
    );
  });

  private readonly button = viewChild<string, ElementRef<HTMLElement>>('button', {
    read: ElementRef,
  });
  #pressedFor?: object;

  constructor() {
    const page = inject(DOCUMENT);
    // The button disappears during a save. If the save fails, it comes back and gets the focus.
    afterRenderEffect(() => {
      const button = this.button()?.nativeElement;
      const isSame = this.#pressedFor === untracked(this.fab.context);
      if (isSame && isFocusAdrift(page)) button?.focus();
    });
    inject(ToolbarService)
      .getFabMenuObs()
      .pipe(takeUntilDestroyed())
      .subscribe((open) => (open ? this.trigger()?.openMenu() : this.trigger()?.closeMenu()));
  }

  protected press(): void {
    this.#pressedFor = this.fab.context();
    // Check again: the tap also takes the focus from a field, and that may have hidden the button.
    if (this.fab.isFabVisible()) this.fab.click();
  }

  /**
   * Focuses the button first. A dialog that the action opens returns the focus there when it
   * closes, since the menu's entry is gone by then.
   */
  protected choose(entry: unknown): void {
    this.trigger()?.focus();
    this.fab.menuAction(entry);
  }
}
