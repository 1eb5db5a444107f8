import { Injectable, signal, untracked } from '@angular/core';

export interface FabMenuItem {
  label: string | false;
  /** Any value. The screen gets it back when the user chooses this entry. */
  elem: unknown;
}

/** What a screen reader calls the button: a label of the view, or a text in both languages. */
export type FabName = string | false | { pt: string; en: string };

export const FAB_SAVE = { name: { pt: 'Gravar', en: 'Save' }, icon: 'check' };
export const FAB_ADD = { name: { pt: 'Adicionar', en: 'Add' }, icon: 'add' };

/** A plain button has `click`, a menu trigger has `menu`. `Op` are names of the owner's methods. */
export interface FabSettings<Op extends string> {
  name: FabName;
  icon: string;
  visible: Op;
  click?: Op;
  menu?: { items: FabMenuItem[]; choose: Op; disabled?: Op };
}

type Owner<Op extends string> = Record<Op, (elem: never) => unknown>;

/** Setters such as `setClick` need the method's class as a type: `setClick<this>('submit')`. */
type NameIn<Context> = NoInfer<keyof Context & string>;

/**
 * Decides what the floating button does. There's only one button: a screen takes it, and names its
 * own methods that the button calls. The screen owns the button until another screen takes it, or
 * until it's reset. The base classes call `release` when their screen restarts or closes.
 *
 * Each change detection calls the methods that decide what is visible or disabled. So they must be
 * fast, and read signals if the result can change without a click.
 */
@Injectable({ providedIn: 'root' })
export class KelFabService {
  readonly context = signal<object>(this);
  readonly visibilityFunction = signal('defaultVisibilityHandler');
  readonly clickFunction = signal('defaultClickHandler');
  readonly disableMenuItemFunction = signal('defaultDisableMenuItemFunction');
  readonly menuFunction = signal<string | undefined>(undefined);
  // A screen may change its list in place, and then set the same list again.
  readonly menuItems = signal<FabMenuItem[] | undefined>(undefined, { equal: () => false });
  readonly FabIcon = signal('add');
  readonly isTrigger = signal(false);
  readonly name = signal<FabName>('');

  /** Gives the button to `owner`. Removes all settings of the previous owner. */
  take<Op extends string>(owner: Owner<NoInfer<Op>>, settings: FabSettings<Op>): void {
    const { name, icon, visible, click, menu } = settings;
    this.reset();
    this.setContext(owner);
    this.name.set(name);
    this.setIcon(icon);
    this.visibilityFunction.set(visible);
    if (click) this.clickFunction.set(click);
    if (!menu) return;
    this.setMenuItems(menu.items);
    this.menuFunction.set(menu.choose);
    if (menu.disabled) this.disableMenuItemFunction.set(menu.disabled);
    this.setTrigger(true);
  }

  /** Resets the button, unless the next screen has taken it already. */
  release(owner: object): void {
    if (untracked(this.context) === owner) this.reset();
  }

  isFree(): boolean {
    return this.context() === this;
  }

  setContext(context: object): void {
    this.context.set(context);
  }

  setVisibility<Context = object>(name: NameIn<Context>): void {
    this.visibilityFunction.set(name);
  }

  setClick<Context = object>(name: NameIn<Context>): void {
    this.clickFunction.set(name);
  }

  setDisableMenuItemFunction<Context = object>(name: NameIn<Context>): void {
    this.disableMenuItemFunction.set(name);
  }

  setMenuItems(items: FabMenuItem[]): void {
    this.menuItems.set(items);
  }

  setIcon(name: string): void {
    this.FabIcon.set(name);
  }

  setTrigger(isTrigger: boolean): void {
    this.isTrigger.set(isTrigger);
  }

  resetContext(): void {
    this.setContext(this);
  }

  resetVisibility(): void {
    this.setVisibility<this>('defaultVisibilityHandler');
  }

  resetClick(): void {
    this.setClick<this>('defaultClickHandler');
  }

  resetDisableMenuItemFunction(): void {
    this.setDisableMenuItemFunction<this>('defaultDisableMenuItemFunction');
  }

  resetMenuFunction(): void {
    this.menuFunction.set(undefined);
  }

  resetMenuItems(): void {
    this.setMenuItems([]);
  }

  resetIcon(): void {
    this.setIcon('add');
  }

  resetTrigger(): void {
    this.setTrigger(false);
  }

  reset(): void {
    this.name.set('');
    this.resetIcon();
    this.resetMenuItems();
    this.resetTrigger();
    this.resetContext();
    this.resetClick();
    this.resetMenuFunction();
    this.resetVisibility();
    this.resetDisableMenuItemFunction();
  }

  isFabVisible(): boolean {
    return !this.isTrigger() && !!this.#call(this.visibilityFunction());
  }

  isFabMenuTriggerVisible(): boolean {
    return this.isTrigger() && !!this.#call(this.visibilityFunction());
  }

  isMenuItemDisabled(elem: unknown): boolean {
    return !!this.#call(this.disableMenuItemFunction(), elem);
  }

  click(): unknown {
    return this.#call(this.clickFunction());
  }

  menuAction(elem: unknown): unknown {
    return this.#call(this.menuFunction(), elem);
  }

  getMenuItems(): FabMenuItem[] | undefined {
    return this.menuItems();
  }

  getIcon(): string {
    return this.FabIcon();
  }

  defaultVisibilityHandler(): boolean {
    return false;
  }

  defaultClickHandler(): void {}

  defaultDisableMenuItemFunction(): boolean {
    return false;
  }

  /**
   * Calls a method of the owner. Returns `undefined` if there's none: the button is then hidden, a
   * click does nothing, and a menu entry is enabled.
   */
  #call(name: string | undefined, ...args: unknown[]): unknown {
    const context = this.context();
    const operation: unknown = name && Reflect.get(context, name);
    return typeof operation === 'function' ? operation.apply(context, args) : undefined;
  }

  // Public API: organisations' own screens use these.

  setMenuFunction<Context = object>(name: NameIn<Context>): void {
    this.menuFunction.set(name);
  }
}
