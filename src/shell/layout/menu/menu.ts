import { Location } from '@angular/common';
import {
  Component,
  DOCUMENT,
  inject,
  input,
  output,
  signal,
  type OnDestroy,
  type OnInit,
} from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuTrigger } from '@angular/material/menu';
import { MatToolbar } from '@angular/material/toolbar';
import { MatTooltip } from '@angular/material/tooltip';
import {
  isActive,
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
  RouterLink,
  type Event as RouterEvent,
} from '@angular/router';
import { Subscription } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { nextTurn } from '@core/next-turn';
import { TourStep } from '@core/tour/tour-step';
import type { HeaderLocation } from '@framework/frame/toolbar/header-location';
import type { MenuItem, MenuItemList } from '@framework/frame/toolbar/menu-item';
import { defaultOf } from '@framework/frame/toolbar/menu-tree';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { injectAppInfo } from '../inject-app-info';
import { SidePanels } from '../side-panels';
import { KelMenuItem } from './menu-item';
import { KelSecondLevel, type FadeState } from './second-level';

/** The application's menu. It keeps its selection and the breadcrumbs in step with the router. */
@Component({
  selector: 'kel-menu',
  imports: [
    RouterLink,
    MatButton,
    MatIconButton,
    MatIcon,
    MatMenuTrigger,
    MatToolbar,
    MatTooltip,
    TourStep,
    KelMenuItem,
    KelSecondLevel,
  ],
  templateUrl: './menu.html',
  styleUrl: './menu.scss',
})
export class KelMenu implements OnInit, OnDestroy {
  readonly #shell = inject(ToolbarService);
  readonly #panels = inject(SidePanels);
  readonly #router = inject(Router);
  readonly #location = inject(Location);
  readonly #config = inject(ConfigService);
  readonly #window = inject(DOCUMENT).defaultView;
  #subscriptions = new Subscription();
  /** Contains the open page's own breadcrumb, to restore it if a navigation is cancelled. */
  #trail: HeaderLocation[] = [];

  /** "sidenav", "classic" or "other". */
  readonly structure = input('sidenav');
  readonly themeClass = input('');
  /** Whether this menu contains the second level, beside the icons. */
  readonly secondLevel = input(false);
  /** Shows the menu that another instance has loaded, and follows no navigation. */
  readonly usePreloaded = input(false);
  /** Emits `undefined` if no entry is selected, or to make the second level fade in again. */
  readonly selectMenu = output<MenuItem | undefined>();

  readonly appInfo = injectAppInfo();
  readonly menu = signal<MenuItemList | undefined>(undefined);
  // Selecting the same entry again may change its `menuParent`.
  readonly selectedMenu = signal<MenuItem | undefined>(undefined, { equal: () => false });
  readonly loaded = signal(false);
  readonly secondLvlState = signal<FadeState>('hide');
  readonly customRoute = signal<unknown>(undefined);
  /** Whether the menu itself has started the current navigation, and so has selected its entry. */
  menuClick = false;

  ngOnInit(): void {
    void this.#start();
  }

  ngOnDestroy(): void {
    this.stop();
  }

  /** Stops following the router and the shell, until `reload`. */
  stop(): void {
    this.#subscriptions.unsubscribe();
  }

  reload(): void {
    this.stop();
    this.loaded.set(false);
    this.selectedMenu.set(undefined);
    this.menu.set(undefined);
    this.menuClick = false;
    void this.#start();
  }

  /** Selects the entry that belongs to the address, and may go on to its default screen. */
  findMenu(address: string): void {
    const route = this.#routeOf(address);
    if (route === this.appInfo.mainRoute) return this.setMenu(undefined, true);
    if (this.menuClick) {
      this.menuClick = false;
      return;
    }

    const selected = this.selectedMenu()?.name;
    const exact = this.#shell.getMenuByRoute(route);
    const entry = exact ?? this.#shell.getClosestMenu(route);
    if (!entry) return this.#selectNothing();
    const { parent } = entry;

    if (exact && (!parent || exact.name === selected)) {
      this.setMenu(exact, true);
    } else if (parent && (exact || parent.name !== selected)) {
      const chosen = exact?.subMenus ? exact : parent;
      this.setMenu(chosen, false, entry);
      this.updInvertBreadcrumbs(chosen.parent);
    } else if (selected && !parent && !entry.subMenus && entry.name !== selected) {
      // A page of an area without sub-entries has opened, for example by "back". So hide the
      // previous area's sub-entries.
      this.setMenu(entry, false);
    } else {
      // If the user has left a sibling entry's screen by an address or by "back", the breadcrumbs
      // still name that entry.
      const beside = parent?.subMenus?.filter((other) => other !== entry) ?? [];
      const trail = this.#shell.getHeaderLocation().map(({ route: shown }) => shown);
      if (beside.some((other) => trail.includes(other.route))) this.updInvertBreadcrumbs(entry);
      this.#reportLoaded();
    }
  }

