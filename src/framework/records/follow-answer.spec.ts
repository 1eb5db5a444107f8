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
  ['locked, follows to another and back', true, followAnswer, ['PT2', 'PT1'], ['', 'BANK']],
  ['locked, stays with the same in other words', true, followAnswer, ['PT 1'], ['BANK']],
  ['left to the user, stays', false, followAnswer, ['PT2', 'PT1'], ['BANK', 'BANK']],
  ['left to the user, starts anew', false, startAnewWith, ['PT2', 'PT1'], ['', '']],
] as const)('the BIC of an account, %s', (_name, isLocked, follow, accounts, expected) => {
  const [iban, bic] = pair('PT1', 'BANK', isLocked);
  follow(iban, () => accountOf(iban.value), bic);
  const partAfter = (account: string) => (iban.setValue(account), bic.value);
  expect(accounts.map(partAfter)).toEqual(expected);
});

it('only another answer lets a proposal into a stored record', () => {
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
  ['an end that people can fill in', followStart, '', '', false],
  ['a locked end without days', followStart, '', '2026-03-12', true],
  ['an end by default', followNewStart, '2026-03-10', '2026-03-10', false],
  ['a locked end by default', followNewStart, '2026-03-10', '2026-03-12', true],
  ['a later one, locked,', followNewStart, '2026-03-20', '2026-03-20', true],
])('%s of a new period stays, or is the day of a later start', (...row) => {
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

/** Switches the hour off as a row's rules do: with an event of the row, but none of the hour. */
function switchOff(hour: FormControl) {
  switchControl(hour, false, { emitEvent: false });
  hour.parent?.updateValueAndValidity();
}

it.each<[string, number, (fields: NightFields) => void, number]>([
  ['that is opened so', 10, () => {}, 11],
  ['whose start moves', 10, ({ start }) => start.setValue(dayjs('2026-03-05')), 6],
  ['left of two days', 11, ({ start }) => start.setValue(dayjs('2026-03-11')), 12],
  ['whose end was given', 10, giveEnd, 10],
  ['whose hours are corrected', 10, ({ to }) => to.setValue('23:00'), 10],
  ['that takes no hours', 10, ({ from, to }) => [from, to].forEach(switchOff), 10],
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
