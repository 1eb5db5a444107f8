import { bootstrapApplication } from '@angular/platform-browser';
import { platform } from '@device/platform';
import { environment, host } from './environments/environment';
import { appConfig } from '@shell/root-providers';

// The back button is set up outside the application, so that it works even when that fails to
// start.
if (platform() === 'android') void import('@device/back-button').then((it) => it.armBackButton());

const [root] = environment.appModule.bootstrap;

// The plain log would not do: production switches that off, and a blank page would leave no trace.
bootstrapApplication(root, appConfig(environment, host)).catch((error) => console.error(error));
