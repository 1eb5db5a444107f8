import { CdkScrollable } from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  type AfterViewInit,
  type ElementRef,
  type OnInit,
  type TemplateRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatSidenav, MatSidenavContainer, MatSidenavContent } from '@angular/material/sidenav';
import { isActive, Router, RouterOutlet } from '@angular/router';
import { finalize, fromEvent, merge, skip, skipWhile, take, timer, type Subscription } from 'rxjs';
import { ChangedElsewhere } from '@core/changed-elsewhere';
import { DelayedClicks } from '@core/delayed-clicks';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { nextTurn } from '@core/next-turn';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { GuidedTour, TourStep } from '@core/tour/tour-step';
import { UnsavedForms } from '@core/unsaved-forms';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import type { MenuItem } from '@framework/frame/toolbar/menu-item';
import { ToolbarService, type SideNavMode } from '@framework/frame/toolbar/toolbar-service';
import { KelFab } from './fab/fab';
import type { GuidesService } from './header/guides-service';
import { KelHeader } from './header/header';
import { injectAppInfo } from './inject-app-info';
import { KelMenu } from './menu/menu';
import { KelMenuCards } from './menu/menu-cards';
import { KelSecondLevel, type FadeState } from './menu/second-level';
import { KelNgUiChatbot } from '../chatbot/chatbot';
import { PageTitle } from '../page-title';
import { KelAlertBanner } from './notifications/alert-banner';
import { KelNotifsBell } from './notifications/notifs-bell';
import { KelNotifsList } from './notifications/notifs-list';
import { Notifications } from './notifications/notifications';
import type { NotifsService } from './notifications/notifs-service';
import { sayScreens } from './say-screens';
import { KelLeftSideNav } from './side-nav/left-side-nav';
import { KelProduct } from './side-nav/product';
import { KelRightSideNav } from './side-nav/right-side-nav';
import { SidePanels } from './side-panels';
import { KelToolbar } from './top-bar/top-bar';

type Widget = TemplateRef<unknown>;

/**
 * Milliseconds after which a side navigation has opened or closed. The right one can then open again
 * with other content.
 */
const REOPEN_AFTER = 300;

/** How long to keep the scroll position after the screen begins to read its data again. */
const KEPT_MS = 30_000;

/**
 * The layout around every signed-in screen. It shows the state of `ToolbarService`, which screens
 * can change. A parent that puts its own router outlet into it must call `leaveScreen` when a
 * screen closes.
 */
@Component({
  selector: 'kel-ng-ui-toolbar',
  imports: [
    CdkScrollable,
    NgTemplateOutlet,
    RouterOutlet,
    MatIconButton,
    MatIcon,
    MatSidenav,
    MatSidenavContainer,
    MatSidenavContent,
    TourStep,
    KelAlertBanner,
    KelFab,
    KelHeader,
    KelLeftSideNav,
    KelMenu,
    KelMenuCards,
    KelNgUiChatbot,
    KelNgUiPreloader,
    KelNotifsBell,
    KelNotifsList,
    KelProduct,
    KelRightSideNav,
    KelSecondLevel,
    KelToolbar,
  ],
  providers: [Notifications],
  templateUrl: './layout.html',
  styleUrl: './layout.scss',
  host: {
    '[class.no-animation]': 'tempSidenavAnimationDisable()',
    '(keydown.escape)': 'dismiss()',
  },
})
export class KelNgUiToolbar implements OnInit, AfterViewInit {
  readonly #router = inject(Router);
  readonly #config = inject(ConfigService);
  readonly #panels = inject(SidePanels);
  readonly #tour = inject(GuidedTour);
  readonly #notifications = inject(Notifications);
  readonly #unsaved = inject(UnsavedForms);
  readonly #life = inject(DestroyRef);
  protected readonly shell = inject(ToolbarService);
  protected readonly fab = inject(KelFabService);
  protected readonly waitingClick = inject(DelayedClicks).waiting;

