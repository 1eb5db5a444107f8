import { bootstrapApplication } from '@angular/platform-browser';
import { environment, host } from './environments/environment';
import { appConfig } from './shell/app-config';

const [root] = environment.appModule.bootstrap;

// Not the plain log: production switches that off, and a blank page would leave no trace.
bootstrapApplication(root, appConfig(environment, host)).catch((error) => console.error(error));
