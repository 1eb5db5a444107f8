import { Injectable } from '@angular/core';
import { isNative } from './platform';

export type OpenOutcome = 'shown' | 'missing' | 'unsupported';

/** Shows a page of another site over the app. */
@Injectable({
  providedIn: 'root',
  useFactory: () => (isNative() ? new PhoneBrowser() : new SecondWindow()),
})
export abstract class InAppBrowser {
  abstract readonly name: string;
  /** Rejects after any failure other than "missing" and "unsupported". */
  abstract open(url: string): Promise<OpenOutcome>;
  /** Does nothing when no page is open. */
  abstract close(): Promise<void>;
}

class SecondWindow implements InAppBrowser {
  readonly name = 'Browser';
  #window: Window | null = null;

  async open(url: string) {
    this.#window = window.open(url, 'in-app-browser', 'popup');
    return this.#window ? 'shown' : 'unsupported';
  }

  async close() {
    this.#window?.close();
  }
}

class PhoneBrowser implements InAppBrowser {
  readonly name = 'Browser';

  async open(url: string) {
    const { Browser } = await import('@capacitor/browser');
    try {
      await Browser.open({ url });
      return 'shown';
    } catch (error) {
      const { code } = error as { code?: string };
      if (code === 'UNIMPLEMENTED') return 'missing';
      if (code === 'UNAVAILABLE') return 'unsupported';
      throw error;
    }
  }

  async close() {
    const { Browser } = await import('@capacitor/browser');
    await Browser.close().catch(() => {});
  }
}
