import { FormControl, FormGroup } from '@angular/forms';
import dayjs from 'dayjs';
import { mayPropose, setStoredRecord } from '@framework/view-config/proposals';
import { lockControl, switchControl } from '@framework/view-config/switched-fields';
import {
  accountOf,
  followAnswer,
  followNewStart,
  followStart,
  startAnewWith,
} from './follow-answer';

function pair(above: unknown, part: unknown, isLocked = true) {
  const controls = [new FormControl(above), new FormControl(part)] as const;
  if (isLocked) lockControl(controls[1]);
  return controls;
}

it.each([
  [
    'if locked, is emptied with another account, and comes back with the first',
    true,
    followAnswer,
    ['PT2', 'PT1'],
    ['', 'BANK'],
  ],
  [
    'if locked, stays when the same account is written differently',
    true,
    followAnswer,
    ['PT 1'],
    ['BANK'],
  ],
  ['if editable, stays with `followAnswer`', false, followAnswer, ['PT2', 'PT1'], ['BANK', 'BANK']],
  ['if editable, is emptied with `startAnewWith`', false, startAnewWith, ['PT2', 'PT1'], ['', '']],
] as const)('the BIC of an account, %s', (_name, isLocked, follow, accounts, expected) => {
  const [iban, bic] = pair('PT1', 'BANK', isLocked);
  follow(iban, () => accountOf(iban.value), bic);
  const partAfter = (account: string) => (iban.setValue(account), bic.value);
  expect(accounts.map(partAfter)).toEqual(expected);
});

it('a stored record accepts a proposal only while the value above it has changed', () => {
  const [country, zone] = pair('PT', '');
  setStoredRecord(zone, () => true);
  followAnswer(country, () => country.value, zone);
  const isOpenAfter = (code: string) => (country.setValue(code), mayPropose(zone));
  expect(['ES', 'PT'].map(isOpenAfter)).toEqual([true, false]);
});

it.each([
  ['locked', 12, [5, 12, 10], [7, 14, 12]],
  ['free', 12, [5, 12, 13], [12, 12, 15]],
  ['free', 10, [5, 12, 10], [5, 12, 10]],
  ['stored', 10, [5, 12, 10], [10, 12, 10]],
])('the %s end of a period from the 10th to the %ith follows its start', (...row) => {
  const [how, last, starts, ends] = row;
  const [start, end] = pair(dayjs('2026-03-10'), dayjs(`2026-03-${last}`), how === 'locked');
  setStoredRecord(end, () => how === 'stored');
  followStart(start, end);
  const endAfter = (day: number) => {
    start.setValue(dayjs('2026-03-01').date(day));
    return dayjs(end.value as string).date();
  };
  expect(starts.map(endAfter)).toEqual(ends);
  end.markAsDirty();
  expect(endAfter(31)).toBe(ends[2]);
});

it('a period from a day without a midnight keeps its length', () => {
  vi.stubEnv('TZ', 'Atlantic/Azores');
  const [start, end] = pair('2027-03-28', '2027-03-30');
  followStart(start, end);
  start.setValue('2027-04-05');
  expect(dayjs(end.value as string).date()).toBe(7);
  vi.unstubAllEnvs();
});

it.each([
  ['an empty end', followStart, '', '', false],
  ['an empty, locked end', followStart, '', '2026-03-12', true],
  ['a default end', followNewStart, '2026-03-10', '2026-03-10', false],
  ['a locked default end', followNewStart, '2026-03-10', '2026-03-12', true],
  ['a locked end after that day', followNewStart, '2026-03-20', '2026-03-20', true],
])('%s of a new period stays, or moves to the day of a later start', (...row) => {
  const [, follow, own, expected, isLocked] = row;
  const [start, end] = pair(own && '2026-03-02', own, isLocked);
  follow(start, end);
  start.setValue(dayjs('2026-03-12'));
  expect(end.value && dayjs(end.value as string).format('YYYY-MM-DD')).toBe(expected);
});

function night(last = 10) {
  const [start, end] = pair(dayjs('2026-03-10'), dayjs(`2026-03-${last}`), false);
  const [from, to] = pair('22:00', '02:00', false);
  return new FormGroup({ start, end, from, to });
}

type NightFields = ReturnType<typeof night>['controls'];

function giveEnd({ end, to }: NightFields) {
  end.markAsDirty();
  end.setValue('2026-03-10');
  to.setValue('03:00');
}

/** Switches the hour off as a row's rules do: the row emits its new value, but the hour doesn't. */
function switchOff(hour: FormControl) {
  switchControl(hour, false, { emitEvent: false });
  hour.parent?.updateValueAndValidity();
}

it.each<[string, number, (fields: NightFields) => void, number]>([
  ['that the form starts with', 10, () => {}, 11],
  ['whose start moves', 10, ({ start }) => start.setValue(dayjs('2026-03-05')), 6],
  ['that remains of two days', 11, ({ start }) => start.setValue(dayjs('2026-03-11')), 12],
  ['whose end the user has set', 10, giveEnd, 10],
  ['whose hours change to the same day', 10, ({ to }) => to.setValue('23:00'), 10],
  ['whose hours are switched off', 10, ({ from, to }) => [from, to].forEach(switchOff), 10],
])('a night %s ends on the right day', (_, last, change, expected) => {
  for (const locked of [[], ['from', 'to']] as const) {
    const row = night(last);
    for (const key of locked) lockControl(row.controls[key]);
    const { start, end, from, to } = row.controls;
    followStart(start, end, [from, to]);
    change(row.controls);
    expect(dayjs(end.value as string).date()).toBe(expected);
  }
});
