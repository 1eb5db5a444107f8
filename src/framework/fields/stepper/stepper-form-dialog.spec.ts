import { signal, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { settle, setUpClient } from '@testing/test-client';
import { KelNgUiStepperDialog } from './steps-dialog';
import { StepperDialog } from './stepper-form-dialog';

it.each<[Type<{ onFormChanges(form: never): void }>, string[]]>([
  [StepperDialog, ['botaoFechar', 'seguinteBtn']],
  [KelNgUiStepperDialog, ['cancelBtn', 'nextBtn']],
])("a stepper dialog's buttons follow a step whose number changes (%#)", async (type, buttons) => {
  setUpClient({}, [
    { provide: MAT_DIALOG_DATA, useValue: { mode: 'ADD' } },
    { provide: MatDialogRef, useValue: {} },
  ]);
  const fixture = TestBed.createComponent(type);
  const all = (selector: string) => [...fixture.nativeElement.querySelectorAll(selector)];
  const forms = signal(['a', 'b', 'c'].map((title) => ({ title, group: new FormGroup({}) })));
  const yes = () => true;
  const form = {
    submitting: () => false,
    forms,
    isVisible: yes,
    isEditable: yes,
    temAlteracoes: yes,
    getLabel: String,
  };
  fixture.componentInstance.onFormChanges(form as never);
  await settle();
  all('mat-step-header')[1].click();
  await settle();

  forms.update((steps) => steps.slice(1));
  await settle();
  expect(all('button').map((button) => button.textContent.trim())).toEqual(buttons);
});
