import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { byId, setUpSignedIn, type } from '@testing/signed-in';
import { settle } from '@testing/test-client';
import type { ChangePassOptions } from '../auth-options';
import { KelNgAuthChangePassDialog } from './change-password-dialog';

const SAME = 'A nova Senha não pode ser igual à anterior';
const UNMATCH = 'A confirmação tem de ser igual à nova';
const PATTERN = 'Inclua uma maiúscula, uma minúscula e um algarismo';

describe('the change-password dialog', () => {
  it.each<[string, string[], Partial<ChangePassOptions>?]>([
    ['old=a new=Ab1 check=Ab1', ['O tamanho mínimo é 5', 'O tamanho mínimo é 5']],
    ['old=a new=Abcde12 check=x', ['O tamanho máximo é 6', UNMATCH], { maxLength: '6' }],
    ['old=a new=abcde check=abcde', [PATTERN]],
    ['old=a new=ab check=ab', [PATTERN], { minLength: null, pattern: 'a|b' }],
    ['old=a new=x check=x', [], { minLength: undefined, pattern: '' }],
    ['old=a new=a', [SAME, UNMATCH]],
    ['old=Abcd1 new=Abcd1 check=Abcd1 old=Abcd2', []],
    ['old=a check=Abcd1 new=Abcd1', []],
    ['old= new=Abcd1 check=Abcd1', ['Campo obrigatório']],
  ])('after typing %s says %j', async (typed, errors, options = {}) => {
    setUpSignedIn().auth.setChangePassOptions(options);
    TestBed.inject(MatDialog).open(KelNgAuthChangePassDialog);
    await settle();
    for (const [field, text] of typed.split(' ').map((step) => step.split('='))) {
      await type(`auth-changepass-${field}password`, text);
    }
    expect([...document.querySelectorAll('mat-error')].map((e) => e.textContent)).toEqual(errors);
    expect(byId('auth-changepass-submit').disabled).toBe(errors.length > 0);
  });

  it('words its errors in English for an English reader', async () => {
    setUpSignedIn(undefined, { locale: 'en' });
    TestBed.inject(MatDialog).open(KelNgAuthChangePassDialog);
    await settle();
    await type('auth-changepass-newpassword', 'Ab1');
    expect(document.querySelector('mat-error')?.textContent).toMatch(/minimum/i);
  });
});
