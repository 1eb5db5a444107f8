import { afterRenderEffect, Component, ElementRef, inject, input, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { ownTexts } from '@core/config/own-texts';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { GrowingList } from './growing-list';

/** Many phones scroll by fractions of a pixel, and never quite reach the end. */
const TOLERANCE_PX = 2;

/**
 * Place it below the cards of a `GrowingList`. It shows more cards when the user scrolls to the end
 * or clicks its arrow, and as long as there are too few to scroll.
 */
@Component({
  selector: 'more-cards',
  imports: [MatIcon, MatIconButton, MatProgressSpinner],
  template: `
    @if (list().hasMore()) {
      <!-- The button stays while the spinner shows. Otherwise it would lose the focus at each click. -->
      @if (arrow()) {
        <button
          matIconButton
          type="button"
          [attr.aria-label]="texts().more"
          (click)="list().loadMore()"
        >
          @if (!list().loadingMore()) {
            <mat-icon>arrow_downward</mat-icon>
          }
        </button>
      }
      @if (list().loadingMore()) {
        <mat-spinner diameter="40" [attr.aria-label]="texts().loading" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
    }

    :host(.open) {
      min-height: 72px;
    }

    button,
    mat-spinner {
      grid-area: 1 / 1;
    }

    mat-spinner {
      pointer-events: none;
    }
  `,
  host: { '[class.open]': 'list().hasMore()', '(window:resize)': 'fillArea()' },
})
export class MoreCards {
  readonly list = input.required<GrowingList<unknown>>();
  readonly arrow = input(true);
  /** Whether to add cards by itself as long as there are too few to scroll. */
  readonly fills = input(true);

  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly texts = ownTexts({
    pt: { more: 'Mostrar mais', loading: 'A carregar mais' },
    en: { more: 'Show more', loading: 'Loading more' },
  });

  constructor() {
    inject(ToolbarService)
      .getContentScrollChange()
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => {
        const { scrollTop, scrollHeight, clientHeight } = target as Element;
        if (scrollHeight - clientHeight - scrollTop <= TOLERANCE_PX) this.list().loadMore();
      });
    afterRenderEffect(() => {
      const { scrollTop } = this.list();
      const area = scrollTop() && this.#element.closest('main');
      if (!area) return;
      area.scrollTop = scrollTop();
      scrollTop.set(0);
    });
    afterRenderEffect(() => {
      this.list().visible();
      if (!this.list().loadingMore()) untracked(() => this.fillArea());
    });
  }

  protected fillArea(): void {
    const area = this.#element.closest('main');
    // The element has no height if it's hidden, or the list has no more cards.
    if (!area || !this.fills() || !this.#element.offsetHeight) return;
    if (area.scrollHeight - area.clientHeight <= TOLERANCE_PX) this.list().loadMore();
  }
}
