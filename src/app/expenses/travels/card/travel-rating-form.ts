import { Component, computed, inject, input, output } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { setByUser } from '@framework/fields/control-binding';
import { KelNgUiField } from '@framework/fields/field/field';
import { operationOf } from '@framework/screens/bases/call-service';
import { EditFormBase } from '@framework/screens/bases/edit-form-base';
import { drawn } from '@framework/view-config/drawn-controls';
import { ratingOf, type TravelRating } from '../travel-rating';
import { TravelService } from '../travel-service';
import { faceClassOf, faceOf, injectRatingName, RATINGS } from './rating-marks';

/** Five stars or faces and a comment, in a dialog of the travel's card. */
@Component({
  selector: 'travel-rating-form',
  imports: [KelNgUiField, MatIcon],
  template: `
    @if (loaded()) {
      <p id="ratingQuestion">{{ labelText('description') }}</p>
      <div class="choices" role="radiogroup" aria-labelledby="ratingQuestion">
        @for (choice of choices(); track choice.rating) {
          <label>
            <input
              type="radio"
              name="classification"
              [attr.aria-label]="nameOf(choice.rating)"
              [checked]="choice.rating === chosen()"
              (change)="choose(choice.rating)"
            />
            <mat-icon [class]="choice.look">{{ choice.icon }}</mat-icon>
          </label>
        }
      </div>
      <kel-ng-ui-field
        id="comments"
        [context]="this"
        [field]="{ name: 'comments', type: 'textarea' }"
      />
    }
  `,
  styleUrl: './travel-rating-form.scss',
})
export class TravelRatingForm extends EditFormBase<TravelRating> {
  /** Ignored: a travel always has an id, so the form is always in edit mode. */
  readonly mode = input<string>();
  readonly formChange = output<this>();

  override service = inject(TravelService);
  override updateFunc = operationOf(this.service, 'setTravelRating');
  override card = true;

  protected readonly nameOf = injectRatingName();
  protected readonly chosen = computed(() => ratingOf(this.form().get('classification')?.value));
  protected readonly choices = computed(() => {
    // Don't show a default rating for an unrated travel: a save wouldn't send it.
    const shown = this.chosen() ?? 0;
    return RATINGS.map((rating) => {
      if (super.getLabel('classification') === 'emotions') {
        const mood = rating === shown ? faceClassOf(rating) : '';
        return { rating, icon: faceOf(rating), look: `rating-emotion ${mood}` };
      }
      return rating <= shown
        ? { rating, icon: 'star', look: 'rating-star active' }
        : { rating, icon: 'star_border', look: 'rating-star' };
    });
  });

  constructor() {
    super();
    this.viewName.set('FenwaExpenses_Travel_Set_Rating');
  }

  /**
   * In the view, the label of `classification` isn't a text, but says "stars" or "emotions". So
   * messages name the field by its question, `description`.
   */
  override getLabel(key: string): string | false {
    return super.getLabel(key === 'classification' ? 'description' : key);
  }

  override childInit(): void {
    drawn(this.form().get('classification'));
    this.formChange.emit(this);
  }

  protected choose(rating: number): void {
    setByUser(this.form().controls['classification'], String(rating));
  }
}
