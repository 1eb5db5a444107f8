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

/** What an organisation changes of one entry of a view. */
export interface FieldOverride {
  label?: Twin;
  helpText?: Twin;
  /** The modes that it holds for; all three when absent. */
  modes?: ('view' | 'edit' | 'insert')[];
  /** Holds only for screens about these employees. */
  employees?: string[];
  /** `visible`, `editable`, `required`, `maxLength`, `atomo` and the other settings of a field. */
  [setting: string]: unknown;
}

/** By view id, then by key. */
export type FieldOverrides = Record<string, Record<string, FieldOverride>>;

/** What one file of an area adds to one organisation. */
export interface Added {
  /** Further people. They may be named in any area's `rights` and `seed`. */
  people?: Person[];
  /** By functionality code: who holds it. */
  rights?: Record<string, (person: Person) => boolean>;
  domains?: Record<string, DomainRow[]>;
  parameters?: Record<string, string>;
  fieldRules?: FieldOverrides;
  menuRows?: MenuRow[];
  /** Keys of the client's UI configuration. */
  uiConfig?: Record<string, unknown>;
  /** Keys of the UI configuration that are addresses, each as a path below the organisation's. */
  uiAddresses?: Record<string, string>;
  models?: Model<object>[];
  /** Starts the requests that the demo opens with. It runs once all else has been added. */
  seed?(): void;
}

export type Additions = (org: Organisation) => Added;

interface AreaFile {
  routes?: Route[];
  additions?: Additions;
}

let files: AreaFile[] = [];

/** Any file below `api/` and `areas/` may export `routes` and `additions`. Gives all routes. */
export async function loadAreas(): Promise<Route[]> {
  const root = new URL('./', import.meta.url);
  const names = readdirSync(root, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll('\\', '/'))
    .filter((name) => /^(api|areas)\/.*\.ts$/.test(name))
    .sort();
  const loaded: AreaFile[] = [];
  // One at a time, since files that import each other can deadlock a loader that runs side by side.
  for (const name of names) loaded.push(await import(new URL(name, root).href));
  files = loaded;

  const routes = files.flatMap((file) => file.routes ?? []);
  requireUnique(routes.map(({ signature }) => `The route ${signature}`));
  return routes;
}

const addedTo = perOrganisation((org) => files.flatMap((file) => file.additions?.(org) ?? []));

/** What each file adds of one kind, in the order of the files' names. */
export function added<Kind extends keyof Added>(org: Organisation, kind: Kind) {
  return addedTo(org)
    .map((one) => one[kind])
    .filter((value): value is NonNullable<Added[Kind]> => value !== undefined);
}

/** Gives a new organisation what can't wait until it is first asked for. */
export function furnish(org: Organisation): void {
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
