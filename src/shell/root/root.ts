import {
  Component,
  DestroyRef,
  DOCUMENT,
  effect,
  inject,
  signal,
  untracked,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router, RouterOutlet } from '@angular/router';
import { filter, skip } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { SessionStore } from '@core/auth/session-store';
import { ConfigService } from '@core/config/config-service';
import { keepFocus } from '@core/keep-focus';
import { injectLostRead } from '@core/lost-read';
import { nextTurn } from '@core/next-turn';
import { DeviceNetwork } from '@device/device-network';
import { DeviceSplash } from '@device/device-splash';
import { ViewHolder } from '@framework/screens/bases/view-holder';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { ViewRules } from '@framework/view-config/view-rules';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ValidatorMessageStore } from '@framework/view-config/validation/validator-message-store';
import { firstTexts } from '../first-texts';
import { PageTitle } from '../page-title';
import { injectProductLink } from '../product-link';
import { getPattern, setSignInTexts } from '../sign-in-texts';
import { ThemeService } from '../theme-service';
import { numberTypedAddresses } from './number-typed-addresses';
import { showNoticeWhileWaiting } from './show-notice';
import { logPageViews } from './page-views';

/**
 * Contains every screen, and does the application-wide work that needs no signed-in user. It has
 * the same steps as a `ViewBase`, but doesn't extend it: that would add the date library to the
 * first load.
 */
@Component({ selector: 'app-root', imports: [RouterOutlet], template: '<router-outlet />' })
export class AppRoot extends ViewHolder implements OnInit {
  readonly #views = inject(KelNgViewConfigService);
  readonly #fab = inject(KelFabService);
  readonly #config = inject(ConfigService);
  readonly #auth = inject(AuthService);
  readonly #session = inject(SessionStore);
  readonly #themes = inject(ThemeService);
  readonly #validators = inject(ValidatorMessageStore);
  readonly #splash = inject(DeviceSplash);
  readonly #destroyed = inject(DestroyRef);
  readonly #productLink = injectProductLink();
  // Only for the sign-in page: while a user is signed in, the portal reads the texts.
  readonly #retryIf = injectLostRead(() => this.#auth.getAuthUser().userId < 0 && this.start());
  /**
   * Whether the last user may still be signed in. The portal then reads the texts, and this
   * component does so only if the sign-in page opens after all.
   */
  readonly #leftToPortal = signal(false);
  #server?: string;
  /** The language in which the general view was last requested. */
  #language?: string;
  #hasTexts = false;
  #generalView?: ViewRules;

  constructor() {
    super();
    inject(PageTitle);
    keepFocus();
    logPageViews();
    numberTypedAddresses();
    showNoticeWhileWaiting();
    this.#followLanguage();
    this.#stepInForPortal();
    this.#recoverFromFailedLoad();
  }

  // Don't `await` anything before `beforeGetView`: the first route's guards need what it sets.
  ngOnInit(): void {
    const { env, theme, server } = this.#config.getConfig();
    this.viewName.set(env?.appName ?? '');
    this.#themes.init(theme);
    this.#server = server;
    this.#views.setAppName(this.viewName());
    this.#views.setValidatorsPath('./app/viewconfigs/pt/validators.viewconfig.json');
    if (server) this.beforeGetView();
    void this.#session
      .endedSignedIn()
      .then((isReturn) => (isReturn ? this.#leftToPortal.set(true) : this.#readTexts()));

    this.#config
      .getConfigServerChange()
      .pipe(takeUntilDestroyed(this.#destroyed))
      .subscribe((next) => this.#changeServer(next));
  }

  async start(): Promise<void> {
    this.beginRun();
    this.#fab.reset();
    this.beforeGetView();
    const view = await this.loadView();
    this.#generalView = view && new ViewRules({ ...view });
    const general = this.#views.getViewConfigsMap().get(this.viewName());
    this.#retryIf(!this.#generalView || !general?.isWhole);
    this.setConfigurations();
  }

  beforeGetView(): void {
    this.loaded.set(false);
    this.#language = this.#config.getLanguage();
    this.#config.setConfigOptions({ onSaveUrl: 'login' });
    this.#auth.setAuthOptions({
      onLoginUrl: '/fenwa',
      onLogoutUrl: 'login',
      link: this.#productLink(this.#config.getConfigValue('client')),
    });
  }

  setConfigurations(): void {
    const language = this.#config.getLanguage();
    // If the general view can't be read, keep the previous texts, or else use the built-in ones.
    const general =
      this.#generalView ?? (this.#hasTexts ? undefined : new ViewRules(firstTexts(language)));
    this.#hasTexts ||= !!this.#generalView;
    // A late reply must not overwrite the texts that the portal has set in the user's language.
    if (general && this.#language === language) setSignInTexts(this.#auth, general);
    this.#splash.hide();
    nextTurn(this.ifStillCurrent(() => this.loaded.set(true)));
  }

  #readTexts(): void {
    this.#leftToPortal.set(false);
    void this.#validators.initialize();
    if (this.#server) void this.start();
  }

  #stepInForPortal(): void {
    const router = inject(Router);
    effect(() => {
      if (!this.#leftToPortal() || router.currentNavigation()) return;
      const isSignedIn = this.#auth.getAuthUser().userId >= 0;
      untracked(() => (isSignedIn ? this.#splash.hide() : this.#readTexts()));
    });
  }

  #changeServer(server: string): void {
    this.#themes.setTheme(this.#config.getConfigValue('theme'));
    if (server === this.#server) return;
    // A user who is still signed in has a session on the previous server only.
    this.#auth.unsetAuthUser();
    this.#readAgain();
  }

  #readAgain(): void {
    this.#server = this.#config.getConfigValue('server');
    this.#views.reset();
    this.viewConfig.set(undefined);
    void this.start();
  }

  #followLanguage(): void {
    const page = inject(DOCUMENT).documentElement;
    effect(() => {
      page.lang = this.#config.getLanguage();
      // A new server may be set to another language. While a user is signed in, the portal reads
      // the texts.
      untracked(() => {
        const isStale = this.#language && this.#language !== page.lang;
        if (isStale && this.#auth.getAuthUser().userId < 0) this.#readAgain();
      });
    });
  }

  /**
   * If the configuration can't be loaded at start-up, tries again when the network is back. After
   * any successful try, reads the theme and the texts. Until then, a browser shows the welcome
   * screen.
   */
  #recoverFromFailedLoad(): void {
    const config = this.#config;
    const router = inject(Router);
    const hasServer = () => !!config.getConfigValue('server');
    // Keeps the address, so that its screen can open once the server is back.
    const showWelcome = () => void router.navigateByUrl('/welcome', { skipLocationChange: true });

    inject(DeviceNetwork)
      .connected.pipe(skip(1), filter(Boolean), takeUntilDestroyed())
      .subscribe(() => {
        this.#auth.checkSessionAgain();
        if (hasServer() || !config.isAppMobile()) void config.ensureLoaded();
      });

    config
      .configRecovered()
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.#themes.setTheme(config.getConfigValue('theme'));
        void this.#validators.initialize();
        this.#readAgain();
      });

    // Without a server, the guards would refuse every address, and the router would return to an
    // earlier one.
    router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      const needsServer = event instanceof NavigationStart && event.url !== '/welcome';
      if (needsServer && !hasServer() && !config.isAppMobile()) showWelcome();
    });
  }

  // Public API: organisations' own screens use these.

  getPattern(key: string): string | false {
    const general = this.#generalView;
    return general ? getPattern(general, key) : '';
  }
}