  /** "sidenav" for a menu at the side; "classic" or "other" for a menu above the content. */
  readonly structure = input('sidenav');
  readonly toolbar = input(true);
  readonly header = input(true);
  readonly leftSideNav = input(true);
  readonly rightSideNav = input(true);
  /** On wider screens: whether the panel starts open. */
  readonly leftSideNavToggled = input(false);
  readonly rightSideNavToggled = input(false);
  readonly toolbarWidgets = input<Widget[]>([]);
  readonly headerWidgets = input<Widget[]>([]);
  readonly rightSideWidgets = input<Widget[]>([]);
  readonly toolbarNotifsWidget = input(true);
  readonly rightSideNavNotifs = input(true);
  readonly toolbarNotifsAlerts = input(true);
  readonly toolbarChatbot = input(false);
  readonly toolbarChatbotWidth = input(400);
  readonly usePreloaded = input(false);
  readonly notifsService = input<NotifsService>();
  readonly guiasService = input<GuidesService>();

  private readonly topBar = viewChild(KelToolbar);
  private readonly headerBar = viewChild(KelHeader);
  private readonly leftNav = viewChild(KelLeftSideNav);
  private readonly rightNav = viewChild(KelRightSideNav);
  private readonly ownMenu = viewChild(KelMenu);
  private readonly leftPanel = viewChild<MatSidenav>('leftPanel');
  private readonly rightPanel = viewChild<MatSidenav>('rightPanel');
  private readonly scroller = viewChild<ElementRef<HTMLElement>>('scroller');
  private readonly bell = viewChild.required<Widget>('bell');
  private readonly notifsList = viewChild.required<Widget>('notifsList');
  private readonly chatbotBubble = viewChild.required<Widget>('chatbotBubble');
  private readonly chatbotPanel = viewChild.required<Widget>('chatbotPanel');

  readonly appInfo = injectAppInfo();
  readonly viewMode = signal<SideNavMode>('side');
  /** The mode that suits the window's width. `viewMode` may differ while the chatbot is open. */
  readonly viewModeBck = signal<SideNavMode>('side');
  readonly loaded = signal(false);
  readonly routeChanging = computed(
    () => this.#building() || (!!this.#router.currentNavigation() && !this.#unsaved.asking()),
  );
  readonly secondLvlState = signal<FadeState>('hide');
  /** The width of the right side navigation while it shows the chatbot, else "". */
  readonly rightSideForceWidth = signal('');
  readonly tempSidenavAnimationDisable = signal(false);
  readonly menu = computed(() => this.leftNav()?.menu() ?? this.ownMenu());

  /** Whether menu and content have room side by side. */
  readonly #isWide = inject(ScreenSize).isWide;
  readonly #widthChanges = toObservable(this.#isWide).pipe(skip(1));
  readonly #building = signal(true);
  /**
   * Whether the right panel contains the chatbot. Changes only when the panel opens, so that its
   * content stays the same while it closes.
   */
  readonly #holdsChatbot = signal(false);
  #reloading?: { address: string };
  #keptPlace?: Subscription;

  protected readonly themeClass = this.#config.getConfigValue('primaryNav') || 'light';
  protected readonly showsContent = computed(() => this.loaded() && !this.routeChanging());
  protected readonly texts = ownTexts({
    pt: { menu: 'Menu', screens: 'Ecrãs da área', chatbot: 'Assistente' },
    en: { menu: 'Menu', screens: 'Screens in this area', chatbot: 'Assistant' },
  });

  /**
   * Whether the menu button has something to open: the whole menu on a narrow screen, and otherwise
   * the second level. A top-level entry without sub-entries has none.
   */
  protected readonly toggleMenus = computed(() => {
    const selected = this.menu()?.selectedMenu();
    return this.viewModeBck() === 'hover' || !!(selected?.subMenus || selected?.level);
  });

