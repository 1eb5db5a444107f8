import { readFileSync } from 'node:fs';
import type { Attachment } from './approvals';
import { makePdf } from './pdf';

// Shared by the sample data of all areas.

const SCAN = readFileSync(new URL('data/sample-scan.png', import.meta.url));

export const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000);

/** The local day that is `days` from today, as it is stored: "2026-03-14". */
export function dayFromToday(days: number): string {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return day.toLocaleDateString('sv');
}

export function sampleScan(name: string, description: string): Attachment {
  return { name, description, type: 'image/png', content: SCAN };
}

/** A PDF whose title is its description. */
export function samplePdf(name: string, description: string, lines?: string[]): Attachment {
  return { name, description, type: 'application/pdf', content: makePdf(description, lines) };
}
