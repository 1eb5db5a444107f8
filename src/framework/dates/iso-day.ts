import { ISO_MASK } from '@framework/values/date-formats';
import { KelNgDateService } from './date-service';

/** "2026-03-10", whatever the installation's mask; "" for no value. */
export const isoDay = (day: unknown) => KelNgDateService.getDateStaticCustom(day, ISO_MASK);
