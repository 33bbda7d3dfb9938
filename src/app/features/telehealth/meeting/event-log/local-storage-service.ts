/*
 * Stores values by key and reads them back, as JSON unless they are strings. Each access to the
 * storage runs through `attempt`, which logs an exception and answers `undefined`, so a failed
 * write looks to the caller like a successful one. Where the values are kept is decided once, when
 * the service is created.
 */
import { inject, Injectable } from '@angular/core';
import { AppLogger } from '../../../../core/logging/app-logger';

/** Keeps the event log in `localStorage`, which can be written without waiting. */
@Injectable({ providedIn: 'root' })
export class LocalStorageService {
  private readonly logger = inject(AppLogger);
  private readonly storage = openStorage();

  /** The stored value, or its text if that is no JSON. */
  get(key: string): unknown {
    return this.attempt(`get localStorage item with key "${key}"`, () => {
      const stored = this.storage.getItem(key);
      // An empty text counts as nothing stored.
      return stored ? parse(stored) : undefined;
    });
  }

  /**
   * `check` also gets `undefined` for a missing key. It runs outside `attempt`, so what it throws
   * reaches the caller.
   */
  getObject<T>(key: string, check: (value: unknown) => value is T): T | undefined {
    const value = this.get(key);
    return check(value) ? value : undefined;
  }

  set(key: string, value: unknown): void {
    if (value === undefined || value === null) {
      this.logger.info(`tried to set ${key} to undefined, clearing instead.`);
      this.remove(key);
      return;
    }
    this.attempt(`set localStorage item with key "${key}"`, () => {
      // Strings go in without quotes: 'maya' is no JSON and comes back as text, but '5' comes back
      // as the number 5.
      this.storage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
    });
  }

  remove(key: string): void {
    this.attempt(`remove localStorage item with key "${key}"`, () => {
      this.storage.removeItem(key);
    });
  }

  /** @uncalled */
  clear(): void {
    this.attempt('clear localStorage', () => {
      this.storage.clear();
    });
  }

  private attempt<T>(what: string, use: () => T): T | undefined {
    try {
      return use();
    } catch (error) {
      this.logger.error(`Failed to ${what}`, error);
      return undefined;
    }
  }
}

/** Keeps everything in memory if the browser allows no storage: there even reading `localStorage` throws. */
function openStorage(): Pick<Storage, 'getItem' | 'setItem' | 'removeItem' | 'clear'> {
  try {
    return localStorage;
  } catch {
    // Lasts only until the page is loaded again.
    const values = new Map<string, string>();
    return {
      getItem: (key) => values.get(key) ?? null,
      setItem: (key, value) => void values.set(key, value),
      removeItem: (key) => void values.delete(key),
      clear: () => {
        values.clear();
      },
    };
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
