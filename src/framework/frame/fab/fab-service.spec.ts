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
    fab.setVisibility<typeof screen>('shows');
    expect(shown()).toEqual([true, false]);

    fab.setTrigger(true);
    fab.setDisableMenuItemFunction<typeof screen>('isChosen');
    fab.setMenuFunction<typeof screen>('isChosen');
    expect(shown()).toEqual([false, true]);
    expect(['a', 'b'].map((elem) => fab.isMenuItemDisabled(elem))).toEqual([true, false]);
    expect(fab.menuAction('a')).toBe(true);

    fab.reset();
    expect(shown()).toEqual([false, false]);
    expect(fab.getMenuItems()).toEqual([]);
  });

  it('belongs to whoever took it last, with nothing of the former owner', () => {
    const fab = new KelFabService();
    const next = { ...screen };
    const look = { name: 'Decidir', icon: 'swap_horiz' };
    fab.take(screen, { ...look, visible: 'shows', menu: { items: [], choose: 'isChosen' } });
    expect(fab.isFabMenuTriggerVisible()).toBe(true);
    // @ts-expect-error -- a misspelt operation does not compile
    fab.take(next, { ...look, visible: 'shows', click: 'isChoosen' });
    fab.release(screen);
    expect([fab.isFabVisible(), fab.name()]).toEqual([true, 'Decidir']);
    fab.release(next);
    expect(fab.isFabVisible()).toBe(false);
  });

  it('takes a name that is no operation of the screen for the default', () => {
    const fab = new KelFabService();
    fab.setContext(screen);
    fab.setClick<typeof screen>('chosen');
    expect([fab.isFabVisible(), fab.isMenuItemDisabled('a')]).toEqual([false, false]);
    expect([fab.click(), fab.menuAction('a')]).toEqual([undefined, undefined]);
  });
});
