import { inject } from '@angular/core';
import { MatIconRegistry } from '@angular/material/icon';
import { DomSanitizer } from '@angular/platform-browser';

/** An arrow into a doorway, and one out of it. */
const STROKES = {
  clock_entry: 'M12 4h8v16h-8M3 12h12m-4-4 4 4-4 4',
  clock_exit: 'M12 4H4v16h8M9 12h12m-4-4 4 4-4 4',
};

export const clockIcon = (direction: unknown): keyof typeof STROKES =>
  direction === 'E' ? 'clock_entry' : 'clock_exit';

/** Makes "clock_entry" and "clock_exit" known to `mat-icon`. Call it in an injection context. */
export function registerClockIcons(): void {
  const [icons, sanitizer] = [inject(MatIconRegistry), inject(DomSanitizer)];
  for (const [name, stroke] of Object.entries(STROKES)) {
    const svg = `<svg viewBox="0 0 24 24"><path d="${stroke}" fill="none" stroke="currentColor" stroke-width="2" stroke-linejoin="round"/></svg>`;
    icons.addSvgIconLiteral(name, sanitizer.bypassSecurityTrustHtml(svg));
  }
}
