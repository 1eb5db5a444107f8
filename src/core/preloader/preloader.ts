import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ownTexts } from '../config/own-texts';

/** The loading animation. Set `--kel-preloader-height` to fit it into a small place. */
@Component({
  selector: 'kel-ng-ui-preloader',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="preloader inside-tabs" role="progressbar" [attr.aria-label]="name()">
      <div class="sk-folding-cube">
        <div class="sk-cube1 sk-cube"></div>
        <div class="sk-cube2 sk-cube"></div>
        <div class="sk-cube4 sk-cube"></div>
        <div class="sk-cube3 sk-cube"></div>
      </div>
    </div>
  `,
  styleUrl: './preloader.scss',
})
export class KelNgUiPreloader {
  protected readonly name = ownTexts({ pt: 'A carregar', en: 'Loading' });
}
