import { App } from '@capacitor/app';

const STEP_BACK_MS = 250;
/** A dialog, a menu, a calendar, an open list: whatever Escape closes. */
const ON_TOP =
  '.cdk-overlay-backdrop-showing, .mat-drawer-shown, dialog[open], [role=combobox][aria-expanded=true]';

/**
 * Makes Android's back button close an open dialog, menu or list, as Escape does. If none is open,
 * it goes back to the previous page, and if there is none, it minimises the app.
 */
export async function armBackButton(): Promise<void> {
  let address = '';
  // This replaces Capacitor's default, which goes back even if a dialog is open.
  await App.addListener('backButton', () => {
    const top = document.querySelector(ON_TOP);
    if (top) return pressEscape(top);
    address = location.href;
    history.back();
    setTimeout(() => location.href === address && App.minimizeApp(), STEP_BACK_MS);
  });
}

function pressEscape(top: Element): void {
  const focused = document.activeElement;
  const target = !focused || focused === document.body ? top : focused;
  // Material reads `keyCode`, everything else reads `key`.
  const key = { key: 'Escape', keyCode: 27, bubbles: true, cancelable: true };
  target.dispatchEvent(new KeyboardEvent('keydown', key));
}
