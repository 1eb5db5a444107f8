import { type Locator, type Page } from '@playwright/test';

/** One field as the user sees it. A tick's `value` is "true" or "false"; chips are one text. */
export interface ShownField {
  /** The label, such as "2. Data de fim 3" for the third field of that label in the second step. */
  name: string;
  kind: 'text' | 'number' | 'date' | 'time' | 'search' | 'select' | 'radio' | 'tick' | 'chips';
  value: string;
  locked: boolean;
  wrong: boolean;
}

/** Runs in the page. Reads the fields in `root`, and marks their elements for `#box` to find. */
function readFields(root: Element, step: string): ShownField[] {
  const seen = new Map<string, number>();
  const clean = (text: string | null | undefined) => (text ?? '').replace(/\s*\*?\s*$/, '').trim();
  const boxes = root.querySelectorAll<HTMLElement>(
    'mat-form-field, mat-radio-group, mat-checkbox, mat-slide-toggle',
  );
  return [...boxes].flatMap((box) => {
    if (!box.checkVisibility({ visibilityProperty: true }) || box.closest('[hidden]')) return [];
    const input = box.querySelector<HTMLInputElement>('input, textarea');
    const select = box.querySelector('mat-select');
    const grid = box.querySelector('mat-chip-grid');
    const labelledBy = document.getElementById(box.getAttribute('aria-labelledby') ?? '');
    const label = clean(
      (labelledBy ?? box.querySelector('mat-label, label'))?.textContent ??
        box.getAttribute('aria-label'),
    );
    const count = (seen.get(label) ?? 0) + 1;
    seen.set(label, count);
    const name = step + (count > 1 ? `${label} ${count}` : label);
    box.dataset['field'] = name;
    const is = (...names: string[]) => names.includes(box.localName);
    const kind = is('mat-radio-group')
      ? 'radio'
      : is('mat-checkbox', 'mat-slide-toggle')
        ? 'tick'
        : grid
          ? 'chips'
          : select
            ? 'select'
            : input?.matches('.mat-datepicker-input')
              ? 'date'
              : box.closest('kel-ng-ui-time-autocomplete')
                ? 'time'
                : input?.getAttribute('role') === 'combobox'
                  ? 'search'
                  : /decimal|numeric/.test(input?.inputMode ?? '') || input?.type === 'number'
                    ? 'number'
                    : 'text';
    const chosen = box.querySelector('.mat-mdc-radio-checked, .mat-mdc-select-value-text');
    const chips = [...box.querySelectorAll('.mat-mdc-chip-action-label')];
    const values = {
      text: input?.value,
      number: input?.value,
      date: input?.value,
      time: input?.value,
      search: input?.value,
      select: chosen?.textContent,
      radio: chosen?.textContent,
      tick: String(!!box.querySelector<HTMLInputElement>('input:checked, [aria-checked=true]')),
      chips: chips.map(({ textContent }) => clean(textContent)).join(' | '),
    };
    const locked =
      !!box.closest('[inert]') ||
      !!(input ?? box).matches(':disabled, [readonly]') ||
      !!box.querySelector('[aria-disabled=true]:not(mat-option), .mat-form-field-disabled') ||
      box.matches('.mat-form-field-disabled');
    const wrong = !!box.querySelector('.ng-invalid') || box.matches('.ng-invalid');
    return [{ name, kind, value: clean(values[kind]), locked, wrong } as const];
  });
}

/** A form in the page, read and filled in as a user does, whatever its fields are. */
export class ShownForm {
  /** By field name: the last value that the user entered. The form itself filled in all others. */
  readonly given = new Map<string, string>();

  constructor(
    readonly page: Page,
    readonly root: Locator,
    readonly save: Locator,
    /** Waits until all replies that aren't held back have arrived, and the page is rendered. */
    readonly quiet: () => Promise<void>,
  ) {}

  async fields(): Promise<ShownField[]> {
    const step =
      (await this.countSteps()) > 1 ? `${(await this.#openSteps()).indexOf(true) + 1}. ` : '';
    return this.root.evaluate(readFields, step);
  }

