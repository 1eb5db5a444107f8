import { Injectable, signal } from '@angular/core';

export interface FabMenuItem {
  label: string | false;
  /** Whatever the screen wants back when the entry is chosen: a template, an action. */
  elem: unknown;
}

/**
 * What the one floating button does. A screen gives itself as context and names its own operations.
 * The questions are asked at every check, so those operations must be cheap; what they read must be
 * a signal if it can change without a click.
 */
@Injectable({ providedIn: 'root' })
export class KelFabService {
  readonly context = signal<object>(this);
  readonly visibilityFunction = signal('defaultVisibilityHandler');
  readonly clickFunction = signal('defaultClickHandler');
  readonly disableMenuItemFunction = signal('defaultDisableMenuItemFunction');
  readonly menuFunction = signal<string | undefined>(undefined);
  // A screen may fill its list in place and give it again.
  readonly menuItems = signal<FabMenuItem[] | undefined>(undefined, { equal: () => false });
  readonly FabIcon = signal('add');
  readonly isTrigger = signal(false);

  setContext(context: object): void {
    this.context.set(context);
  }

  setVisibility(name: string): void {
    this.visibilityFunction.set(name);
  }

  setClick(name: string): void {
    this.clickFunction.set(name);
  }

  setDisableMenuItemFunction(name: string): void {
    this.disableMenuItemFunction.set(name);
  }

  setMenuFunction(name: string): void {
    this.menuFunction.set(name);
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
    this.setVisibility('defaultVisibilityHandler');
  }

  resetClick(): void {
    this.setClick('defaultClickHandler');
  }

  resetDisableMenuItemFunction(): void {
    this.setDisableMenuItemFunction('defaultDisableMenuItemFunction');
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

  /** An operation that the context lacks gives nothing: hidden, no action, entry enabled. */
  #call(name: string | undefined, ...args: unknown[]): unknown {
    const context = this.context();
    const operation: unknown = name && Reflect.get(context, name);
    return typeof operation === 'function' ? operation.apply(context, args) : undefined;
  }
}
