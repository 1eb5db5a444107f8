import { TestBed } from '@angular/core/testing';
import type { ServerRow } from '@core/http/read-reply';
import { setByUser } from '@framework/fields/control-binding';
import type { FieldMap } from '@framework/view-config/view-config';
import { openScreen, setUpScreen } from '@testing/test-views';
import { colabModule } from '../colaborador-module';
import { AddressesRecord } from './addresses-record';
import { EnderecosFormMobile } from './enderecos-form-mobile';

const field = { visible: true, editable: true };

async function open(edit: FieldMap, row: ServerRow) {
  TestBed.configureTestingModule({ providers: colabModule.providers });
  setUpScreen({ edit });
  const content = new AddressesRecord({ CAD_NRE: 1007, ...row });
  return (await openScreen(EnderecosFormMobile, { viewName: 'screen', content })).screen;
}

it('asks only those for a document password who get their payslip by e-mail', async () => {
  const edit = { reciboEmail: field, docPassword: { ...field, required: true } };
  const screen = await open(edit, { RECIBO_MAIL: 'N' });
  const isValidFor = (value: string) => {
    screen.form().get('reciboEmail')?.setValue({ value });
    return screen.form().valid;
  };
  expect([screen.form().valid, isValidFor('S'), isValidFor('N')]).toEqual([true, false, true]);
});

it('accepts an invalid e-mail address only if it was stored', async () => {
  const screen = await open({ emailPessoal: field }, { EMAIL_PESS: 'não tem' });
  const email = screen.form().get('emailPessoal')!;
  const isValid = [email.valid];
  for (const typed of ['não tenho', 'não tem']) {
    setByUser(email, typed);
    isValid.push(email.valid);
  }
  expect(isValid).toEqual([true, false, true]);
});
