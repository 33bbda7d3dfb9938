import { inject, Injectable } from '@angular/core';
import { AppLogger } from '../../../../core/logging/app-logger';

/** Keeps the event log in `localStorage`, which can be written without waiting. */
@Injectable({ providedIn: 'root' })
export class LocalStorageService {
  private readonly logger = inject(AppLogger);

  /** The stored value, or its text if that is no JSON. */
  get(key: string): unknown {
    try {
      const stored = localStorage.getItem(key);
      return stored ? parse(stored) : undefined;
    } catch (error) {
      this.logger.error(`Failed to get localStorage item with key "${key}"`, error);
      return undefined;
    }
  }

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
    try {
      localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
    } catch (error) {
      this.logger.error(`Failed to set localStorage item with key "${key}"`, error);
    }
  }

  remove(key: string): void {
    localStorage.removeItem(key);
  }

  clear(): void {
    localStorage.clear();
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
