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

  readonly #texts = ownTexts<{ language: 'pt' | 'en'; button: string; menu: string }>({
    pt: { language: 'pt', button: 'Executar', menu: 'Ações' },
    en: { language: 'en', button: 'Go ahead', menu: 'Actions' },
  });

  /** An organisation may have emptied the label that a screen gave as the name. */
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
    // During a save the button is away. Where that is refused it comes back, and the focus with it.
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
    // One tap leaves a field and presses the button, which may be on its way out by then.
    if (this.fab.isFabVisible()) this.fab.click();
  }

  /** A dialog gives the focus back to where it was, and the menu's entry is gone by then. */
  protected choose(entry: unknown): void {
    this.trigger()?.focus();
    this.fab.menuAction(entry);
  }
}
