import type { Locator, Page } from '@playwright/test';

/** How long a screen may take before its spinner counts as one that never ends. */
const PATIENCE_MS = 20_000;
const QUIET_MS = 300;

/** All but the menu and the top bar. */
const PARTS = '#side-nav-content, .cdk-overlay-container';
const BUSY = 'kel-ng-ui-preloader, mat-progress-bar, mat-spinner, [aria-busy=true]';

/**
 * The controls that lead on from a screen. Of each kind, the crawler follows only the first one, or
 * with `each` all of them.
 */
const WAYS: { target: string; each?: boolean }[] = [
  { target: '[role=tab][aria-selected=false]', each: true },
  { target: '#float-action-button:is([aria-label=Adicionar], [aria-label=Editar])' },
  { target: '#float-action-menu' },
  { target: 'button[aria-label^="Opções"]' },
  { target: 'counted-list button', each: true },
  { target: 'button[aria-label^="Consultar"]' },
];
const ENTRIES = { target: '[role=menu] [role=menuitem]', each: true };

const BY_NAME = 'by name';
const PRESSED = [
  'button',
  'link',
  'tab',
  'menuitem',
  'option',
  'combobox',
  'radio',
  'switch',
] as const;

/**
 * A click that opens something: a CSS selector, and the element's text if several may match. If
 * `target` is `BY_NAME`, `text` is the name of the control.
 */
export interface Step {
  target: string;
  text?: string;
}

export const pressing = (name: string): Step => ({ target: BY_NAME, text: name });

export const nameOf = ({ target, text }: Step) => text ?? target.replace(/.*="?|[^\w ]*$/g, '');

/** What the user can tell from the screen: its texts, its fields' values and its buttons. */
export interface Sight {
  lines: string[];
  isBusy: boolean;
}

const find = (page: Page, { target, text }: Step): Locator => {
  if (target === BY_NAME) {
    const parts = page.locator(PARTS);
    const [first, ...others] = PRESSED.map((role) => parts.getByRole(role, { name: text }));
    return others.reduce((all, it) => all.or(it), first).first();
  }
  const all = page.locator(target).filter({ visible: true });
  return (text === undefined ? all : all.filter({ hasText: text })).first();
};

/** Clicks, and then moves the mouse away, so that no tooltip opens. */
export async function press(page: Page, target: Locator): Promise<void> {
  await target.click({ timeout: 5000 });
  await page.mouse.move(0, 0);
}

export const take = (page: Page, step: Step) => press(page, find(page, step));

/** A control's label, which is one line of its text. Other lines are icon names, such as "add". */
const wordsIn = (text: string) => text.split('\n').find((line) => /\p{Lu}/u.test(line)) ?? text;

/** The steps that lead on from here. A dialog has none, as its buttons would send something. */
export async function waysOn(page: Page): Promise<Step[]> {
  if (await page.getByRole('dialog').count()) return [];
  const hasMenu = (await page.getByRole('menu').count()) > 0;
  const steps: Step[] = [];
  for (const { target, each } of hasMenu ? [ENTRIES] : WAYS) {
    const found = page.locator(target).filter({ visible: true });
    if (!each) steps.push(...((await found.count()) ? [{ target }] : []));
    else
      steps.push(
        ...(await found.allInnerTexts()).map((text) => ({
          target,
          text: wordsIn(text),
        })),
      );
  }
  return steps;
}

/** Waits until no request is open and the screen stays the same, and returns what it shows. */
export async function settledSight(page: Page, underWay: () => number): Promise<Sight> {
  const end = Date.now() + PATIENCE_MS;
  let [sight, quietSince] = [await see(page), Date.now()];
  while (Date.now() < end && (sight.isBusy || Date.now() - quietSince < QUIET_MS)) {
    await page.waitForTimeout(60);
    const next = await see(page);
    if (underWay() || next.lines.join('\n') !== sight.lines.join('\n')) quietSince = Date.now();
    sight = next;
  }
  return sight;
}

const see = (page: Page): Promise<Sight> =>
  page.evaluate(
    ([partsOfPage, busy]) => {
      const visible = { visibilityProperty: true };
      const parts = [...document.querySelectorAll<HTMLElement>(partsOfPage)];
      const texts = parts.flatMap((part) => part.innerText.split('\n'));
      const controls = parts
        .flatMap((part) => [...part.querySelectorAll('input, textarea, button')])
        .filter((it) => it.checkVisibility(visible));
      const values = controls.map((control) => {
        const { value, disabled } = control as HTMLInputElement;
        const name = control.getAttribute('aria-label') ?? control.id.replace(/\d+/g, '');
        return (
          name &&
          `${control.tagName.toLowerCase()} ${name}${value && ` = ${value}`}${disabled ? ' (off)' : ''}`
        );
      });
      // Leave out the clock, as its time changes.
      const lines = [...texts, ...values]
        .map((line) => line.trim())
        .filter((it) => it && !/^\d\d:\d\d$/.test(it));
      return {
        lines,
        isBusy: parts.some((part) =>
          [...part.querySelectorAll(busy)].some((it) => it.checkVisibility(visible)),
        ),
      };
    },
    [PARTS, BUSY],
  );
