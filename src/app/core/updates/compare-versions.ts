import { isBelow, type Version } from '../device/is-below';

export function isMajorVerUpdate(latest: Version, app: Version): boolean {
  return isBelow(app.slice(0, 1), latest.slice(0, 1));
}

export function isMinorVerUpdate(latest: Version, app: Version): boolean {
  return latest[0] === app[0] && isBelow(app.slice(0, 2), latest.slice(0, 2));
}

export function isAppVerExpired(minimum: Version, app: Version): boolean {
  return isBelow(app, minimum);
}

export function shouldAppUpdate(app: Version, latest: Version, minimum: Version): boolean {
  return isMajorVerUpdate(latest, app) || isAppVerExpired(minimum, app) || isMinorVerUpdate(latest, app);
}

export function versionMatches(a: Version, b: Version): boolean {
  return [0, 1, 2].every((index) => (a[index] ?? NaN) === b[index]);
}