  /** Selects `given`, or else the default entry. `item` is the sub-entry whose screen is open. */
  setMenu(given: MenuItem | undefined, navigate: boolean, item?: MenuItem): void {
    this.menuClick = false;
    if (given?.link) {
      this.#window?.open(this.hrefOf(given), '_blank', 'noopener');
      return;
    }
    let entry = given ?? defaultOf(this.menu());
    if (!entry) return this.#selectNothing();

    const inSideNav = this.structure() === 'sidenav';
    const candidate = inSideNav && entry.level === 0 && defaultOf(entry.subMenus);
    if (candidate && this.isMultiLevel(candidate)) entry = candidate;

    if (inSideNav && entry.subMenus) {
      this.#showSecondLevel();
      if (navigate) {
        const target = item ?? defaultOf(entry.subMenus);
        const isScreen = target?.route && !target.subMenus && (target.level ?? 0) < 2;
        if (isScreen) item = target;
        this.#open(isScreen ? target : entry);
      }
    } else {
      if (navigate) this.#open(entry);
      item ??= entry;
      if (entry.level === 0 || this.secondLevel()) this.dismiss();
    }

    if (inSideNav) {
      entry.menuParent = entry.level === 0 ? entry : (item && !item.subMenus ? item : entry).parent;
    }
    this.selectedMenu.set(entry);
    // Show the sub-entries. Hiding them isn't animated, so there's no end event to wait for.
    nextTurn(() => this.secondLvlWrpDone());
    this.#announce(entry);
    if (inSideNav) this.updInvertBreadcrumbs(entry);
    if (item) {
      this.#announce(item);
      this.updInvertBreadcrumbs(item);
    }
    this.#reportLoaded();
  }

  /** For a click on a first-level icon: also opens the panel with the area's sub-entries. */
  protected openArea(entry: MenuItem): void {
    const hasEntries = !!entry.subMenus && !this.secondLevel();
    this.setMenu(entry, true);
    if (hasEntries) this.openLeft();
  }

  /**
   * For a click on an entry's link. With Ctrl, Cmd or Shift, the browser opens a new tab or window
   * instead.
   */
  follow(entry: MenuItem, click: MouseEvent): void {
    if (click.ctrlKey || click.metaKey || click.shiftKey) return;
    click.preventDefault();
    this.setMenu(entry, true);
  }

  hrefOf({ link, route }: MenuItem): string {
    if (!link) return this.#location.prepareExternalUrl(this.addressOf(route));
    return /^(\.\.\/|http)/.test(link) ? link : this.#config.getConfigValue('server') + link;
  }

  addressOf(route = ''): string {
    return `/${this.appInfo.mainRoute}/${route}`;
  }

  isMultiLevel(entry: MenuItem): boolean {
    return !!entry.subMenus?.length && Number(entry.order) > 0;
  }

