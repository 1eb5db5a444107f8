import { signal, type TemplateRef } from '@angular/core';
import {
  defaultAuthOptions,
  defaultChangePassOptions,
  defaultSuperOptions,
  sharedRecord,
  type AuthOptions,
  type ChangePassOptions,
  type SuperOptions,
} from './auth-options';

/** The part of `AuthService` that holds the texts, routes and extra entries of its screens. */
export abstract class AuthScreenOptions {
  readonly #authOptions = sharedRecord(defaultAuthOptions());
  readonly #superOptions = sharedRecord(defaultSuperOptions());
  readonly #changePassOptions = sharedRecord(defaultChangePassOptions());
  readonly #menuTemplates = signal<TemplateRef<unknown>[]>([]);

  getAuthOptions(): AuthOptions {
    return this.#authOptions.get();
  }

  getAuthOptionsVal<K extends keyof AuthOptions>(field: K): AuthOptions[K] {
    return this.#authOptions.get()[field];
  }

  /**
   * Replaces the given fields, even by an empty value, and keeps all others. So do
   * `setSuperOptions` and `setChangePassOptions`.
   */
  setAuthOptions(options: Partial<AuthOptions>): void {
    this.#authOptions.merge(options);
  }

  getSuperOptions(): SuperOptions {
    return this.#superOptions.get();
  }

  setSuperOptions(options: Partial<SuperOptions>): void {
    this.#superOptions.merge(options);
  }

  getChangePassOptions(): ChangePassOptions {
    return this.#changePassOptions.get();
  }

  setChangePassOptions(options: Partial<ChangePassOptions>): void {
    this.#changePassOptions.merge(options);
  }

  /** The application's own entries of the user menu and the profile page. */
  getMenuTemplates(): TemplateRef<unknown>[] {
    return this.#menuTemplates();
  }

  setMenuTemplates(templates: TemplateRef<unknown>[]): void {
    this.#menuTemplates.set(templates);
  }

  // Public API: organisations' own screens use these.

  getSuperOptionsVal<K extends keyof SuperOptions>(field: K): SuperOptions[K] {
    return this.#superOptions.get()[field];
  }

  getChangePassOptionsVal<K extends keyof ChangePassOptions>(field: K): ChangePassOptions[K] {
    return this.#changePassOptions.get()[field];
  }
}
