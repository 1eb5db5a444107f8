import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { httpError, ok, refused, settle, setUpClient } from '@testing/test-client';
import { showInput, textsIn } from '@testing/show-input';
import { FormReads } from '@framework/screens/bases/form-reads';
import { setStoredRecord } from '@framework/view-config/proposals';
import { KelNgUiDomainsAuto } from './domains-auto';
import { KelNgUiDomainsChips } from './domains-chips';
import { KelNgUiDomainsRadio } from './domains-radio';
import { KelNgUiDomainsSelect } from './domains-select';
import { KelNgUiDomainsService } from './domains-service';

const YES = { value: 'S', meaning: 'Sim' };
const NO = { value: 'N', meaning: 'Não' };

function setUp(value: unknown) {
  setUpClient()
    .server.on('SIM_NAO', ok({ values: [YES, NO] }))
    .on('VAZIO', ok({ values: [] }))
    .on('EM_BAIXO', httpError(0))
    .on('RECUSADO', refused())
    .on('EM_FALTA', httpError(404));
  return { controller: new FormControl(value), domainName: 'SIM_NAO' };
}

const checkedIn = (host: Element) => textsIn(host, '.mat-mdc-radio-checked');

describe('the inputs over a domain', () => {
  it.each([
    ['N', {}, NO],
    ['N', { forceFirst: undefined }, 'N'],
    ['X', { defaultValue: 'S' }, 'X'],
    ['', { defaultValue: 'N' }, NO],
    ['', { defaultValue: 'X' }, ''],
    ['', {}, YES],
    ['', { allOption: true }, { value: '', meaning: 'Todos' }],
    ['', { domainName: 'VAZIO' }, null],
    [{ value: '' }, {}, { value: '' }],
    [NO, { domainName: 'EM_BAIXO' }, NO],
  ])('start from %j with %j', async (stored, inputs, expected) => {
    const given = setUp(stored);
    await showInput(KelNgUiDomainsSelect, { ...given, ...inputs });
    expect(given.controller).toMatchObject({ value: expected, dirty: false });
  });

  it('leave an empty choice of a stored record empty', async () => {
    const given = setUp('');
    setStoredRecord(given.controller, () => true);
    await showInput(KelNgUiDomainsSelect, given);
    expect(given.controller.value).toBe('');
  });

  it.each([KelNgUiDomainsSelect, KelNgUiDomainsRadio])(
    'show a stored choice that the list no longer has until another one is made (%#)',
    async (input) => {
      const given = setUp({ value: 'U', meaning: 'União de facto' });
      const { host } = await showInput<unknown>(input, given);
      expect(host.textContent).toContain('União de facto');
      given.controller.setValue(YES);
      await settle();
      expect(host.textContent).not.toContain('União de facto');
    },
  );

  it.each([
    ['EM_BAIXO', ['Turno']],
    ['RECUSADO', []],
    ['EM_FALTA', []],
  ])('hold their form only for a list that may still come: %s', async (domainName, awaited) => {
    const given = { ...setUp(''), domainName, label: 'Turno' };
    const reads = new FormReads();
    reads.serve(given.controller);
    const { host } = await showInput(KelNgUiDomainsSelect, given);
    expect(reads.missing('lost')).toEqual(awaited);
    expect(textsIn(host, '[role=alert]')).toEqual(['Não foi possível carregar a lista.']);
  });

  it('keep "Todos" out of the shared list', async () => {
    await showInput(KelNgUiDomainsSelect, { ...setUp(''), allOption: true });
    const shared = await TestBed.inject(KelNgUiDomainsService).getDomainValues('SIM_NAO');
    expect(shared).toMatchObject([YES, NO]);
  });

  it('take a bare attribute as on, and an empty answer as off', async () => {
    const { controller } = setUp('');
    @Component({
      imports: [KelNgUiDomainsSelect],
      template: `<kel-ng-ui-domains-select
        allOption
        domainName="SIM_NAO"
        [required]="''"
        [controller]="controller"
      />`,
    })
    class Filter {
      readonly controller = controller;
    }
    const { host } = await showInput(Filter, {});
    expect(textsIn(host, '.mat-mdc-select-value, [aria-required=true]')).toEqual(['Todos']);
  });

  it.each([
    ['N', ['Não']],
    [{ value: 'N' }, ['Não']],
    ['', []],
  ])('check the button of %j, whatever the default', async (stored, checked) => {
    const inputs = { ...setUp(stored), forceFirst: false, defaultValue: 'S' };
    expect(checkedIn((await showInput(KelNgUiDomainsRadio, inputs)).host)).toEqual(checked);
  });

  it('report only the user’s choice', async () => {
    const given = setUp('S');
    const { fixture, click } = await showInput(KelNgUiDomainsRadio, given);
    const reported: unknown[] = [];
    fixture.componentInstance.selectChange.subscribe((value) => reported.push(value));
    given.controller.setValue(YES);
    await click('input:not(:checked)');
    expect(reported).toMatchObject([NO]);
    expect(given.controller).toMatchObject({ value: NO, dirty: true });
  });

  it('show in one select what was chosen in another on the same control', async () => {
    const given = setUp('S');
    const { click } = await showInput(KelNgUiDomainsSelect, given);
    await showInput(KelNgUiDomainsSelect, given);
    await click('.mat-mdc-select-trigger');
    await click('mat-option', 'Não');
    expect(textsIn(document, '.mat-mdc-select-value')).toEqual(['Não', 'Não']);
  });

  it('mark an old value only when it differs from the default', async () => {
    const inputs = { ...setUp('S'), defaultValue: 'S', oldValue: 'S' };
    const { host, set } = await showInput(KelNgUiDomainsSelect, inputs);
    expect(textsIn(host, 'mat-icon')).toEqual([]);
    await set({ oldValue: 'N' });
    expect(textsIn(host, 'mat-icon')).toEqual(['rate_review']);
  });

  it('search the meaning, offer it with its code, and keep it in the box', async () => {
    const { type, options, click, box } = await showInput(KelNgUiDomainsAuto, setUp(''));
    await type('nã');
    expect(options()).toEqual(['N - Não']);
    await click('mat-option');
    expect(box().value).toBe('Não');
  });

  it.each([KelNgUiDomainsAuto, KelNgUiDomainsChips])(
    'keep a stored code when the domain cannot be read (%#)',
    async (input) => {
      const given = { ...setUp({ value: 'N' }), domainName: 'EM_BAIXO' };
      await showInput<unknown>(input, given);
      expect(given.controller.value).toEqual({ value: 'N' });
    },
  );
});
