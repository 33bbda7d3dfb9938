import { InjectionToken } from '@angular/core';

export interface KeyedStore {
  /** Null, undefined or empty if nothing is stored. */
  get(name: string): string | null | undefined;
  set(name: string, value: string): void;
  remove(name: string): void;
}

/** The values in the phone's database, or in a `WebStore` if that can't be read. */
export interface PhoneStore extends KeyedStore {
  /** Reads the pictures behind a patient's video, too: at the start a megabyte would take too long. */
  loadPictures(): Promise<void>;
}
/** Handed in by `main.ts`. Missing in a browser. */
export const PhoneStore = new InjectionToken<PhoneStore>('PhoneStore');

/** The name of a value in a `WebStore`. */
export const keyOf = (name: string) => `tarnel/tarnel_db/${name}`;

/**
 * A browser's store. It reads anew each time: another tab may have changed a value, and a page that was kept for "Back"
 * must see today's. Until the page closes, it also holds what the browser refuses to write, because it is full or allows
 * no storage.
 */
export class WebStore implements KeyedStore {
  private readonly refused = new Map<string, string>();

  constructor(private readonly find: () => Storage) {}

  get(name: string): string | null {
    return this.refused.get(name) ?? this.find().getItem(keyOf(name));
  }

  set(name: string, value: string): void {
    this.change(name, value, (kept) => {
      kept.setItem(keyOf(name), value);
    });
  }

  remove(name: string): void {
    this.change(name, '', (kept) => {
      kept.removeItem(keyOf(name));
    });
  }

  private change(name: string, value: string, write: (kept: Storage) => void): void {
    try {
      write(this.find());
      this.refused.delete(name);
    } catch {
      this.refused.set(name, value);
    }
  }
}

/** Deletes the values that earlier versions kept in the browser's IndexedDB. */
export function forgetEarlierValues(): void {
  try {
    indexedDB.deleteDatabase('tarnel');
  } catch {
    return; // earlier versions couldn't store anything here either
  }
}
