import { Subject } from 'rxjs';

const storedName = 'default-local-time-zone';

/** The time zone in which appointments are requested. */
export class LocalTimeZone {
  static localTimeZone = attempt(() => localStorage.getItem(storedName)) || 'America/Los_Angeles';
  static readonly localTimeZoneChanged = new Subject<string>();

  /** Takes over the device's time zone. On a slow phone this takes a tenth of a second. */
  static readonly follow = (): void => {
    const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
    if (timeZone !== this.localTimeZone) this.changeTimeZone(timeZone);
  };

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
