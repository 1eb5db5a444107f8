import { TestBed } from '@angular/core/testing';
import { ok, refused, setUpClient } from '@testing/test-client';
import { GeoLookupService } from './geo-lookup-service';
import { Country, PostalCode } from './places';

const PORTUGAL = new Country('1', 'PT', 'Portugal');
const CODES = [
  new PostalCode('5', '1300-001', 'Lisboa'),
  new PostalCode('6', '1300-472', 'Lisboa'),
];

function open() {
  const { server, config } = setUpClient();
  server.on('countries', ok({ PAISES: PORTUGAL })).on('postal', ok({ CODIGOS_POSTAIS: CODES }));
  const asked = () => server.requests.map(({ url }) => url.split('?')[1]);
  return { server, config, asked, geo: TestBed.inject(GeoLookupService) };
}

describe('GeoLookupService', () => {
  it.each([
    ['server', 'http://other/'],
    ['locale', 'en'],
  ])('keeps a list until %s changes', async (key, value) => {
    const { server, config, geo } = open();
    await Promise.all([geo.getPaises(), geo.getPaises()]);
    expect(await geo.getPaises()).toEqual([PORTUGAL]);
    expect(server.requests).toHaveLength(1);
    config.setConfigValue(key, value);
    await geo.getPaises();
    expect(server.requests).toHaveLength(2);
  });

  it('tells a failure from an empty list, and keeps neither', async () => {
    const { server, geo } = open();
    server.on('countries', refused());
    await expect(geo.getPaises()).rejects.toThrow();
    server.on('countries', ok({ PAISES: '' }));
    expect(await geo.getPaises()).toEqual([]);
    server.on('countries', ok({ PAISES: [PORTUGAL] }));
    expect(await geo.getPaises()).toEqual([PORTUGAL]);
  });

  it('asks again only for another district or municipality', async () => {
    const { server, asked, geo } = open();
    const place = { CD_DISTR: '11', CD_CONC: '06' };
    server.on('erp_tesq', ok({ CONCELHOS: [place], FREGUESIAS: [place] }));
    for (const district of ['11', '11', '13']) await geo.getConcelhos(district);
    for (const municipality of ['06', '06', '05']) await geo.getFreguesias('11', municipality);
    expect(asked()).toEqual([
      'pv_cd_distr=11',
      'pv_cd_distr=13',
      'pv_cd_distr=11&pv_cd_conc=06',
      'pv_cd_distr=11&pv_cd_conc=05',
    ]);
  });

  it('returns the last postal codes again while one of them contains the text', async () => {
    const { asked, geo } = open();
    await geo.getCodigosPostais('1300', 10);
    expect(await geo.getCodigosPostais('1300-4', 10)).toEqual(CODES);
    await geo.getCodigosPostais('4000', 10);
    expect(asked()).toEqual(['pv_code=1300&pv_nr_records=10', 'pv_code=4000&pv_nr_records=10']);
  });

  it('shows and filters places', () => {
    const { displayCodigosPostaisFn, filterPaises } = open().geo;
    expect([CODES[0], {}, null].map(displayCodigosPostaisFn)).toEqual(['1300-001 Lisboa', '', '']);
    const countries = [PORTUGAL, new Country('2', 'ES', 'Espanha')];
    const found = ['TUG', PORTUGAL, '', null].map((text) => filterPaises(countries, text).length);
    expect(found).toEqual([1, 1, 2, 2]);
  });
});
