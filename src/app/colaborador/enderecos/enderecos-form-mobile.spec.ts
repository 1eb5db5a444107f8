import { TestBed } from '@angular/core/testing';
import { openScreen, setUpScreen } from '@testing/test-views';
import { colabModule } from '../colaborador-module';
import { AddressesRecord } from './addresses-record';
import { EnderecosFormMobile } from './enderecos-form-mobile';

it('asks only those for a document password who get their payslip by e-mail', async () => {
  const field = { visible: true, editable: true };
  const edit = { reciboEmail: field, docPassword: { ...field, required: true } };
  TestBed.configureTestingModule({ providers: colabModule.providers });
  setUpScreen({ edit });
  const content = new AddressesRecord({ CAD_NRE: 1007, RECIBO_MAIL: 'N' });
  const { screen } = await openScreen(EnderecosFormMobile, { viewName: 'screen', content });
  const isValidFor = (value: string) => {
    screen.form().get('reciboEmail')?.setValue({ value });
    return screen.form().valid;
  };
  expect([screen.form().valid, isValidFor('S'), isValidFor('N')]).toEqual([true, false, true]);
});
