import { KelFabService } from './fab-service';

describe('KelFabService', () => {
  const screen = {
    chosen: 'a',
    shows: () => 1,
    isChosen(elem: unknown) {
      return elem === this.chosen;
    },
  };

  it('asks its screen by name, as a button or as a menu, until it is reset', () => {
    const fab = new KelFabService();
    const shown = () => [fab.isFabVisible(), fab.isFabMenuTriggerVisible()];
    fab.setContext(screen);
    fab.setVisibility('shows');
    expect(shown()).toEqual([true, false]);

    fab.setTrigger(true);
    fab.setDisableMenuItemFunction('isChosen');
    fab.setMenuFunction('isChosen');
    expect(shown()).toEqual([false, true]);
    expect(['a', 'b'].map((elem) => fab.isMenuItemDisabled(elem))).toEqual([true, false]);
    expect(fab.menuAction('a')).toBe(true);

    fab.reset();
    expect(shown()).toEqual([false, false]);
    expect(fab.getMenuItems()).toEqual([]);
  });

  it('takes a name that is no operation of the screen for the default', () => {
    const fab = new KelFabService();
    fab.setContext(screen);
    fab.setClick('chosen');
    expect([fab.isFabVisible(), fab.isMenuItemDisabled('a')]).toEqual([false, false]);
    expect([fab.click(), fab.menuAction('a')]).toEqual([undefined, undefined]);
  });
});
