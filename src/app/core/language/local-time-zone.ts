import { Subject } from 'rxjs';

const storedName = 'default-local-time-zone';

/** The time zone in which appointments are requested. */
export class LocalTimeZone {
  static localTimeZone = attempt(() => localStorage.getItem(storedName)) || 'America/Los_Angeles';
  static readonly localTimeZoneChanged = new Subject<string>();

  static changeTimeZone(name: string): void {
    attempt(() => {
      localStorage.setItem(storedName, name);
    });
    this.localTimeZone = name;
    this.localTimeZoneChanged.next(name);
  }
}

/** Undefined where the browser allows no storage: there even reading `localStorage` throws. */
function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}
