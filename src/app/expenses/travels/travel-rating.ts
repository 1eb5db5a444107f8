import { multipart } from '@core/http/multipart';
import { asText } from '@framework/values/texts';
import type { TravelRecord } from './travel-rows';

export function ratingOf(classification: unknown): number | undefined {
  const rating = parseInt(asText(classification), 10);
  return rating >= 1 && rating <= 5 ? rating : undefined;
}

/** What the traveller thinks of a concluded travel. */
export class TravelRating {
  id: string;
  classification: string;
  comments: string;

  constructor(record?: TravelRecord) {
    this.id = asText(record?.ID);
    this.classification = asText(ratingOf(record?.CLASSIFICATION));
    this.comments = asText(record?.COMMENTS);
  }

  toData(): FormData {
    return multipart({
      pv_id: this.id,
      pv_classification: this.classification,
      pv_comments: this.comments,
    });
  }
}
