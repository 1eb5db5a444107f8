import { Component, signal, viewChild, type TemplateRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, Validators } from '@angular/forms';
import { settle, setUpClient } from '@testing/test-client';
import { KelNgUiStepper } from './stepper';
import { StepperForm } from './stepper-form';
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
  readonly stepper = viewChild.required(KelNgUiStepper);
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
  host.forms.set(groups.map((group, i) => ({ title: 'abc'[i], group, template: host.template() })));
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
    expect(button('nextBtn')?.ariaDisabled).toBe('true');

    groups[1].setValue('b');
    await settle();
    button('nextBtn')?.click();
    await settle();
    button('finalizeBtn')?.click();

    expect(host.submitted).toEqual(submitted);
    expect(element.querySelectorAll('.valid')).toHaveLength(marks);
  });
});

it('lets its host submit an unfinished step, but not the button', async () => {
  const { host, groups, button } = await open('insert');
  host.forms.update((steps) => steps.slice(0, 2));
  await settle();
  button('finalizeBtn')?.click();
  expect([groups[1].touched, host.submitted]).toEqual([true, []]);

  host.stepper().submit(1);
  expect(host.submitted).toEqual([1]);
});

it('says in Portuguese that a step is optional, once a stepper-form shows beside it', async () => {
  const { host, element } = await open('insert');
  host.forms.update(([step, ...others]) => [{ ...step, optional: true }, ...others]);
  await settle();
  TestBed.createComponent(StepperForm);
  await settle();
  expect(element.textContent).toContain('Opcional');
});

describe('steps that come and go', () => {
  it.each([
    ['one before goes', 1, 'bc', 'b', 'c'],
    ['one comes before', 1, 'xabc', 'b', 'c'],
    ['the last two go', 2, 'a', 'a', undefined],
    ['all are made anew', 1, 'xyz', 'y', 'z'],
  ])('let the user stay, and go on from there, when %s', async (_, from, titles, shown, next) => {
    const { host, groups, element, button } = await open('insert');
    const current = () => element.querySelector('[aria-selected=true] .title')?.textContent.trim();
    groups[1].setValue('b');
    await settle();
    if (from === 2) button('nextBtn')?.click();
    await settle();
    host.submitted.length = 0;

    host.forms.update((old) =>
      [...titles].map((title) => old.find((step) => step.title === title) ?? { ...old[0], title }),
    );
    await settle();
    expect(current()).toBe(shown);
    expect(host.submitted).toEqual([]);

    button('nextBtn')?.click();
    await settle();
    expect(current()).toBe(next ?? shown);
    expect(button('finalizeBtn')).toBeDefined();
  });
});

it('enables the header of an earlier step once that is complete', async () => {
  const { host, element } = await open('insert');
  const late = new FormControl('', Validators.required);
  host.forms.update(([first, ...others]) => [{ ...first, group: late }, ...others]);
  await settle();
  const header = element.querySelector('mat-step-header');
  expect(header?.ariaDisabled).toBe('true');

  late.setValue('a');
  await settle();
  expect(header?.ariaDisabled).toBeNull();
});
