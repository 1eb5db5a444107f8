import { computed, inject, untracked } from '@angular/core';
import { ConfigService } from '@core/config/config-service';
import { UserSession } from '@core/user-session';

/**
 * Gives the same value until the server changes, then a new one. Call it in an injection context.
 */
export function keptPerServer<T>(create: () => T): () => T {
  const config = inject(ConfigService);
  return keptWhile(() => config.getConfigValue('server'), create);
}

/**
 * Gives the same value until the server or the language changes. Call it in an injection context.
 */
export function keptPerServerAndLanguage<T>(create: () => T): () => T {
  const config = inject(ConfigService);
  return keptWhile(() => `${config.getLanguage()} ${config.getConfigValue('server')}`, create);
}

/**
 * A look-up list that is read once and kept until the person, the server or the language changes.
 * Calls during a read share its result. An empty list or a failure isn't kept. Call it in an
 * injection context: `readonly getSchools = keptList(() => this.#readSchools())`.
 *
 * With arguments, only the last list is kept. `fits` tells whether it's also right for new
 * arguments. Calls share a read only if their arguments are the same.
 */
export function keptList<T, A extends unknown[] = []>(
  read: (...args: A) => Promise<T[]>,
  fits: (list: T[], ...args: A) => boolean = () => true,
): (...args: A) => Promise<T[]> {
  const config = inject(ConfigService);
  const userSession = inject(UserSession).current;
  const language = computed(() => config.getLanguage());
  const store = keptWhile(
    () => [userSession(), language()],
    () => ({
      list: [] as T[],
      reading: undefined as { key: string; answer: Promise<T[]> } | undefined,
    }),
  );

  return async (...args) => {
    const kept = store();
    if (kept.list.length && fits(kept.list, ...args)) return kept.list;
    const key = JSON.stringify(args);
    if (kept.reading?.key === key) return kept.reading.answer;

    const reading = (kept.reading = { key, answer: read(...args) });
    try {
      const list = await reading.answer;
      if (kept.reading === reading) kept.list = list;
      return list;
    } finally {
      if (kept.reading === reading) kept.reading = undefined;
    }
  };
}

function keptWhile<T>(readKey: () => unknown, create: () => T): () => T {
  const key = computed(readKey);
  const value = computed(() => {
    key();
    return create();
  });
  return () => untracked(value);
}