  /** Returns 1 for a form without steps. */
  async countSteps(): Promise<number> {
    return Math.max(1, await this.#headers().count());
  }

  /** Clicks on the step's header. The form may refuse to leave the current step. */
  async openStep(index: number): Promise<void> {
    if (!(await this.#headers().count())) return;
    await this.#headers().nth(index).click({ force: true });
    await this.quiet();
  }

  /** Runs `work` in each step, one after the other, and returns all results. */
  async inEachStep<T>(work: () => Promise<T[] | void>): Promise<T[]> {
    const found: T[] = [];
    for (let step = 0; step < (await this.countSteps()); step++) {
      await this.openStep(step);
      found.push(...((await work()) ?? []));
    }
    return found;
  }

  async canSave(): Promise<boolean> {
    await this.quiet();
    return (await this.save.count()) > 0 && (await this.save.isEnabled());
  }

  /** The options that a field offers, if any. If it is a text box, this empties it. */
  async options({ name, kind }: ShownField): Promise<string[]> {
    const box = this.#box(name);
    if (kind === 'radio') return box.locator('label').allInnerTexts();
    if (kind === 'tick') return ['true', 'false'];
    if (kind === 'select') await box.locator('mat-select').click();
    // If the list of options could not be read, typing a letter reads it again.
    else {
      for (const text of ['a', '']) await box.locator('input').fill(text);
      this.given.set(name, '');
    }
    await this.quiet();
    const texts = await this.#options().allInnerTexts();
    await this.#leave();
    return texts.map((text) => text.trim());
  }

  async set(field: ShownField, value: string): Promise<void> {
    if ((await this.#valueOf(field)) !== value) await this.#change(field, value);
    await this.quiet();
    this.given.set(field.name, (await this.#valueOf(field)) ?? '');
  }

  /** Types half of an option's name, and leaves the field. */
  async leaveHalf(field: ShownField, name: string): Promise<void> {
    const input = this.#box(field.name).locator('input');
    await input.clear();
    await input.pressSequentially(name.slice(0, Math.ceil(name.length / 2)));
    await this.#leave();
    this.given.set(field.name, (await this.#valueOf(field)) ?? '');
  }

  async #valueOf({ name }: ShownField): Promise<string | undefined> {
    return (await this.fields()).find((field) => field.name === name)?.value;
  }

  async #change({ name, kind }: ShownField, value: string): Promise<void> {
    const box = this.#box(name);
    if (kind === 'radio') return box.getByText(value, { exact: true }).click();
    if (kind === 'tick') return box.locator('input, button').first().click();
    if (kind === 'select') {
      await box.locator('mat-select').click();
      await this.quiet();
      // The field may take several options. Click only on those that aren't selected yet.
      for (const one of new Set([value, ...value.split(', ')])) {
        const option = this.#options(one).and(this.page.locator('[aria-selected=false]'));
        if (await option.count()) await option.first().click();
      }
      return this.#leave();
    }
    const input = box.locator('input, textarea').first();
    if (kind === 'chips') {
      const remove = box.locator('[matChipRemove]');
      for (let left = await remove.count(); left; left--) await remove.nth(left - 1).click();
      for (const chip of value ? value.split(' | ') : []) await this.#search(input, chip);
    } else if (kind === 'search') await this.#search(input, value);
    else {
      await input.clear();
      await input.pressSequentially(value);
    }
    await this.#leave();
  }

  /** Chooses an option by typing parts of its text: servers search by code or by description. */
  async #search(input: Locator, value: string): Promise<void> {
    for (const text of ['', ...value.split(/ - |-/).reverse()]) {
      await input.fill(text.trim());
      if (!value) return;
      await this.quiet();
      if (await this.#options(value).count()) return this.#options(value).first().click();
    }
  }

  /**
   * Leaves the field, and closes the list that the next one may open. Without a list, Escape would
   * close the dialog.
   */
  async #leave(): Promise<void> {
    await this.page.keyboard.press('Tab');
    await this.quiet();
    if (await this.page.getByRole('listbox').count()) await this.page.keyboard.press('Escape');
  }

  #headers(): Locator {
    return this.root.locator('mat-step-header');
  }

  #openSteps(): Promise<boolean[]> {
    return this.#headers().evaluateAll((headers) =>
      headers.map((header) => !!header.querySelector('.mat-step-icon-selected')),
    );
  }

  #options(name?: string): Locator {
    return this.page.getByRole('option', { name, exact: true, disabled: false });
  }

  #box(name: string): Locator {
    return this.root.locator(`[data-field=${JSON.stringify(name)}]`);
  }
}
