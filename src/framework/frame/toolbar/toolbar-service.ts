import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal, untracked } from '@angular/core';
import type { MatSidenav } from '@angular/material/sidenav';
import { timeout, catchError, firstValueFrom, of, Subject, type Observable } from 'rxjs';
import { AuthzService } from '@core/authz/authz-service';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { withHourStamp } from '@core/hour-stamp';
import { tellUnreadable } from '@core/http/api-response';
import { injectAskAgain } from '@core/http/ask-again';
import { HttpApiService } from '@core/http/http-api-service';
import { isRecord } from '@core/is-record';
import { injectLostRead, isWorthRetrying } from '@core/lost-read';
import { MessageBar } from '@core/message-bar/message-bar';
import { keptPerPerson } from '@core/user-session';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { shippedFileAddress } from '@framework/view-config/shipped-file-address';
import { SHORT_LIMIT_MS } from '@core/http/time-limit';
import type { AppInfo } from './app-info';
import type { HeaderLocation } from './header-location';
import { HOST_MENU, type MenuItem, type MenuItemList } from './menu-item';
import { entryAbove, entryAt, guardedEntries, mergeRows, orderLevel } from './menu-tree';

/** "side": the panels are beside the content. "hover": they lie over it. */
export type SideNavMode = 'side' | 'hover';

/** A signal whose changes can also be observed as a stream. */
class Announced<T> {
  readonly #value;
  readonly #changes = new Subject<T>();
  readonly changes = this.#changes.asObservable();

  constructor(first: T) {
    this.#value = signal(first, { equal: () => false });
  }

  get(): T {
    return this.#value();
  }

  set(value: T): void {
    this.update(() => value);
  }

  update(change: (value: T) => T): void {
    this.#value.update(change);
    this.#changes.next(untracked(this.#value));
  }
}

/**
 * What the layout shows around the screens: the menu, the side panels and the breadcrumbs. Screens
 * can change it. The observables emit only changes, not the current value.
 */
