import { registerLocaleData } from '@angular/common';
import portuguese from '@angular/common/locales/pt-PT';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  signal,
  viewChild,
  type OnInit,
  type TemplateRef,
  type ViewRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatBadge } from '@angular/material/badge';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuItem } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import {
  ActivatedRoute,
  NavigationEnd,
  Router,
  RouterOutlet,
  type ActivatedRouteSnapshot,
} from '@angular/router';
import { filter, firstValueFrom, take } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import type { AuthUser } from '@core/auth/auth-user';
import { SessionHold } from '@core/auth/session-hold';
import { AuthzService } from '@core/authz/authz-service';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { BuiltInLocales } from '@core/config/built-in-locales';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { Writes } from '@core/http/writes';
import { Latest } from '@core/latest';
import { injectLostRead } from '@core/lost-read';
import { nextTurn } from '@core/next-turn';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { returnsLate } from '@core/returns-late';
import { UnsavedForms } from '@core/unsaved-forms';
import { whenPersonChanges } from '@core/user-session';
import { DeviceFiles } from '@device/device-files';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LeaveQuestion } from '@framework/screens/dialogs/leave-question';
import { ContentOf, EarlyContent } from '@framework/screens/early-content';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';
import { KelColaborador } from '@framework/frame/colleague/colleague-picker';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import {
  EVENTS_PARAMETER,
  KelNgParametersService,
} from '@framework/lookups/domains/parameters-service';
import type { MenuItemList } from '@framework/frame/toolbar/menu-item';
import { certainFirstRoute } from '@framework/frame/toolbar/menu-tree';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { ViewConfig } from '@framework/view-config/view-config';
import { KelNgValidatorsService } from '@framework/view-config/validation/validators-service';
import { APP_VERSION } from '../app-version';
import { CHATBOT_ON } from '../chatbot/chatbot-on';
import { LIKELY_FIRST_ROUTE } from '../environment';
import { firstTexts } from '../first-texts';
import { injectProductLink } from '../product-link';
import { getPattern, setSignInTexts } from '../sign-in-texts';
import { ThemeService } from '../theme-service';
import { appViewConfig } from '../view-files';
import { isServed } from '../layout/is-served';
import { KelNgUiToolbar } from '../layout/layout';
import { SidePanels } from '../layout/side-panels';
import { WorkflowService } from '../workflow/workflow-service';
import { followTranslation } from './follow-translation';
import { ProfileAtomList } from './profile-atom-list';
import { UserLocale } from './user-locale';

type Widget = TemplateRef<unknown>;

const OWN_SCREENS = ['profile', 'config', 'noAccess'];

/** The portal: prepares everything that depends on the signed-in user, and contains the layout. */
@Component({
  selector: 'app-suite-mobile',
  imports: [
    ContentOf,
    MatBadge,
    MatButton,
    MatIconButton,
    MatIcon,
    MatMenuItem,
    MatTooltip,
    KelColaborador,
    KelNgUiPreloader,
    KelNgUiToolbar,
    LoadState,
    RouterOutlet,
  ],
  templateUrl: './portal.html',
  styleUrl: './portal.scss',
})
export class AppSuiteMobile extends ViewBase implements OnInit {
  protected readonly chatbotOn = inject(CHATBOT_ON);
  readonly #auth = inject(AuthService);
  readonly #authz = inject(AuthzService);
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #colab = inject(KelColaboradorService);
  readonly #parameters = inject(KelNgParametersService);
  readonly #validators = inject(KelNgValidatorsService);
  readonly #shell = inject(ToolbarService);
  readonly #panels = inject(SidePanels);
  readonly #theme = inject(ThemeService);
  readonly #workflow = inject(WorkflowService);
  readonly #userLocale = inject(UserLocale);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #unsaved = inject(UnsavedForms);
  readonly #life = inject(DestroyRef);
  readonly #likelyRoute = inject(LIKELY_FIRST_ROUTE, { optional: true }) ?? '';
  readonly #productLink = injectProductLink();
  readonly #retryTextsIf = injectLostRead(() => this.#readTexts());
  readonly #retryRightsIf = injectLostRead(() => this.#readRights());
  readonly #textReads = new Latest();
  #preparation?: Promise<unknown>;
  /** The day on which the menu and the user's rights were last read. */
  #readOn = new Date().toDateString();

  readonly toolbar = viewChild(KelNgUiToolbar);
  readonly locales = viewChild.required<Widget>('locales');
  readonly colaboradoresAC = viewChild.required<Widget>('colaboradoresAC');
  readonly ativityCounter = viewChild.required<Widget>('ativityCounter');
  readonly configuracoes = viewChild.required<Widget>('configuracoes');
  private readonly screens = viewChild.required<Widget>('screens');

