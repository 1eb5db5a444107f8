import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ok, refused, settle, setUpClient } from '@testing/test-client';
import {
  CachedDomainPipe,
  CachedParameterPipe,
  pipeFor,
} from '@framework/pipes/cached-value-pipes';
import { DomainValue } from './domain-value';
import { DomainsParamsService } from './domains-params-service';
import { KelNgParametersService } from './parameters-service';

const DOMAIN = 'http://hr/api/domains/acme/app/pt/domain/SIM_NAO';
const values = [
  { id: '1', value: 'S', meaning: 'Sim', enabled: 'Y' },
  { id: '2', value: 'N', meaning: 'Não' },
];

function open() {
  const { server, config } = setUpClient();
  server.on('/domain/', ok({ values })).on('cleanCache', ok());
  server.on('/parameter/', ({ url }: { url: string }) =>
    ok({ id: '9', valor: url.split('/').at(-2) }),
  );
  const service = TestBed.inject(DomainsParamsService);
  const parameters = TestBed.inject(KelNgParametersService);
  return { server, config, service, parameters, read: () => service.getDomainValues('SIM_NAO') };
}

describe('domains and parameters', () => {
  it('share one request and one list, until the cache is cleared', async () => {
    const { server, service, read } = open();
    const [first, second] = await Promise.all([read(), read()]);
    expect(first).toBe(second);
    expect(first.map(({ enabled }) => enabled)).toEqual([true, false]);
    expect(server.requests.map(({ url }) => url)).toEqual([DOMAIN]);

    await service.clearDomainsCache();
    expect(await read()).not.toBe(first);
  });

  it.each([
    [ok(), false, 1],
    [refused(), true, 2],
    [ok(null), true, 2],
    [ok({ values: 'x' }), true, 2],
  ])('after the reply %j: failed is %o, with %i requests', async (reply, failed, requests) => {
    const { server, service, read } = open();
    server.on('/domain/', reply);
    expect(await service.getDomain('SIM_NAO')).toMatchObject({ values: [], set: true, failed });
    await read();
    expect(server.requests).toHaveLength(requests);
  });

  it.each([
    ['server', 'http://other/', 2, 2],
    ['locale', 'en', 2, 1],
    ['locale', 'pt', 1, 1],
  ])('are read again when %s becomes %s', async (key, value, domainReads, parameterReads) => {
    const { server, config, service, read } = open();
    const [held] = await Promise.all([read(), service.getParameters(['A'])]);
    config.setConfigValue(key, value);
    await Promise.all([read(), service.getParameters(['A'])]);
    expect(server.requestsTo('/domain/')).toHaveLength(domainReads);
    expect(server.requestsTo('/parameter/')).toHaveLength(parameterReads);
    expect(held).toHaveLength(2);
  });

  it('write a value to the server and, once accepted, into the list', async () => {
    const { server, service, read } = open();
    const list = await read();
    for (const row of [
      { value: 'T', meaning: 'Talvez' },
      { value: 'X' },
      { ...values[0], meaning: 'Pois' },
    ]) {
      await service.setDomainValue(new DomainValue(row), 'SIM_NAO');
    }
    for (const noYes of [refused(), null]) {
      server.on('/values/', noYes);
      await service.setDomainValue(new DomainValue({ value: 'R' }), 'SIM_NAO');
    }

    expect(list.map(({ value, meaning }) => value + meaning)).toEqual([
      'SPois',
      'NNão',
      'TTalvez',
      'X',
    ]);
    const [, added, , changed] = server.requests.map(({ method, url, body }) => [
      method,
      url,
      body,
    ]);
    expect(added).toEqual([
      'POST',
      `${DOMAIN}/values/value`,
      { value: 'T', enabled: 'N', meaning: 'Talvez' },
    ]);
    expect(changed).toEqual(['PUT', `${DOMAIN}/values/value/1`, { enabled: 'S', meaning: 'Pois' }]);
  });

  it('give every known parameter, and a failed one as empty until it is read', async () => {
    const { server, parameters } = open();
    await parameters.getParametersValue(['A']);
    server.on('/B/', refused());
    expect(await parameters.getParametersValue(['B'])).toEqual({ A: ['A'], B: [''] });
    server.on('/B/', ok({ valor: 'b' }));
    expect(await parameters.getParametersValue(['B'])).toEqual({ A: ['A'], B: ['b'] });
    expect(await parameters.setParameterValue('A', 'a')).toEqual({ A: ['a'], B: ['b'] });
    expect(server.requestsTo('A/values')[0].body).toEqual([{ valor: 'a', ordem: 1 }]);
  });

  it('show through pipes that are made with a name', async () => {
    const { service, read } = open();
    void read();
    void service.getParameters(['A']);
    const domain = pipeFor(CachedDomainPipe, 'SIM_NAO', TestBed.inject(Injector));
    const parameter = pipeFor(CachedParameterPipe, 'A', TestBed.inject(Injector));
    await settle();
    const piped = ['S', { value: 'N' }, { value: 'N', meaning: 'Own' }, 'X'];
    expect(piped.map((value) => domain.transform(value))).toEqual(['Sim', 'Não', 'Own', '']);
    expect([parameter.transform(''), parameter.transform({ value: 'own' })]).toEqual(['A', 'own']);
  });
});