@Injectable({ providedIn: 'root' })
export class ToolbarService {
  readonly #api = inject(HttpApiService);
  readonly #http = inject(HttpClient);
  readonly #askAgain = injectAskAgain();
  readonly #config = inject(ConfigService);
  readonly #hostMenu = inject(HOST_MENU);
  readonly #views = inject(KelNgViewConfigService);
  readonly #authz = inject(AuthzService);
  readonly #bar = inject(MessageBar);
  readonly #unreadable = ownTexts({
    pt: 'Não foi possível carregar o menu. Tente mais tarde.',
    en: "The menu couldn't be loaded. Try again later.",
  });

  readonly #leftOpen = new Announced(false);
  readonly #rightOpen = new Announced(false);
  readonly #title = new Announced('');
  readonly #message = new Announced('');
  readonly #trail = new Announced<HeaderLocation[]>([]);
  readonly #customRoute = new Announced<unknown>(undefined);
  readonly #mode = signal<SideNavMode | undefined>(undefined);
  readonly #appInfo = signal<AppInfo | undefined>(undefined);
  readonly #modeChange = new Subject<SideNavMode>();
  readonly #scroll = new Subject<Event>();
  readonly #loadState = new Subject<boolean>();
  readonly #fabMenu = new Subject<boolean>();
  readonly #selectedRoute = new Subject<MenuItem>();
  #leftSideNav?: MatSidenav;
  #rightSideNav?: MatSidenav;
  readonly #menuRead = new Subject<void>();
  readonly #retryMenuIf = injectLostRead(() => this.readMenuAgain());
  /** Which parts of the menu couldn't be read the last time. */
  readonly #lacks = { file: false, rows: false, rights: false };
  /**
   * The menu file as it was last read, in case it can't be read again. `#rows` has the server's
   * part of the menu for the same purpose, but only for the signed-in user.
   */
  #file?: unknown;
  readonly #rows = keptPerPerson(() => ({ last: [] as unknown, language: '' }));
  #menu?: MenuItemList;
  #preparedLoad?: Promise<MenuItemList>;
  #latestLoad?: Promise<MenuItemList>;

  setLeftSideNav(element: MatSidenav | undefined): void {
    this.#leftSideNav = element;
  }

  toggleLeftSideNav(): void {
    this.#leftOpen.update((open) => !open);
  }

  getLeftSideNavToggle(): Observable<boolean> {
    return this.#leftOpen.changes;
  }

  getLeftSideNavToggleVal(): boolean {
    return this.#leftOpen.get();
  }

  setRightSideNav(element: MatSidenav | undefined): void {
    this.#rightSideNav = element;
  }

  toggleRightSideNav(): void {
    this.#rightOpen.update((open) => !open);
  }

  getRightSideNavToggle(): Observable<boolean> {
    return this.#rightOpen.changes;
  }

  getRightSideNavToggleVal(): boolean {
    return this.#rightOpen.get();
  }

  /** Notifies listeners before it sets the mode, so that they can still read the previous one. */
  setSideNavMode(mode: SideNavMode): void {
    this.#modeChange.next(mode);
    this.#mode.set(mode);
  }

  setHeaderTitle(text: string): void {
    this.#title.set(text);
  }

  /** Adds the breadcrumb, or replaces the one of the same order. */
  setHeaderLocation(location: HeaderLocation): void {
    this.#trail.update((trail) => {
      const index = trail.findIndex(({ order }) => Number(order) === Number(location.order));
      trail[index < 0 ? trail.length : index] = location;
      return trail.sort((a, b) => Number(a.order) - Number(b.order));
    });
  }

  getHeaderLocation(): HeaderLocation[] {
    return this.#trail.get();
  }

  resetHeaderLocation(): void {
    this.#trail.set([]);
  }

  setContentScroll(event: Event): void {
    this.#scroll.next(event);
  }

  /**
   * The event's target is the content area, with `scrollTop`, `scrollHeight` and `clientHeight`.
   */
  getContentScrollChange(): Observable<Event> {
    return this.#scroll.asObservable();
  }

  setLoadState(loaded: boolean): void {
    this.#loadState.next(loaded);
  }

  /** Emits true each time the menu has loaded, and has selected the open page's entry, if any. */
  loadStateChange(): Observable<boolean> {
    return this.#loadState.asObservable();
  }

  openFabMenu(): void {
    this.#fabMenu.next(true);
  }

  getFabMenuObs(): Observable<boolean> {
    return this.#fabMenu.asObservable();
  }

  setAppInfo(info: AppInfo): void {
    this.#appInfo.set(info);
  }

  /** There is no app information until the portal has opened. */
  getAppInfo(): AppInfo | undefined {
    return this.#appInfo();
  }

  getCustomRouteChange(): Observable<unknown> {
    return this.#customRoute.changes;
  }

  getSelectedRouteChange(): Observable<MenuItem> {
    return this.#selectedRoute.asObservable();
  }

  /**
   * Starts to load the menu before the layout exists. The next `getMenu` returns the result. This
   * method resolves earlier, before the user's rights are known, so don't show the menu it returns.
   */
  prepareMenu(): Promise<MenuItemList> {
    const draft = this.#readMenu();
    this.#preparedLoad = this.#hideDenied(draft);
    return draft;
  }

  /**
   * The shipped menu. If the configuration has `uiConfigs`, and isn't for development, the
   * organisation's changes are included, and entries that the user has no right to are hidden.
   * Never rejects.
   */
  async getMenu(): Promise<MenuItemList> {
    const load = (this.#latestLoad = this.#preparedLoad ?? this.#hideDenied(this.#readMenu()));
    this.#preparedLoad = undefined;
    const menu = await load;
    // A slow load must not bring back the menu of a former language or identity.
    if (load !== this.#latestLoad) return this.#latestLoad;
    this.#retryMenuIf(this.#isIncomplete());
    return (this.#menu = menu);
  }

  /** Emits when the menu has been read again in full, and has changed. `getMenu` then returns it. */
  getMenuRead(): Observable<void> {
    return this.#menuRead.asObservable();
  }

  /** Merges the server's `rows` into the entries of `list`. Removes each merged row from `rows`. */
  getMergedMenu(list: MenuItemList, rows: MenuItemList): MenuItemList {
    return mergeRows(list, rows);
  }

  /** `level` is the level of `parent`. Leave both out for the top level. */
  orderMenu(list: MenuItemList, level?: number, parent?: MenuItem): MenuItemList {
    return orderLevel(list, (level ?? -1) + 1, parent);
  }

  getMenuByRoute(route: string): MenuItem | undefined {
    return entryAt(route, this.#menu ?? []);
  }

  /** The deepest entry at or above the given route. */
  getClosestMenu(route: string): MenuItem | undefined {
    return entryAbove(route, this.#menu ?? []);
  }

  getCurrentMenu(): MenuItemList | undefined {
    return this.#menu;
  }

  #isIncomplete(): boolean {
    return Object.values(this.#lacks).includes(true);
  }

  /** The menu stays as it is until the new one has been read in full. */
  async readMenuAgain(): Promise<void> {
    const load = (this.#latestLoad = this.#hideDenied(this.#readMenu()));
    const menu = await load;
    if (load !== this.#latestLoad) return;
    this.#retryMenuIf(this.#isIncomplete());
    if (this.#isIncomplete() || contentOf(menu) === contentOf(this.#menu)) return;
    this.#preparedLoad = load;
    this.#menuRead.next();
  }

  #isTailored(): boolean {
    return !!this.#config.getConfigValue('uiConfigs') && !this.#config.isDevelopmentMode();
  }

  async #readMenu(): Promise<MenuItemList> {
    const [local, rows] = await Promise.all([this.#readFile(), this.#readRows()]);
    const merged = this.getMergedMenu(local, rows);
    return this.orderMenu([...merged, ...rows.filter((row) => !row.parentName)]);
  }

  async #hideDenied(draft: Promise<MenuItemList>): Promise<MenuItemList> {
    const menu = await draft;
    const guarded = this.#isTailored() ? guardedEntries(menu) : [];
    this.#lacks.rights = false;
    if (guarded.length) {
      const codes = new Set(guarded.map(({ atomo }) => String(atomo)));
      const grants = await firstValueFrom(this.#authz.getAuthz([...codes]));
      this.#lacks.rights = this.#authz.hasUnknownRight([...codes]);
      for (const entry of guarded) entry.visible = grants[String(entry.atomo)] === 1;
    }
    return menu;
  }

  async #readFile(): Promise<MenuItemList> {
    const language = this.#config.getLanguage();
    const address = shippedFileAddress(this.getAppInfo()?.menuConfigPath ?? '', language);
    const file = await firstValueFrom(
      this.#http.get<{ menu?: unknown } | null>(withHourStamp(address)).pipe(
        this.#askAgain(),
        timeout(SHORT_LIMIT_MS),
        catchError(() => of(null)),
      ),
    );
    this.#lacks.file = !file;
    if (file) this.#file = file.menu;
    else if (!this.#file) this.#bar.show({ message: this.#unreadable(), status: 0 });
    return [...entriesOf(this.#file), ...this.#hostMenu(language)];
  }

  async #readRows(): Promise<MenuItemList> {
    this.#lacks.rows = false;
    if (!this.#isTailored()) return [];
    const kept = this.#rows();
    const language = this.#config.getLanguage();
    const path = `ui/{client}/{source}/{lang}/vistas/vista/${this.#views.getAppName()}/tipo/M`;
    const reply = await firstValueFrom(
      this.#api.read(this.#config.restPath(path), {}, { heavy: false }),
    );
    if (reply.withoutEnvelope) tellUnreadable(reply);
    this.#lacks.rows = isWorthRetrying(reply) || !!reply.withoutEnvelope;
    // A refusal means that there are no rows, unless there were some in this language before.
    const keepsFormer = reply.status <= 0 && kept.language === language;
    if (!this.#lacks.rows && !keepsFormer) {
      kept.last = reply.status > 0 ? reply.message : [];
      kept.language = language;
    }
    return entriesOf(kept.last);
  }

  // Public API: organisations' own screens use these.

  getLeftSideNav(): MatSidenav | undefined {
    return this.#leftSideNav;
  }

  getSideNavMode(): Observable<SideNavMode> {
    return this.#modeChange.asObservable();
  }

  getSideNavModeVal(): SideNavMode | undefined {
    return this.#mode();
  }

  setCustomRoute(route: unknown): void {
    this.#customRoute.set(route);
  }

  getRightSideNav(): MatSidenav | undefined {
    return this.#rightSideNav;
  }

  getHeaderTitle(): string {
    return this.#title.get();
  }

  getHeaderTitleChange(): Observable<string> {
    return this.#title.changes;
  }

  setHeaderMessage(text: string): void {
    this.#message.set(text);
  }

  getHeaderMessage(): string {
    return this.#message.get();
  }

  getHeaderMessageChange(): Observable<string> {
    return this.#message.changes;
  }

  getHeaderLocationChange(): Observable<HeaderLocation[]> {
    return this.#trail.changes;
  }

  closeFabMenu(): void {
    this.#fabMenu.next(false);
  }

  getCustomRoute(): unknown {
    return this.#customRoute.get();
  }

  clearSelectedRoute(): void {
    this.#selectedRoute.next({ name: '' });
  }
}

/** For comparing menus. Their entries also refer to those above them. */
function contentOf(menu: MenuItemList | undefined): string | undefined {
  const isAbove = (key: string) => key === 'parent' || key === 'menuParent';
  return JSON.stringify(menu, (key, value) => (isAbove(key) ? undefined : value));
}

/**
 * Copies the entries of a list, since loading the menu changes them. The `subMenus` of a server's
 * row replace those of the shipped entry: `null` or an empty list removes them, but "" keeps them.
 */
function entriesOf(list: unknown): MenuItemList {
  const entries = Array.isArray(list) ? (list as MenuItemList).filter(isRecord) : [];
  return entries.map(({ subMenus, ...entry }) => ({
    ...structuredClone(entry),
    ...(Array.isArray(subMenus) && { subMenus: entriesOf(subMenus) }),
    ...(subMenus === null && { subMenus: undefined }),
  }));
}
