/** Major, minor and patch number. */
export type Version = readonly number[];

export function toVersion(text: string): Version {
  return text.split('.').map(Number);
}

/** Whether a version is older than another; false if a number that decides is missing. */
export function isBelow(version: Version, minimum: Version): boolean {
  const at = [0, 1, 2].find((index) => version[index] !== minimum[index]) ?? 0;
  return (version[at] ?? NaN) < (minimum[at] ?? NaN);
}