  /** Whether the open page's address is at or below this route. */
  isMenuActive(route: string | undefined): boolean {
    return !!route && isActive(this.addressOf(route), this.#router)();
  }

  /**
   * Shows breadcrumbs for the entry and those above it. Removes the old breadcrumbs at once, except
   * the open page's own one, but adds the new ones in the next turn. So two calls in a row show the
   * breadcrumbs of both.
   */
  updInvertBreadcrumbs(entry: MenuItem | undefined, reset = true): void {
    if (!entry || !this.appInfo.autoBreadcrumbs) return;
    if (reset) this.#resetBreadcrumbs();
    nextTurn(() => {
      for (let step: MenuItem | undefined = entry; step; step = step.parent) {
        const { label: name, viewName: group, level: order = 0, route } = step;
        this.#shell.setHeaderLocation({ name, group, order, route });
      }
    });
  }

  dismiss(): void {
    this.dismissLeft();
    this.dismissRight();
  }

  dismissLeft(): void {
    this.#panels.setLeft(false);
  }

  dismissRight(): void {
    this.#panels.setRight(false);
  }

  openLeft(): void {
    this.#panels.setLeft(true);
  }

  secondLvlWrpDone(): void {
    this.secondLvlState.set('show');
  }

  async #start(): Promise<void> {
    if (this.usePreloaded()) {
      this.menu.set(this.#shell.getCurrentMenu());
      this.loaded.set(true);
      return;
    }
    const subscriptions = (this.#subscriptions = new Subscription());
    const menu = await this.#shell.getMenu();
    if (subscriptions.closed) return;

    this.menu.set(menu);
    [
      this.#shell.getCustomRouteChange().subscribe((route) => {
        nextTurn(() => this.customRoute.set(route));
      }),
      this.#shell.getSelectedRouteChange().subscribe((entry) => {
        nextTurn(() => this.selectedMenu.set(entry));
      }),
      this.#router.events.subscribe((event) => this.#followRouter(event)),
      this.#shell.getMenuRead().subscribe(() => this.reload()),
    ].forEach((subscription) => subscriptions.add(subscription));
    this.#matchFirstAddress();
  }

  /** Selects the entry for the current address. If a navigation is under way, its end does that. */
  #matchFirstAddress(): void {
    if (this.loaded() || this.selectedMenu() || this.#router.currentNavigation()) return;
    this.findMenu(this.#router.url);
  }

  #followRouter(event: RouterEvent): void {
    if (event instanceof NavigationStart) {
      // Remember the page's own breadcrumb, in case the navigation is cancelled. An earlier click
      // may already have removed it.
      const trail = this.#shell.getHeaderLocation();
      if (trail.some(({ route }) => route === this.#router.url)) this.#trail = trail;
    }
    if (event instanceof NavigationEnd) this.findMenu(event.urlAfterRedirects);
    if (event instanceof NavigationCancel || event instanceof NavigationError) {
      this.menuClick = false;
      this.#nextTurn(() => {
        this.#matchFirstAddress();
        this.#keepPageCrumb(this.#trail);
      });
    }
  }

  #open(entry: MenuItem): void {
    if (!entry.route) return;
    // Replace an address that only leads to a default entry, so that "back" doesn't stop there.
    const area = entry.level === 1 && this.structure() === 'sidenav' && entry.parent;
    const passing = [this.appInfo.mainRoute, entry.route];
    if (area && area.route && defaultOf(area.subMenus) === entry) passing.push(area.route);
    const replaceUrl = passing.includes(this.#routeOf(this.#router.url));
    const subscriptions = this.#subscriptions;
    void this.#router.navigateByUrl(this.addressOf(entry.route), { replaceUrl }).then((arrived) => {
      const stayed = !arrived && !this.#router.currentNavigation() && !subscriptions.closed;
      // The former screen still shows, so the selection goes back to it.
      if (stayed && !replaceUrl) this.findMenu(this.#router.url);
    });
    // Set this after starting the navigation: the start cancels the previous navigation, and that
    // clears the flag.
    this.menuClick = true;
  }

  #showSecondLevel(): void {
    if (this.secondLevel()) {
      this.secondLvlState.set('hide');
    } else if (this.loaded() && !this.#shell.getLeftSideNavToggleVal()) {
      this.#panels.offerLeft();
    } else {
      this.selectMenu.emit(undefined);
    }
  }

  #announce(entry: MenuItem): void {
    if (!this.secondLevel()) this.selectMenu.emit(entry);
  }

  #selectNothing(): void {
    if (this.appInfo.autoBreadcrumbs) this.#resetBreadcrumbs();
    this.#nextTurn(() => {
      this.dismiss();
      this.selectedMenu.set(undefined);
      this.selectMenu.emit(undefined);
    });
    this.#reportLoaded();
  }

  #reportLoaded(): void {
    this.#nextTurn(() => {
      if (this.loaded()) return;
      this.loaded.set(true);
      this.#shell.setLoadState(true);
    });
  }

  /** Runs `work` in the next turn, unless the menu is stopped meanwhile. */
  #nextTurn(work: () => void): void {
    const subscriptions = this.#subscriptions;
    nextTurn(() => subscriptions.closed || work());
  }

  #resetBreadcrumbs(): void {
    const trail = this.#shell.getHeaderLocation();
    this.#shell.resetHeaderLocation();
    this.#keepPageCrumb(trail);
  }

  /** Keeps the breadcrumb that the open page has added, since the page won't add it again. */
  #keepPageCrumb(trail: HeaderLocation[]): void {
    const address = this.#router.currentNavigation()?.extractedUrl.toString() ?? this.#router.url;
    const kept = trail.filter(({ route }) => route === address);
    for (const location of kept) this.#shell.setHeaderLocation(location);
  }

  #routeOf(address: string): string {
    return address.replace(/^\//, '').replace(`${this.appInfo.mainRoute}/`, '');
  }

  // Public API: organisations' own screens use these.

  toggleLeftSideNav(): void {
    this.#shell.toggleLeftSideNav();
  }
}
