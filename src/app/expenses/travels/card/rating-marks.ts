import { ownTexts } from '@core/config/own-texts';

export const RATINGS = [1, 2, 3, 4, 5];

const MOODS = ['very_dissatisfied', 'dissatisfied', 'satisfied', 'very_satisfied'];

/** The two best ratings share one face. */
export const faceOf = (rating: number) => `sentiment_${MOODS[Math.min(rating, 4) - 1]}`;

export const faceClassOf = (rating: number) => faceOf(rating).replaceAll('_', '-');

/** Gives the function that names a rating for a screen reader: "4 de 5". */
export function injectRatingName(): (rating: number) => string {
  const outOf = ownTexts({ pt: 'de', en: 'of' });
  return (rating) => `${rating} ${outOf()} ${RATINGS.length}`;
}
