import { samplePeople, type Person } from './data/people';

export interface Session {
  token: string;
  kind: 'oracle' | 'node';
  /** Who signed in. */
  owner: Person;
  /** Whom they act as: themselves, unless as super user or in assessoria. */
  user: Person;
  actingAs?: 'super' | 'assessor';
}

/** One organisation of one running server. A test may change whatever it finds here. */
export class Organisation {
  readonly people = samplePeople();
  readonly sessions = new Map<string, Session>();
  /** The reply to the server check. */
  readonly check = { status: 'OK', version: 300 };
  /** The reply to a session check without a session: "session lost", an error, or user -1. */
  withoutSession: 'lost' | 'error' | 'nobody' = 'lost';
  readonly providers: Record<string, { enabled: boolean; label?: string }> = {
    idp1: { enabled: true, label: 'Entrar com conta da empresa' },
    idp2: { enabled: false },
  };

  constructor(
    readonly code: string,
    readonly name: string,
    /** Its folder below the server's address. */
    readonly folder: string,
    /** The client's UI configuration. The reply to the client also has addresses such as `api`. */
    readonly uiConfig: Record<string, unknown>,
  ) {}

  /** By sign-in name or employee number. */
  person(key: string): Person | undefined {
    return this.people.find((person) => person.login === key || person.code === key);
  }

  /** The cookie has the port in its name, since a browser shares cookies between ports. */
  cookieName(port: number | null): string {
    return `hr_${this.code}_${port}`;
  }
}

export function sampleOrganisations() {
  const shared = { locale: 'pt', uiConfigs: true, usersACLimit: 15 };
  return {
    acme: new Organisation('acme', 'Organização Exemplo', '', {
      ...shared,
      dateFormat: 'DD-MM-YYYY',
      instSigla: 'ACME',
      theme: 'kelbrant-theme',
      schema: 'PROD',
      authzTimer: 30,
    }),
    beta: new Organisation('beta', 'Instituto Beta', 'beta/', {
      ...shared,
      dateFormat: 'YYYY-MM-DD',
      instSigla: 'BETA',
      theme: 'beta-theme',
      schema: 'DEV',
    }),
  };
}

/** Keeps a state for each organisation of each server. `make` creates it on first use. */
export function perOrganisation<T>(make: (org: Organisation) => T): (org: Organisation) => T {
  const states = new WeakMap<Organisation, T>();
  return (org) => {
    if (!states.has(org)) states.set(org, make(org));
    return states.get(org) as T;
  };
}
