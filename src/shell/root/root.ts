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
 * Holds every screen, and does the application-wide work that needs no signed-in user. It starts
 * as a `ViewBase` does, without being one: that would put the date library into the first load.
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
  // Once someone is signed in, the portal sees to the texts.
  readonly #lost = injectLostRead(() => this.#auth.getAuthUser().userId < 0 && this.start());
  /** On a return the portal reads the texts; the root does so only once the sign-in page is due. */
  readonly #leftToPortal = signal(false);
  #server?: string;
  /** The language in which the general view was last asked for. */
  #language?: string;
  #hasTexts = false;
  /** The general view, once it has been read. */
  #general?: ViewRules;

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

  // Nothing here may wait: the first route's guards read what `beforeGetView` sets.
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
    this.#general = view && new ViewRules({ ...view });
    const general = this.#views.getViewConfigsMap().get(this.viewName());
    this.#lost(!this.#general || !general?.isWhole);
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
    // Without the general view the former texts stay.
    const general =
      this.#general ?? (this.#hasTexts ? undefined : new ViewRules(firstTexts(language)));
    this.#hasTexts ||= !!this.#general;
    // A late answer must not undo the texts that the portal has set in its user's language.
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
    // Whoever is still signed in has a session on the former server only.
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
      // A new server may speak another language. Once someone is signed in, the portal sees to that.
      untracked(() => {
        const isStale = this.#language && this.#language !== page.lang;
        if (isStale && this.#auth.getAuthUser().userId < 0) this.#readAgain();
      });
    });
  }

  /** Catches up after a start during which the server was out of reach. */
  #recoverFromFailedLoad(): void {
    const config = this.#config;
    const router = inject(Router);
    const hasServer = () => !!config.getConfigValue('server');
    // The address stays, for when the server is back.
    const showWelcome = () => void router.navigateByUrl('/welcome', { skipLocationChange: true });

    inject(DeviceNetwork)
      .connected.pipe(skip(1), filter(Boolean), takeUntilDestroyed())
      .subscribe(() => {
        this.#auth.tryAgain();
        if (hasServer() || !config.isAppMobile()) void config.ensureLoaded();
      });

    config
      .getConfigLateLoad()
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.#themes.setTheme(config.getConfigValue('theme'));
        void this.#validators.initialize();
        this.#readAgain();
      });

    // The guards would refuse any address, and the router would step back to a former one.
    router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      const needsServer = event instanceof NavigationStart && event.url !== '/welcome';
      if (needsServer && !hasServer() && !config.isAppMobile()) showWelcome();
    });
  }

  // For hosts: nothing here calls these.

  getPattern(key: string): string | false {
    const general = this.#general;
    return general ? getPattern(general, key) : '';
  }
}
