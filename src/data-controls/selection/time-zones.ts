// For this list alone the package is here: for half of the countries, browsers and `@vvo/tzdb` have other zones.
import data from 'moment-timezone/data/meta/latest.json';

export interface TimeZone {
  readonly id: string;
  readonly displayName: string;
  /** Further words to search by: the country, and the city as people write it. */
  readonly words: string;
}

const mainZones = {
  'US Eastern': 'America/New_York',
  'US Central': 'America/Chicago',
  'US Mountain': 'America/Denver',
  'US Arizona': 'America/Phoenix',
  'US Pacific': 'America/Los_Angeles',
  'US Alaska': 'America/Anchorage',
  'US Hawaii': 'Pacific/Honolulu',
};

/** The main zones of the US, then all of the US, then those of all countries; some zones appear in several of these. */
export function listTimeZones(now = new Date()): readonly TimeZone[] {
  const { US: home, ...others } = data.countries;
  const offsets = new Map<string, string>();
  const toZone = (id: string, label: string, country: string): TimeZone => {
    const offset = offsets.get(id) ?? readOffset(id, now);
    offsets.set(id, offset);
    return { id, displayName: label + offset, words: `${label} ${id.replaceAll('_', ' ')} ${country}` };
  };
  return [
    ...Object.entries(mainZones).map(([label, id]) => toZone(id, label, home.name)),
    ...[home, ...Object.values(others)].flatMap(({ name, zones }) => zones.map((id) => toZone(id, id, name))),
  ];
}

/** " (UTC-05:00)", or nothing if the browser doesn't know the zone. */
function readOffset(timeZone: string, now: Date): string {
  try {
    const parts = new Intl.DateTimeFormat('en-US', { timeZone, timeZoneName: 'longOffset' }).formatToParts(now);
    const offset = parts.find(({ type }) => type === 'timeZoneName')?.value.replace('GMT', '');
    return ` (UTC${offset || '+00:00'})`;
  } catch {
    return '';
  }
}
