import type { Additions } from '../../additions';
import { perOrganisation } from '../../organisation';
import { procedures, refuse, rest, type Call } from '../../route';

interface FilterSet {
  ID: string;
  NAME: string;
  FILTER: string;
  user: number;
  grid: string;
}

const storeOf = perOrganisation(() => ({
  lastId: 0,
  /** By user and grid name. */
  layouts: new Map<string, { GRID: Record<string, string>; COLUMNS: Record<string, string>[] }>(),
  sets: [] as FilterSet[],
}));

/** Reads a parameter from the JSON body, or else the form or query. `value` also reads the path. */
const values = (call: Call, name: string) =>
  [call.body[name] ?? call.list(name)].flat().map(String);
const value = (call: Call, name: string) => values(call, name)[0] ?? call.param(name);

const newId = (call: Call) => String(++storeOf(call.org).lastId);
const layoutKey = (call: Call) => `${call.user.id} ${value(call, 'pv_grid_id')}`;
const readLayout = (call: Call) => storeOf(call.org).layouts.get(layoutKey(call));

function saveLayout(call: Call) {
  const before = readLayout(call);
  const [places, visible] = [values(call, 'parr_indexorder'), values(call, 'parr_visible')];
  storeOf(call.org).layouts.set(layoutKey(call), {
    GRID: {
      ID: before?.GRID['ID'] ?? newId(call),
      NAME: value(call, 'pv_grid_id'),
      PAGE_NUMBER: value(call, 'pv_page_number'),
      PAGE_REG_NUMBER: value(call, 'pv_page_reg_number'),
      DENSITY_LEVEL: value(call, 'pv_density_level'),
      SORTCOLUMN: value(call, 'pv_sortcolumn'),
    },
    COLUMNS: values(call, 'parr_column_name').map((PROP, index) => ({
      ID: before?.COLUMNS.find((column) => column['PROP'] === PROP)?.['ID'] ?? newId(call),
      PROP,
      INDEXORDER: places[index],
      VISIBLE: visible[index],
    })),
  });
  return readLayout(call);
}

function listSets(call: Call, grid = value(call, 'pv_grid_id')) {
  const own = storeOf(call.org).sets.filter(
    (set) => set.user === call.user.id && set.grid === grid,
  );
  return { TEMPLATES: own.map(({ ID, NAME, FILTER }) => ({ ID, NAME, FILTER })) };
}

function ownSet(call: Call): FilterSet {
  const id = value(call, 'pv_id');
  const set = storeOf(call.org).sets.find(({ ID, user }) => ID === id && user === call.user.id);
  if (set) return set;
  throw refuse(call, 'Este filtro já não existe.', 'This filter no longer exists.');
}

function saveSet(call: Call) {
  const content = { NAME: value(call, 'pv_name'), FILTER: value(call, 'pv_filter') };
  const grid = value(call, 'pv_grid_id');
  if (value(call, 'pv_id')) Object.assign(ownSet(call), content);
  else storeOf(call.org).sets.push({ ...content, ID: newId(call), user: call.user.id, grid });
  return listSets(call);
}

function removeSet(call: Call) {
  const set = ownSet(call);
  const store = storeOf(call.org);
  store.sets = store.sets.filter((other) => other !== set);
  return listSets(call, set.grid);
}

const LAYOUTS = 'fw/:client/:source/gridsPrefs';
const SETS = `${LAYOUTS}/templates`;

export const routes = [
  ...procedures('vormi_usr_prefs_json', {
    get_usr_prefs_grid: (call) => readLayout(call) ?? {},
    save_grid_prefs: saveLayout,
    get_usr_prefs_grid_ftemp: listSets,
    set_usr_prefs_grid_ftemp: saveSet,
    del_usr_prefs_grid_ftemp: removeSet,
  }),
  rest('GET', `${LAYOUTS}/:pv_grid_id`, (call) => readLayout(call) ?? {}),
  rest('POST', LAYOUTS, saveLayout),
  rest('PUT', LAYOUTS, saveLayout),
  rest('GET', `${SETS}/:pv_grid_id`, listSets),
  rest('POST', SETS, saveSet),
  rest('PUT', SETS, saveSet),
  rest('DELETE', SETS, removeSet),
];

export const additions: Additions = (org) => ({
  uiConfig: org.code === 'acme' ? { datatablePrefs: true } : {},
});
