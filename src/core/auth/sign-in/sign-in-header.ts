import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ConfigService } from '../../config/config-service';
import { ownTexts } from '../../config/own-texts';

/** Shows the organisation's logo and, unless this is production, the name of the environment. */
@Component({
  selector: 'kel-sign-in-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (badge()) {
      <span class="badge">{{ badge() }}</span>
    }
    <h1>
      @if (logo() === brokenLogo()) {
        {{ appName }}
      } @else {
        <img [src]="logo()" [alt]="logoName()" (error)="brokenLogo.set(logo())" />
      }
    </h1>
  `,
  styleUrl: './sign-in-header.scss',
})
export class SignInHeader {
  readonly #config = inject(ConfigService);

  protected readonly appName = this.#config.getEnv().appName;
  protected readonly logo = computed(() => this.#config.getClientCompanyLogo());
  protected readonly brokenLogo = signal('');
  protected readonly logoName = ownTexts({
    pt: 'Logótipo da organização',
    en: 'Organisation logo',
  });
  protected readonly badge = computed(() => {
    const schema = this.#config.getConfigValue('schema');
    return schema && schema !== 'PROD' ? String(schema).toUpperCase() : '';
  });
}
