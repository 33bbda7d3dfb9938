import { Subject } from 'rxjs';

const storedName = 'default-local-time-zone';

/** The zone in which appointments are asked for. */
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

/** A browser that keeps nothing refuses even to be asked. */
function attempt<T>(use: () => T): T | undefined {
  try {
    return use();
  } catch {
    return undefined;
  }
}