  readonly availableLocales = signal(BuiltInLocales);
  readonly currentLocale = signal('');
  readonly headerWidgets = computed(() => [this.colaboradoresAC()]);
  readonly toolWidgets = computed(() => [this.ativityCounter()]);
  readonly rightNavWidgets = signal<Widget[]>([]);

  /**
   * Whether the layout is rendered. It stays hidden until the first requests have ended, except for
   * the first screen, if that is ready earlier.
   */
  protected readonly hasLayout = signal(false);
  protected readonly hasMask = computed(() => this.dateService.maskState() === 'known');
  /** The first screen, if it was rendered ahead: see `EarlyContent`. */
  protected readonly started = signal<ViewRef | undefined>(undefined);
  protected readonly hasStarted = signal(false);
  /** Shows an error in place of the screens if the date mask couldn't be read. */
  protected readonly mask: LoadingScreen = {
    error: () => this.dateService.maskState() === 'lost',
    errorText: () => this.defaultErrorText(),
    start: () => this.dateService.getMask(),
  };
  protected readonly hasApprovals = isServed('FluxosTrabalho', this.#route);
  /** The number of pending approvals, or "" until the server has counted them. */
  protected readonly pending = computed(() => String(this.userLogged.actPend ?? ''));
  protected readonly pendingText = ownTexts({
    pt: 'Aprovações pendentes',
    en: 'Pending approvals',
  });

  constructor() {
    super();
    inject(SessionHold);
    inject(LeaveQuestion);
    followTranslation();
    this.viewService.addViews(appViewConfig);
    const files = inject(DeviceFiles);
    // Also at start-up: pictures may be left from when the app was last closed.
    void files.removePictures();
    whenPersonChanges(() => void files.removePictures());
    const writes = inject(Writes);
    inject(ChangedElsewhere)
      .found.pipe(takeUntilDestroyed())
      .subscribe(() => writes.emitStored());
    returnsLate().subscribe(() => void this.#workflow.actualizaNumActivities());
    // Shows the first screen as soon as it's in place, even before the menu and the top bar.
    effect(() => this.started() && this.toolbar()?.loaded.set(true));
  }

  get userLogged(): AuthUser {
    return this.#auth.getAuthUser();
  }

  override ngOnInit(): void {
    this.viewName.set(this.#config.getEnv().appName);
    this.#auth.setAuthUserInfo(this.userLogged.userCode);
    this.#theme.setTheme(this.#config.getConfigValue('theme'));
    registerLocaleData(portuguese, 'pt-PT');
    this.currentLocale.set(this.#userLocale.of(this.userLogged));
    this.#config.setConfigValue('locale', this.currentLocale());

    // These services may still have data of the last user, or of the sign-in page.
    this.#authz.clrAuthzProfile();
    this.viewService.reset();
    this.#colab.clear();
    this.#shell.resetHeaderLocation();
    this.#showOwnRecord();
    this.#preparation = this.#prepare();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.paramNames = ['pv_cad_nre'];
    this.paramValues = [this.#colab.getCurrentSelectedColaborador()];
  }

  override async afterGetView(): Promise<void> {
    await this.#preparation;
    if (this.#life.destroyed) return;
    this.setConfigurations();
    this.setSubscribers();
    super.setConfigurations();
  }

  /**
   * If the general view can't be read, keeps the previous texts, or else uses the built-in ones.
   */
  override async getViewConfig(): Promise<ViewConfig> {
    const former = this.viewConfig() ?? firstTexts(this.#config.getLanguage());
    const general = await this.loadView();
    if (!general) this.viewConfig.set(former);
    const entry = this.viewService.getViewConfigsMap().get(this.viewName());
    this.#retryTextsIf(!general || !entry?.isWhole);
    return general ?? former;
  }

  protected override handleLostView(): void {}

  /** Hands the general view's texts to the user menu and its dialogs. */
  override setConfigurations(): void {
    this.#auth.setMenuTemplates([this.configuracoes()]);
    const general = this.formSpec();
    if (general) setSignInTexts(this.#auth, general);
  }

  async changeLanguage(code: string): Promise<void> {
    if (code === this.currentLocale() || !(await this.#unsaved.mayLeave())) return;
    this.#config.setConfigValue('locale', code);
  }

  isUsersAcVisible(): boolean {
    return this.#colab.isColabAutocompleteVisble();
  }

  goToWorkFlow(): void {
    this.#panels.setLeft(false);
    void this.#router.navigateByUrl('fenwa/FluxosTrabalho');
  }

  goToConfigs(): void {
    void this.#router.navigateByUrl('fenwa/config');
  }

  /**
   * Selects the user's own record, and requests the rights that aren't known. Doesn't use `force`:
   * that would remove all other known rights from the profile.
   */
  async loadProfile(): Promise<void> {
    this.#showOwnRecord();
    await this.#readRights();
  }

  loadConfig(): void {
    if (this.#authz.hasAccess('VORMI_SUPER_USER')) this.#auth.setAuthUserSuper();
    else this.#auth.updateAuthUser({ hasSuperAccess: false });
  }

  setSubscribers(): void {
    this.#config
      .getConfigLocaleChange()
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe((code) => this.#followLocale(code));
    this.#auth
      .getAuthUserChange()
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe((user) => this.#followIdentity(user));
    // Whoever signs in over a screen that was left open keeps it as it is.
    this.#auth.holdEnded
      .pipe(
        filter((isSameUser) => isSameUser && this.#readOn !== new Date().toDateString()),
        takeUntilDestroyed(this.#life),
      )
      .subscribe(() => void this.#readAnew());
    // Profile and settings are always the user's own, so they hide the employee picker.
    this.#router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        filter(() => OWN_SCREENS.includes(this.#route.firstChild?.routeConfig?.path ?? '')),
        takeUntilDestroyed(this.#life),
      )
      .subscribe(() => this.#colab.hideColabAutocompleteVisble());
  }

  updateLocalePreferences(): void {
    const language = this.currentLocale().toUpperCase();
    this.#auth.updateAuthUser({ lang: language });
    this.#http
      .get('user_mng_json.save_lang_preference', { pv_language: language }, { write: 'unseen' })
      .subscribe();
  }

  /**
   * Reads what the portal needs, and resolves when the layout can show. A browser sends only six
   * requests at a time to one server. So the first ones are for the opening screen, the date mask
   * that it needs, and the menu, which decides which screen opens.
   */
  async #prepare(): Promise<void> {
    const refreshCount = this.#config.getConfigValue('authzTimer');
    if (refreshCount) this.#authz.setTimer(Number(refreshCount));
    // Stop refreshing the rights. After a sign-out, a refresh would look like a lost session, and
    // take the user from the settings page back to the sign-in page.
    this.#life.onDestroy(() => this.#authz.setTimer(0));
    this.#setAppInfo();
    // The number of pending approvals and the languages can wait until the menu has loaded.
    this.#shell
      .loadStateChange()
      .pipe(take(1), takeUntilDestroyed(this.#life))
      .subscribe(() => {
        void this.#workflow.actualizaNumActivities();
        void this.#readLocales();
        // The calendar needs this parameter, the kinds of events, before it can request the events.
        if (this.#shell.getMenuByRoute('GestaoTempo/Calendario')?.visible) {
          this.#parameters.readAhead(EVENTS_PARAMETER);
        }
      });
    const menu = this.#shell.prepareMenu();
    const mask = this.#readMask();
    await this.#startFirstScreen(menu, mask);
    if (this.#life.destroyed) return;
    void this.start();
    await Promise.allSettled([mask, this.#readRights(), this.#validators.initialize()]);
  }

  /** If reading the date mask fails, tries once more, so that the user doesn't have to. */
  async #readMask(): Promise<void> {
    await this.dateService.getMask();
    if (this.dateService.maskState() === 'lost') await this.dateService.getMask();
  }

  /**
   * Opens the first screen without waiting for the menu. If the address names no screen, opens the
   * one that most menus open first. `#placeFirstScreen` replaces it if this user's menu opens
   * another.
   */
  async #startFirstScreen(menu: Promise<MenuItemList>, mask: Promise<void>): Promise<void> {
    const isAtStart = this.#router.url === '/fenwa';
    const likely = isAtStart && isServed(this.#likelyRoute, this.#route) ? this.#likelyRoute : '';
    if (likely) await this.#router.navigateByUrl(`/fenwa/${likely}`, { replaceUrl: true });
    if (this.#life.destroyed) return;
    const early = startsWithoutMask(this.#route.snapshot)
      ? new EarlyContent(this.screens(), this.#http)
      : undefined;
    this.#life.onDestroy(() => early?.drop());
    nextTurn(() => this.hasLayout.set(true));
    void this.#placeFirstScreen(early, isAtStart ? menu : undefined, mask);
  }

  /**
   * Shows the first screen when the date mask has loaded. If the address names no screen, waits for
   * the menu too, since that decides which screen opens.
   */
  async #placeFirstScreen(
    early: EarlyContent | undefined,
    menu: Promise<MenuItemList> | undefined,
    mask: Promise<void>,
  ): Promise<void> {
    const here = this.#router.url;
    const address = menu
      ? `/fenwa/${certainFirstRoute(await menu) ?? ''}`.replace(/\/$/, '')
      : here;
    if (address !== here && this.#router.url === here && !this.#router.currentNavigation()) {
      early?.drop();
      await this.#router.navigateByUrl(address, { replaceUrl: true });
    }
    await mask;
    if (this.hasMask() && this.#router.url === here) this.started.set(early?.take());
    else early?.drop();
    this.hasStarted.set(true);
  }

  async #readLocales(): Promise<void> {
    const values = await this.#parameters.getParametersValue(['FW_UI_CONFIG_LANGS']);
    const codes = values['FW_UI_CONFIG_LANGS']?.[0];
    if (codes) this.availableLocales.set(codes.toLowerCase().split(','));
  }

  #setAppInfo(): void {
    this.#shell.setAppInfo({
      name: this.viewName(),
      mainRoute: 'fenwa',
      version: APP_VERSION,
      link: this.#productLink(this.userLogged.inst_sigla),
      uiConfigLink: 'Configuracoes/configurador/formConfig',
      menuConfigPath: './app/viewconfigs/pt/menu-mobile.viewconfig.json',
      autoMenuCards: true,
      autoBreadcrumbs: true,
    });
  }

  #followLocale(code: string): void {
    this.currentLocale.set(code);
    this.updateLocalePreferences();
    this.#reload();
    void this.#validators.initialize();
  }

  #showOwnRecord(): void {
    this.#colab.setColaborador(this.userLogged.userCode);
    // Hide the employee picker now, not after the reply with the rights: by then, the screen may
    // have shown it again.
    this.#colab.hideColabAutocompleteVisble();
  }

  /** Reads the rights that aren't known yet, and those in `known` again. */
  async #readRights(known: string[] = []): Promise<void> {
    const own = ProfileAtomList.map(({ atomo }) => String(atomo));
    const codes = [...new Set([...own, ...known])];
    await firstValueFrom(this.#authz.getAuthz(codes, !!known.length));
    this.#retryRightsIf(this.#authz.hasUnknownRight(codes));
    nextTurn(() => this.#life.destroyed || this.loadConfig());
  }

  async #readTexts(): Promise<void> {
    const isLatest = this.#textReads.begin();
    this.paramValues = [this.#colab.getCurrentSelectedColaborador()];
    const general = await this.getViewConfig();
    if (!isLatest()) return;
    this.buildSpec(general);
    this.setConfigurations();
  }

  /** On a new day, the menu, the rights and the pending approvals may have changed. */
  async #readAnew(): Promise<void> {
    this.#readOn = new Date().toDateString();
    // After a failure the former ones hold. Its message would replace the one that asks the user to
    // repeat a refused write.
    const silently = (read: () => unknown) => this.#http.askAhead(Promise.resolve(false), read);
    silently(() => this.#workflow.actualizaNumActivities());
    const isCurrent = this.#textReads.join();
    await this.#readRights(Object.keys(this.#authz.getAuthzProfile()));
    // A change of language or identity reads the menu itself.
    if (isCurrent() && !this.#life.destroyed) silently(() => this.#shell.readMenuAgain());
  }

  #followIdentity(user: AuthUser): void {
    this.#auth.setAuthUserInfo(user.userCode);
    if (user.userId < 0) return;
    // Until the new count arrives, the badge must not show the previous user's.
    this.#auth.updateAuthUser({ actPend: undefined });
    this.#authz.clrAuthzProfile();
    this.#reload();
  }

  #reload(): void {
    void this.toolbar()?.reload();
    this.viewService.reset();
    this.#setAppInfo();
    void this.#readTexts();
    void this.loadProfile();
    void this.#workflow.actualizaNumActivities();
  }

  // Public API: organisations' own screens use these.

  getPattern(key: string): string | false {
    const general = this.formSpec();
    return general ? getPattern(general, key) : '';
  }
}

/** Whether the open screen may start without the date mask. Routes inherit this from their area. */
function startsWithoutMask({ firstChild, data }: ActivatedRouteSnapshot): boolean {
  return firstChild ? startsWithoutMask(firstChild) : !!data['startsWithoutMask'];
}
