import { Subject } from 'rxjs';

const storedName = 'default-local-time-zone';

/** The time zone in which appointments are requested. */
export class LocalTimeZone {
  static localTimeZone = attempt(() => localStorage.getItem(storedName)) || 'America/Los_Angeles';
  static readonly localTimeZoneChanged = new Subject<string>();

  /** Takes over the device's time zone at the app's start, when no page shows the hours of another one yet. */
  static start(): void {
    this.keep(deviceTimeZone());
  }

  /** Takes over a new time zone of the device, and tells the pages of it. */
  static readonly follow = (): void => {
    const timeZone = deviceTimeZone();
    if (timeZone !== this.localTimeZone) this.changeTimeZone(timeZone);
  };

  static changeTimeZone(name: string): void {
    this.keep(name);
    this.localTimeZoneChanged.next(name);
  }

  private static keep(name: string): void {
    attempt(() => {
      localStorage.setItem(storedName, name);
    });
    this.localTimeZone = name;
  }
}

/** Takes a tenth of a second on a slow phone. */
const deviceTimeZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Undefined where the browser allows no storage: there even reading `localStorage` throws. */
function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}
