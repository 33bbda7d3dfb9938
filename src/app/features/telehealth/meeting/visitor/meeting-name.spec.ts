/*
 * Runs one name per row through `toMeetingName`: accents kept or dropped, apostrophes made plain,
 * other signs replaced by underscores.
 */
import { toMeetingName } from './meeting-name';

it.each([
  ['Nguyễn Thị Đào', 'Nguyen Thi Dào'],
  ['Trần đức'.normalize('NFD'), 'Tran duc'],
  ['José Ångström-Müller, M.D.', 'José Ångström-Müller, M.D.'],
  ['O’Brien', "O'Brien"],
  ['Łukasz', 'Lukasz'],
  ['Kim\u00a0<3', 'Kim _3'],
  ['한 😀', '_ _'],
])('calls %s in a meeting %s', (name, plain) => {
  expect(toMeetingName(name)).toBe(plain);
});
