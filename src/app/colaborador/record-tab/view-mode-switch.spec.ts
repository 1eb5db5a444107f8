import { TestBed } from '@angular/core/testing';
import { GuidedTour } from '@core/tour/tour-step';
import { UnsavedForms } from '@core/unsaved-forms';
import { ViewModeSwitch } from './view-mode-switch';

async function open(inputs: Record<string, unknown>) {
  const fixture = TestBed.createComponent(ViewModeSwitch);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  return { fixture, element: fixture.nativeElement as HTMLElement };
}

describe('the view-mode switch', () => {
  it('follows a guided tour, and flips from where the tour left it', async () => {
    const { fixture, element } = await open({ val: 'V' });
    const modes: string[] = [];
    fixture.componentInstance.onViewModeChange.subscribe((mode) => modes.push(mode));
    for (const move of ['prev', 'next', 'next', 'prev', 'next'] as const) {
      TestBed.inject(GuidedTour).send('switch', move);
    }
    await fixture.whenStable();
    const toggle = element.querySelector('button')!;
    expect(toggle.getAttribute('aria-checked')).toBe('true');
    toggle.click();
    expect(modes).toEqual(['I', 'V', 'I', 'V']);
  });

  it('is on again after a double click, even if the page renders only then', async () => {
    const { fixture, element } = await open({ val: 'I' });
    const toggle = element.querySelector('button')!;
    toggle.click();
    toggle.click();
    await fixture.whenStable();
    expect(toggle.getAttribute('aria-checked')).toBe('true');
  });

  it('asks before it drops what was typed', async () => {
    const forms = TestBed.inject(UnsavedForms);
    forms.add({ isUnsaved: () => true });
    forms.question = vi.fn().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    const { fixture, element } = await open({ val: 'I' });
    const toggle = element.querySelector('button')!;
    for (const isOn of ['true', 'false']) {
      toggle.click();
      await fixture.whenStable();
      expect(toggle.getAttribute('aria-checked')).toBe(isOn);
    }
  });

  it.each([
    [{}, true],
    [{ val: 'I' }, false],
    [{ monitor: undefined }, false],
    [{ monitor: { cadNre: '' } }, false],
    [{ monitorFunction: false }, false],
  ])('with a pending record and %o, the badge shows: %s', async (inputs, shows) => {
    const pending = { val: 'V', monitor: { cadNre: '1007' }, monitorField: 'cadNre' };
    const { element } = await open({ ...pending, ...inputs });
    expect(!!element.querySelector('.pending')).toBe(shows);
  });
});
