import { Component, computed, input } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ViewField } from '@framework/fields/view-field/view-field';
import { ratingOf } from '../travel-rating';
import { faceClassOf, faceOf, injectRatingName, RATINGS } from './rating-marks';

/** A travel's rating under its label, as stars or as one face. */
@Component({
  selector: 'rating-value',
  imports: [MatIcon, ViewField],
  template: `
    @if (rating(); as rating) {
      <div class="kel-label">{{ label() }}</div>
      <div class="marks" role="img" [attr.aria-label]="nameOf(rating)">
        @for (mark of marks(); track $index) {
          <mat-icon [class]="mark.look">{{ mark.icon }}</mat-icon>
        }
      </div>
    } @else {
      <view-field [label]="label()" />
    }
  `,
  styleUrl: './rating-value.scss',
})
export class RatingValue {
  readonly label = input.required<string>();
  readonly classification = input.required<unknown>();
  /** "stars" or "emotions". */
  readonly look = input.required<string>();

  protected readonly nameOf = injectRatingName();
  protected readonly rating = computed(() => ratingOf(this.classification()));
  protected readonly marks = computed(() => {
    const rating = this.rating() ?? 0;
    if (this.look() !== 'emotions') {
      return RATINGS.slice(0, rating).map(() => ({ icon: 'star', look: 'rating-star' }));
    }
    const mood = rating === 5 ? 'sentiment-very-very-satisfied' : faceClassOf(rating);
    return [{ icon: faceOf(rating), look: `rating-emotion ${mood}` }];
  });
}
