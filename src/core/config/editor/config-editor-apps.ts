import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatTabsModule } from '@angular/material/tabs';
import { KelNgUiPreloader } from '../../preloader/preloader';
import { ConfigService } from '../config-service';
import type { AppConfigs } from '../config-values';
import { KelNgConfigJson } from './config-editor';

// Public API: organisations' own screens use these.

/** Shows one editor tab for each app that was set with `setConfigApps`. */
@Component({
  selector: 'kel-ng-config-json-apps',
  imports: [KelNgConfigJson, KelNgUiPreloader, MatTabsModule],
  template: `
    @if (!loaded()) {
      <kel-ng-ui-preloader />
    } @else if (apps; as apps) {
      <mat-tab-group mat-stretch-tabs="false" animationDuration="0ms" preserveContent>
        @for (app of configApps; track app) {
          <mat-tab [label]="app">
            <ng-template matTabContent
              ><kel-ng-config-json [apps]="apps" [app]="app"
            /></ng-template>
          </mat-tab>
        }
      </mat-tab-group>
    } @else {
      <p class="kel-no-data">{{ msg }}</p>
    }
  `,
})
export class KelNgConfigJsonApps {
  readonly loaded = signal(false);
  apps?: AppConfigs;
  configApps: string[] = [];
  msg = '';

  constructor() {
    const config = inject(ConfigService);
    config
      .getAllConfigJson()
      .pipe(takeUntilDestroyed())
      .subscribe((result) => {
        if (typeof result === 'string') this.msg = result;
        else this.apps = result;
        this.configApps = config.getConfigApps();
        this.loaded.set(true);
      });
  }
}
