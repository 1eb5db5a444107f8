import { TestBed } from '@angular/core/testing';
import { FormControl, Validators } from '@angular/forms';
import dayjs from 'dayjs';
import { ok, setUpClient } from '@testing/test-client';
import { KelNgViewConfigService } from '../view-config-service';
import { KelNgValidationMsg } from './validation-message';
import { KelNgValidatorsService } from './validators-service';
import { valueAt } from '@framework/pipes/value-at';

const message = KelNgValidatorsService.getValidatorErrorMessage;
const validators = [
  { type: 'required', errorMessage: 'Obrigatório' },
  { type: 'maxlength', errorMessage: 'Máximo: ${requiredLength}' },
  { type: 'pattern', pattern: '^a$', errorMessage: 'Só a' },
  { type: 'pattern', pattern: '^b$', errorMessage: 'Só b' },
];

function open(values = {}) {
  const { server, config } = setUpClient(values);
  server.on('pt/validators.json', { validators });
  TestBed.inject(KelNgViewConfigService).setValidatorsPath('./pt/validators.json');
  return { server, config, service: TestBed.inject(KelNgValidatorsService) };
}

describe('validation messages', () => {
  it.each([
    ['maxlength', { requiredLength: 40 }, 'Máximo: 40'],
    ['pattern', { requiredPattern: '^b$' }, 'Só b'],
    ['pattern', { requiredPattern: '^c$' }, 'Só a'],
    ['email', true, undefined],
  ])('for %s %o reads %o', async (type, error, text) => {
    await open().service.initialize();
    expect(message(type, error)).toBe(text);
  });

  it.each([
    ['oracle', 'fw_ui_json.get_validators_json?pv_lang=PT&pv_inst_sigla=ACME'],
    ['node', 'fw/acme/app/pt/validators'],
  ])("take an organisation's words from a server of kind %s", async (services, path) => {
    const { server, service } = open({ uiConfigs: true, instSigla: 'acme', services });
    const own = (type: string) => ({ type, errorMessage: 'Nosso' });
    server.on(path, ok(own('email'), own('pattern'), own('required')));
    await service.initialize();
    expect(['email', 'pattern', 'required'].map((type) => message(type))).toEqual([
      undefined,
      'Só a',
      'Nosso',
    ]);
  });

  it('stay in the new language when the former one answers late', async () => {
    const { server, config, service } = open();
    let answer!: (file: unknown) => void;
    server.on('pt/validators', new Promise((resolve) => (answer = resolve)));
    server.on('en/validators', { list: [{ type: 'required', errorMessage: 'Required' }] });
    const former = service.initialize();
    config.setConfigValue('locale', 'en');
    await service.initialize();
    answer({ validators });
    await former;
    expect(message('required')).toBe('Required');
  });

  it('show for the first error, once the control is touched', async () => {
    await open().service.initialize();
    const control = new FormControl('ccc', [Validators.maxLength(2), Validators.pattern('a')]);
    const fixture = TestBed.createComponent(KelNgValidationMsg);
    fixture.componentRef.setInput('control', control);
    const shown = () => fixture.whenStable().then(() => fixture.nativeElement.textContent);

    expect(await shown()).toBe('');
    control.markAsTouched();
    expect(await shown()).toBe('Máximo: 2');
    control.setValue('a');
    expect(await shown()).toBe('');
  });
});

describe('valueAt', () => {
  const record = { id: 1, zero: 0, none: {}, list: [], tipo: { id: 3 }, dia: dayjs('2024-03-05') };

  it.each([
    ['estado.id', undefined],
    ['tipo.id', 3],
    ['zero', 0],
    ['none', ''],
    ['list', ''],
    ['dia', '2024-03-05'],
  ])('%s is %o', (path, value) => expect(valueAt(path, record)).toBe(value));
});
