import { TestBed } from '@angular/core/testing';
import dayjs from 'dayjs';
import { httpError, ok, refused, setUpClient } from '@testing/test-client';
import { KelNgDateAdapter } from './date-adapter';
import { toDate } from '@framework/records/record-fields';
import { DateFormats } from '@framework/values/date-formats';
import { KelNgDateService } from './date-service';

async function open(reply: object = ok({ valor: 'dd-mm-yyyy' }), values = {}) {
  const { server, config } = setUpClient(values, [KelNgDateAdapter]);
  server.on('FW_DATE_MASK', reply);
  const dates = TestBed.inject(KelNgDateService);
  await dates.getMask();
  return { config, dates, adapter: TestBed.inject(KelNgDateAdapter) };
}

describe('KelNgDateService', () => {
  it.each([
    [ok({ valor: 'dd-mm-yyyy' }), { dateFormat: 'DD/MM/YY' }, 'DD-MM-YYYY'],
    [ok({ valor: 'dd-mm-yyyy' }), { dateFormat: 'dd/mm/yy', services: 'node' }, 'DD/MM/YY'],
    [refused(), { dateFormat: 'DD/MM/YY' }, 'DD/MM/YY'],
    [ok({ valor: '' }), {}, 'YYYY-MM-DD'],
  ])('takes the mask from %j and %j: %s', async (reply, values, mask) => {
    await open(reply, values);
    expect([DateFormats.parse.dateInput, DateFormats.display.dateInput]).toEqual([mask, mask]);
  });

  it.each([
    [0, 'DD/MM/YY', 'lost'],
    [503, 'DD/MM/YY', 'lost'],
    [500, 'DD/MM/YY', 'known'],
    [404, 'DD/MM/YY', 'known'],
    [refused('ORA-1', -1), 'DD/MM/YY', 'known'],
    [500, undefined, 'lost'],
    [{ error: 'Bad gateway' }, undefined, 'lost'],
    [404, undefined, 'known'],
    [refused('ORA-1', -1), undefined, 'known'],
  ])('after %j, with %s configured, the mask is %s', async (reply, dateFormat, state) => {
    const answer = typeof reply === 'number' ? httpError(reply) : reply;
    const { dates } = await open(answer, { dateFormat });
    expect(dates.maskState()).toBe(state);
    if (state === 'known') expect(DateFormats.display.dateInput).toBe(dateFormat ?? 'YYYY-MM-DD');
  });

  it('resets the mask when the server changes', async () => {
    const { config } = await open();
    config.setConfigValue('server', 'http://other/');
    expect(DateFormats.display.dateInput).toBe('YYYY-MM-DD');
  });

  it.each([
    ['05-03-2024', '05-03-2024'],
    ['05-03-2024 10:30', '05-03-2024'],
    ['2024-03-05', '05-03-2024'],
    ['2024.03.05', '05-03-2024'],
    ['2024-03-05T10:30:00', '05-03-2024'],
    ['2024/03/05 10:30', '05-03-2024'],
    [new Date(2024, 2, 5), '05-03-2024'],
    ['2024-02-31', '2024-02-31'],
    ['0001-01-01', '01-01-0001'],
    ['0001-01-01T00:00:00Z', '01-01-0001'],
    ['amanhã', 'amanhã'],
    [new Date(NaN), ''],
    [0, ''],
  ])('shows %o as %o', async (value, text) => {
    await open();
    expect(KelNgDateService.getDateStr(value)).toBe(text);
  });

  it("writes a date of the installation's mask in another, in the language in use", async () => {
    const { config, dates } = await open();
    expect(dates.formatDate('05-03-2024', 'D MMMM')).toBe('5 março');
    config.setConfigValue('locale', 'en');
    expect(dates.formatDate('05-03-2024', 'D MMMM')).toBe('5 March');
  });

  it.each([
    [-400, 0, '1 ano'],
    [-45, 0, '1 mês'],
    [-160, 0, '5 meses'],
    [-1, 23, '1 dia'],
    [0, 0, undefined],
    [2, 0, '+2 dias'],
  ])('tells the age of a date %i days from now, at %i h, as %o', async (days, hour, age) => {
    const { dates } = await open();
    const date = dayjs().add(days, 'day').hour(hour);
    expect(dates.calculateAge(date)).toBe(age);
  });

  it('counts a day that has no midnight', async () => {
    vi.stubEnv('TZ', 'Atlantic/Azores');
    const { dates } = await open();
    vi.useFakeTimers({ now: new Date(2027, 2, 29, 9), toFake: ['Date'] });
    for (const day of ['28-03-2027', '28-03-2027 00:00:00'])
      expect(dates.calculateAge(day)).toBe('1 dia');
    vi.useRealTimers();
    vi.unstubAllEnvs();
  });
});

describe('a day that a form holds', () => {
  afterEach(() => vi.unstubAllEnvs());

  it.each(['America/Sao_Paulo', 'Atlantic/Azores', 'Asia/Dili'])(
    'stays the same when the device moves from Lisbon to %s',
    async (zone) => {
      vi.stubEnv('TZ', 'Europe/Lisbon');
      const { adapter } = await open();
      const days = {
        stored: toDate('1988-03-14'),
        picked: adapter.createDate(1988, 2, 14),
        typed: adapter.parse('14-03-1988', 'DD-MM-YYYY'),
      };
      vi.stubEnv('TZ', zone);
      for (const day of Object.values(days))
        expect(KelNgDateService.getDateStr(day)).toBe('14-03-1988');
    },
  );
});

describe('KelNgDateAdapter', () => {
  it.each([
    ['5/3/2024', 'DD-MM-YYYY', '2024-03-05'],
    ['05032024', 'DD-MM-YYYY', '2024-03-05'],
    ['05-Mar-2024', 'DD-MMM-YYYY', '2024-03-05'],
    ['05-FEB-2024', 'DD-MMM-YYYY', '2024-02-05'],
    ['2020-5', 'YYYY-MM', '2020-05-01'],
    ['05-March-2024', 'DD-MMM-YYYY', 'Invalid Date'],
    ['31-02-2024', 'DD-MM-YYYY', 'Invalid Date'],
    ['05-03-20', 'DD-MM-YYYY', 'Invalid Date'],
    ['', 'DD-MM-YYYY', undefined],
  ])('reads %o in %s as %o', async (text, mask, day) => {
    const { adapter } = await open();
    expect(adapter.parse(text, mask)?.format('YYYY-MM-DD')).toBe(day);
  });

  it('still reads a valid date after a mistyped one', async () => {
    const { adapter } = await open();
    expect(adapter.isValid(adapter.parse('05-0a-2024', 'DD-MM-YYYY')!)).toBe(false);
    expect(adapter.isValid(adapter.deserialize('05-03-2024')!)).toBe(true);
  });

  it('names the days in Portuguese, and begins the week on Monday', async () => {
    const { adapter } = await open();
    expect(adapter.getDayOfWeekNames('narrow').join('')).toBe('DSTQQSS');
    expect(adapter.getFirstDayOfWeek()).toBe(1);
  });
});