  protected readonly topWidgets = computed(() => [
    ...this.toolbarWidgets(),
    ...(this.#notifications.user() && this.toolbarNotifsWidget() ? [this.bell()] : []),
    ...(this.toolbarChatbot() ? [this.chatbotBubble()] : []),
  ]);

  protected readonly rightWidgets = computed(() => {
    if (this.#holdsChatbot()) return [this.chatbotPanel()];
    const withList = this.#notifications.user() && this.rightSideNavNotifs();
    return [...this.rightSideWidgets(), ...(withList ? [this.notifsList()] : [])];
  });

  /**
   * Whether to show the selected entry's sub-entries as cards. True at the entry's own address,
   * unless its first sub-entry has the same address.
   */
  readonly showAutoMenuCards = computed(() => {
    const menu = this.menu();
    const { route, subMenus } = menu?.selectedMenu() ?? {};
    if (!this.appInfo.autoMenuCards || !menu || !subMenus || subMenus[0]?.route === route) {
      return false;
    }
    return isActive(menu.addressOf(route), this.#router, { paths: 'exact' })();
  });

  constructor() {
    this.shell
      .loadStateChange()
      .pipe(takeUntilDestroyed())
      .subscribe((loaded) => this.loaded.set(loaded));
    this.shell
      .getRightSideNavToggle()
      .pipe(takeUntilDestroyed())
      .subscribe((open) => this.#followRightToggle(open));

    const { trail } = inject(PageTitle);
    effect((onCleanup) => {
      const names = this.shell.getHeaderLocation().map(({ name }) => name ?? '');
      trail.set(names.reverse());
      onCleanup(() => trail.set([]));
    });
    sayScreens();
    effect(() => {
      this.shell.setLeftSideNav(this.leftPanel());
      this.shell.setRightSideNav(this.rightPanel());
    });
    effect((onCleanup) => {
      const scroller = this.scroller()?.nativeElement;
      // Not in the template, where each scroll event would make Angular check the whole screen.
      const scrolling =
        scroller &&
        fromEvent(scroller, 'scroll').subscribe((event) => this.shell.setContentScroll(event));
      onCleanup(() => scrolling?.unsubscribe());
    });
    inject(ChangedElsewhere)
      .found.pipe(takeUntilDestroyed())
      .subscribe(() => this.#keepPlace());
    effect(() => {
      // A page of cards has no floating button, even if a screen asks for one.
      if (this.showAutoMenuCards() && this.fab.context() !== this.fab) {
        untracked(() => this.fab.reset());
      }
    });
  }

  ngOnInit(): void {
    if (!this.leftSideNav() && !this.rightSideNav()) return;
    // Do this before the first rendering, or the menu would open over a narrow screen's content.
    const wide = this.#isWide();
    this.#arrange(wide);
    // The panels' state outlasts a sign-out, so it must be reset even on a narrow screen.
    this.#panels.setRight(wide && this.rightSideNavToggled());
    this.#panels.setLeft(wide && this.leftSideNavToggled());
    this.#followWidth();
  }

  ngAfterViewInit(): void {
    this.#finishBuilding();
  }

  /** Builds the routed screen anew at the same address, and then the menu and the bars. */
  async reload(): Promise<void> {
    const run = { address: this.#reloading?.address ?? this.#router.url };
    const isOver = () => this.#reloading !== run || this.#life.destroyed;
    this.#reloading = run;
    this.#unsaved.removeAll();
    this.#building.set(true);
    this.loaded.set(false);
    // Otherwise the menu would react to the main route, and open its default screen.
    this.menu()?.stop();

    await this.#router.navigateByUrl(`/${this.appInfo.mainRoute}`, { skipLocationChange: true });
    if (isOver()) return;
    await this.#router.navigateByUrl(run.address);
    if (isOver()) return;

    this.#reloading = undefined;
    this.#notifications.stop();
    this.#finishBuilding();
    const parts = [this.topBar, this.leftNav, this.rightNav, this.ownMenu, this.headerBar];
    for (const part of parts) part()?.reload();
  }

  /** Opens the chatbot, always over the content, or closes it. */
  setChatbot(): void {
    if (!this.shell.getRightSideNavToggleVal()) {
      this.#switchMode('hover');
      this.rightSideForceWidth.set(`${this.toolbarChatbotWidth()}px`);
    } else if (!this.rightSideForceWidth()) {
      setTimeout(() => this.setChatbot(), REOPEN_AFTER);
    }
    this.shell.toggleRightSideNav();
  }

  /** Shows the right side navigation with its widgets. */
  openRight(): void {
    if (!this.rightSideForceWidth()) return this.#panels.setRight(true);
    this.dismissRight();
    setTimeout(() => this.#panels.setRight(true), REOPEN_AFTER);
  }

  /** Closes the panels that lie over the content. */
  dismiss(): void {
    if (this.#tour.inProgress() || this.viewMode() !== 'hover') return;
    if (this.viewModeBck() === 'hover') this.dismissLeft();
    this.dismissRight();
  }

  dismissLeft(): void {
    this.#panels.setLeft(false);
  }

  dismissRight(): void {
    this.#panels.setRight(false);
  }

  protected fadeSecondLevel(entry: MenuItem | undefined): void {
    if (!entry) this.secondLvlState.set('hide');
    // Hiding isn't animated, so the second level can fade in again in the next turn.
    nextTurn(() => this.secondLvlState.set('show'));
  }

  /**
   * Call this when a screen closes, so that the next one starts at its top, and without the
   * previous one's floating button.
   */
  leaveScreen(): void {
    this.fab.reset();
    this.#keptPlace?.unsubscribe();
    const scroller = this.scroller()?.nativeElement;
    if (scroller) scroller.scrollTop = 0;
  }

  /**
   * Keeps the scroll position while the screen reads its data again. Meanwhile the screen may give
   * way to a spinner, which would reset the position.
   */
  #keepPlace(): void {
    const scroller = this.scroller()?.nativeElement;
    const top = scroller?.scrollTop;
    if (!top) return;
    const changes = new ResizeObserver(() => (scroller.scrollTop = top));
    const follow = () => {
      changes.disconnect();
      for (const part of scroller.children) changes.observe(part);
    };
    follow();
    const moves = ['pointerdown', 'click', 'wheel', 'keydown'].map((type) =>
      fromEvent(scroller, type),
    );
    const isAway = () => !!scroller.querySelector('kel-ng-ui-preloader');
    // The spinner resets the scroll position. If the screen is soon back at its old size, the
    // observer reports no change. So start observing again: the first size is always reported.
    const leaving = new MutationObserver(() => {
      if (!isAway()) return;
      leaving.disconnect();
      follow();
    });
    leaving.observe(scroller, { childList: true, subtree: true });
    this.#keptPlace?.unsubscribe();
    this.#keptPlace = merge(timer(KEPT_MS), ...moves)
      .pipe(
        skipWhile(isAway),
        take(1),
        finalize(() => {
          leaving.disconnect();
          changes.disconnect();
        }),
      )
      .subscribe();
  }

  #finishBuilding(): void {
    const service = this.notifsService();
    if (service && this.#config.getConfigValue('uiNotifsUser')) this.#notifications.start(service);
    this.#building.set(false);
  }

  #arrange(wide: boolean): void {
    const mode = wide ? 'side' : 'hover';
    this.viewModeBck.set(mode);
    if (!this.rightSideForceWidth()) this.#switchMode(mode);
    this.shell.setSideNavMode(mode);
  }

  /**
   * Closes the panels when the window becomes narrow, but not the chatbot. If the left one was
   * open, it opens again when the window widens.
   */
  #followWidth(): void {
    let leftWasOpen = this.leftSideNavToggled();
    this.#widthChanges.pipe(takeUntilDestroyed(this.#life)).subscribe((wide) => {
      if (!wide) leftWasOpen = this.shell.getLeftSideNavToggleVal();
      this.#arrange(wide);
      this.#panels.setLeft(wide && leftWasOpen);
      if (!wide && !this.rightSideForceWidth()) this.#panels.setRight(false);
      // Open lists and text boxes were measured before the menu made or took its room.
      setTimeout(() => window.dispatchEvent(new Event('resize')), REOPEN_AFTER);
    });
  }

  #followRightToggle(open: boolean): void {
    if (open) return this.#holdsChatbot.set(!!this.rightSideForceWidth());
    this.rightSideForceWidth.set('');
    this.viewMode.set(this.viewModeBck());
  }

  #switchMode(mode: SideNavMode): void {
    if (mode === this.viewMode()) return;
    this.tempSidenavAnimationDisable.set(true);
    this.viewMode.set(mode);
    nextTurn(() => this.tempSidenavAnimationDisable.set(false));
  }
}
