import { platform } from './platform';

const STEP_BACK_MS = 250;

/** Android's back button steps back, and where there is no step left it minimises the app. */
export async function armBackButton(): Promise<void> {
  if (platform() !== 'android') return;
  const { App } = await import('@capacitor/app');
  let address = '';
  // Listening replaces the default, which would close the app.
  await App.addListener('backButton', () => {
    address = location.href;
    history.back();
    setTimeout(() => location.href === address && App.minimizeApp(), STEP_BACK_MS);
  });
}
