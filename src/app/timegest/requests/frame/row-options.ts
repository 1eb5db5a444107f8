import { Suggestions } from '@framework/fields/autocomplete/suggestions';

/** Gives each row its own, for as long as the row lives. */
export function perRow<K extends object, V>(make: (row: K) => V): (row: K) => V {
  const all = new WeakMap<K, V>();
  return (row) => {
    const own = all.get(row) ?? make(row);
    all.set(row, own);
    return own;
  };
}

/** For a form that asks for each text by itself. */
export class RowOptions<T> extends Suggestions<T> {
  #scope = '';
  #read?: () => Promise<T[]>;

  constructor() {
    super({
      scope: () => this.#scope,
      read: () => {
        const read = this.#read;
        this.#read = undefined;
        return read?.();
      },
    });
  }

  /** `scope` is all that the list depends on beside the text. Tells whether a list was asked for. */
  async search(scope: string, text: string, read: () => Promise<T[]>): Promise<boolean> {
    this.#scope = scope;
    this.#read = read;
    await this.ask(text);
    return true;
  }
}

export const optionsPerRow = <T>() => perRow<object, RowOptions<T>>(() => new RowOptions<T>());
