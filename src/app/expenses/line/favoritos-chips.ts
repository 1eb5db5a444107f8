import { COMMA, ENTER } from '@angular/cdk/keycodes';
import { Component, effect, inject, input, output, signal, untracked } from '@angular/core';
import { FormControl, type AbstractControl } from '@angular/forms';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { asText } from '@framework/values/texts';
import { ExpenseFavoritesService, type ExpenseFavorite } from './expense-favorites-service';

/** The contexts and types that the employee uses most, as buttons. One click chooses both. */
@Component({
  selector: 'app-favoritos-chips',
  imports: [MatButton, MatIcon],
  template: `
    @if (loaded() && favoritos().length) {
      <fieldset>
        <legend>{{ heading() }}</legend>
        @for (favourite of favoritos(); track favourite) {
          <button
            matButton="outlined"
            type="button"
            [attr.aria-pressed]="isMarked(favourite)"
            (click)="onClick(favourite)"
          >
            @if (isMarked(favourite)) {
              <mat-icon>check</mat-icon>
            }
            {{ favourite.contexto.description }} <b>{{ favourite.tipo.description }}</b>
          </button>
        }
      </fieldset>
    }
  `,
  styleUrl: './favoritos-chips.scss',
})
export class FavoritosChips {
  readonly tipoPag = input.required<string>();
  /** `asText`, because the parent's `relatorio?.id` is null without a report. */
  readonly headerId = input('', { transform: asText });
  /** Receives the chosen favourite. */
  readonly controller = input<AbstractControl>(new FormControl());
  /**
   * The favourite id of the line's current context and type. A button that no longer matches loses
   * its check mark.
   */
  readonly held = input<string>();
  readonly selected = output<ExpenseFavorite>();

  readonly favoritos = signal<ExpenseFavorite[]>([]);
  readonly loaded = signal(false);
  readonly separatorKeysCodes = [ENTER, COMMA];

  protected readonly heading = ownTexts({ pt: 'Favoritos', en: 'Favourites' });

  constructor() {
    const service = inject(ExpenseFavoritesService);
    effect((onCleanup) => {
      const [paymentType, headerId] = [this.tipoPag(), this.headerId()];
      untracked(() => {
        this.loaded.set(false);
        const reading = service.getFavoritos(paymentType, headerId).subscribe((list) => {
          this.favoritos.set(list);
          this.loaded.set(true);
        });
        onCleanup(() => reading.unsubscribe());
      });
    });
  }

  onClick(favourite: ExpenseFavorite): void {
    for (const entry of this.favoritos()) entry.selected = entry.id === favourite.id;
    this.controller().setValue(favourite);
    this.selected.emit(favourite);
  }

  protected isMarked({ selected, id }: ExpenseFavorite): boolean {
    return selected && (this.held() ?? id) === id;
  }
}
