import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, Validators } from '@angular/forms';
import { settle, setUpClient } from '../../../testing/test-client';
import { KelNgUiStepper } from './kel-ng-ui-stepper';
import type { StepperFormList } from './stepper-form-entry';

@Component({
  imports: [KelNgUiStepper],
  template: `
    <kel-ng-ui-stepper
      [forms]="forms()"
      [stepperForm]="this"
      [isLinear]="true"
      [isChecklist]="true"
      [selectedIndex]="1"
      [viewMode]="viewMode"
    />
    <ng-template #step let-index="index">step {{ index }}</ng-template>
  `,
})
class Checklist {
  readonly template = viewChild.required<TemplateRef<unknown>>('step');
  readonly forms = signal<StepperFormList>([]);
  readonly submitted: number[] = [];
  viewMode = 'insert';
  stepperIdx = -1;
  isVisible = () => true;
  getLabel = (key: string) => key;
  submit = () => this.submitted.push(this.stepperIdx);
}

async function open(viewMode: string) {
  setUpClient();
  const fixture = TestBed.createComponent(Checklist);
  const host = Object.assign(fixture.componentInstance, { viewMode });
  await settle();
  const groups = ['a', '', 'c'].map((value) => new FormControl(value, Validators.required));
  host.forms.set(groups.map((group) => ({ title: 'T', group, template: host.template() })));
  await settle();
  const element: HTMLElement = fixture.nativeElement;
  const button = (key: string) =>
    [...element.querySelectorAll('button')].find((b) => b.textContent.includes(key));
  return { host, groups, element, button };
}

describe('kel-ng-ui-stepper as a checklist', () => {
  it.each([
    ['insert', [1, 2], 1],
    ['view', [1], 0],
  ])('in mode %s opens at its step and submits each step left', async (mode, submitted, marks) => {
    const { host, groups, element, button } = await open(mode);
    expect(element.textContent).toContain('step 0');
    expect(button('nextBtn')?.disabled).toBe(true);

    groups[1].setValue('b');
    await settle();
    button('nextBtn')?.click();
    await settle();
    button('finalizeBtn')?.click();

    expect(host.submitted).toEqual(submitted);
    expect(element.querySelectorAll('.valid')).toHaveLength(marks);
  });
});
