import { readdirSync } from 'node:fs';
import type { Model } from './approvals';
import type { MenuRow } from './data/menu-rows';
import type { Person } from './data/people';
import { perOrganisation, type Organisation } from './organisation';
import type { Route } from './route';

export type DomainRow = [value: string, pt: string, en: string, enabled?: 'S' | 'N'];

export interface Twin {
  pt: string;
  en: string;
}

/** What an organisation changes in one entry of a view. */
export interface FieldOverride {
  label?: Twin;
  helpText?: Twin;
  /** The modes to which the change applies. By default all three. */
  modes?: ('view' | 'edit' | 'insert')[];
  /** If set, the change applies only to screens about these employees. */
  employees?: string[];
  /** `visible`, `editable`, `required`, `maxLength`, `atomo` and the other settings of a field. */
  [setting: string]: unknown;
}

/** By view id, then by key. */
export type FieldOverrides = Record<string, Record<string, FieldOverride>>;

/** What one file below `api/` or `areas/` adds to an organisation. */
export interface Added {
  /** Further people. They may be named in any area's `rights` and `seed`. */
  people?: Person[];
  /** Who has each right, by its code. */
  rights?: Record<string, (person: Person) => boolean>;
  domains?: Record<string, DomainRow[]>;
  parameters?: Record<string, string>;
  fieldRules?: FieldOverrides;
  menuRows?: MenuRow[];
  /** Keys of the client's UI configuration. */
  uiConfig?: Record<string, unknown>;
  /** Addresses in the UI configuration, by key. Each is relative to the organisation's address. */
  uiAddresses?: Record<string, string>;
  models?: Model<object>[];
  /** Adds sample records and requests. Runs after all people, rights and `uiConfig` are added. */
  seed?(): void;
}

export type Additions = (org: Organisation) => Added;

interface AreaFile {
  routes?: Route[];
  additions?: Additions;
}

let files: AreaFile[] = [];

/** Loads all files below `api/` and `areas/`, and returns their routes. */
export async function loadAreas(): Promise<Route[]> {
  const root = new URL('./', import.meta.url);
  const names = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll('\\', '/'))
    .filter((name) => /^(api|areas)\/.*\.ts$/.test(name))
    .sort();
  const loaded: AreaFile[] = [];
  // Not in parallel: files that import each other could deadlock the module loader.
  for (const name of names) loaded.push(await import(new URL(name, root).href));
  files = loaded;

  const routes = files.flatMap((file) => file.routes ?? []);
  requireUnique(routes.map(({ signature }) => `The route ${signature}`));
  return routes;
}

const addedTo = perOrganisation((org) => files.flatMap((file) => file.additions?.(org) ?? []));

/** All files' additions of one kind, such as "people", in the order of the file names. */
export function added<Kind extends keyof Added>(org: Organisation, kind: Kind) {
  return addedTo(org)
    .map((one) => one[kind])
    .filter((value): value is NonNullable<Added[Kind]> => value !== undefined);
}

/** Adds what must exist from the start. All other additions are read when they're first needed. */
export function addInitialData(org: Organisation): void {
  org.people.push(...added(org, 'people').flat());
  requireUnique(org.people.flatMap(({ id, login }) => [`Person ${id}`, `The login ${login}`]));
  const models = added(org, 'models').flat();
  requireUnique(models.map(({ id }) => `The approval model ${id}`));

  for (const [code, holds] of added(org, 'rights').flatMap((rights) => Object.entries(rights))) {
    for (const person of org.people.filter(holds)) person.rights.push(code);
  }
  Object.assign(org.uiConfig, ...added(org, 'uiConfig'));
  for (const seed of added(org, 'seed')) seed();
}

function requireUnique(names: string[]): void {
  const seen = new Set<string>();
  const twice = names.find((name) => seen.size === seen.add(name).size);
  if (twice) throw new Error(`${twice} stands twice in hr-server.`);
}
