import { bootstrapApplication } from '@angular/platform-browser';
import { platform } from '@device/platform';
import { environment, host } from './environments/environment';
import { appConfig } from '@shell/root-providers';

// Set up the back button outside the application, so that it works even if the application fails to
// start.
if (platform() === 'android') void import('@device/back-button').then((it) => it.armBackButton());

const [root] = environment.appModule.bootstrap;

// Not `console.log`: production switches that off, and a blank page would leave no trace.
bootstrapApplication(root, appConfig(environment, host)).catch((error) => console.error(error));
