import { JustSaved } from './just-saved';

it('stands in for older answers for a minute, or until the practice has caught up', () => {
  vi.useFakeTimers();
  const cities = new JustSaved<{ city: string }>((one, other) => one.city === other.city);
  const read = (city: string, key = 'home') => cities.latest(key, { city }).city;
  expect(read('Reno')).toBe('Reno');
  cities.add('home', { city: 'Ottawa' });
  expect([read('Reno'), read('Reno', 'work')]).toEqual(['Ottawa', 'Reno']);
  cities.add('home', { city: 'Albany' }); // while the first change is still on its way
  expect([read('Reno'), read('Ottawa')]).toEqual(['Albany', 'Albany']);
  expect([read('ALBANY'), read('Reno')]).toEqual(['ALBANY', 'Reno']);
  cities.add('home', { city: 'Fresno' });
  vi.advanceTimersByTime(60_000);
  cities.add('home', { city: 'Boise' }); // on a page that stayed open: the practice was asked for nothing since
  expect(read('Fresno')).toBe('Boise');
  vi.advanceTimersByTime(60_000);
  expect(read('Fresno')).toBe('Fresno');
  vi.useRealTimers();
});
