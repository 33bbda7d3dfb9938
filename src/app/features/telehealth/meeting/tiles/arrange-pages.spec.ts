/*
 * Checks `arrangePages` with a table of changes, each written as short strings. `read` turns the
 * text into pages of ids, the function under test gets them with the people and the patient's
 * choice, and `write` turns its result back for comparison. In both directions "M" stands for
 * "self-preview", so that one letter is one tile.
 */
import { arrangePages, type GalleryPages } from './arrange-pages';

/** Reads pages like "MABCDE F": one letter for each person, M for the patient. */
const read = (text: string): GalleryPages =>
  text ? text.split(' ').map((page) => Array.from(page, (id) => (id === 'M' ? 'self-preview' : id))) : [];
const write = (pages: GalleryPages) =>
  pages.map((page) => page.map((id) => (id === 'self-preview' ? 'M' : id)).join('')).join(' ');

// "the last one leaves, too": of the eight tiles M A B C D E F G six are still wanted, so the
// first six places stay and F, the last wanted one behind them, moves into B's place: "MAFCDE".
it.each([
  // title, pages before, people, whether the patient hides, pages after
  ['the first ones come', '', 'MAB', false, 'MAB'],
  ['nobody is known yet', 'MA', '', false, 'MA'],
  ['a page is full', 'MABCDE', 'MABCDEF', false, 'MABCDE F'],
  ['the patient is in the middle of the list', '', 'ABM', false, 'MAB'],
  ['five others, without the patient', '', 'MABCDE', true, 'ABCDE'],
  ['the last one fills a gap on the first page', 'MABCDE F', 'MACDEF', false, 'MAFCDE'],
  ['the last one leaves, too', 'MABCDE FG', 'MACDEF', false, 'MAFCDE'],
  ['two leave from the end', 'MABCDE FG', 'MABCDE', false, 'MABCDE'],
  ['one leaves and another comes', 'MABC', 'MACD', false, 'MACD'],
  ['everybody else leaves', 'MABCDE FG', 'M', false, 'M'],
  ['everybody leaves a patient who is hidden', 'AB', 'M', true, ''],
  ['the patient hides: the last one takes their place', 'MABCDE FG', 'MABCDEFG', true, 'GABCDE F'],
  ['the patient comes back: whoever is pushed off goes to the end', 'GABCDE F', 'MABCDEFG', false, 'MGABCD FE'],
  ['… on a new page, when there is only one', 'ABCDEF', 'MABCDEF', false, 'MABCDE F'],
  ['… on a new page, when the last one is full', 'ABCDEF GHIJKL', 'MABCDEFGHIJKL', false, 'MABCDE GHIJKL F'],
])('%s', (_, before, people, hideSelf, after) => {
  // The local participant's own id never reaches the pages: `arrangePages` filters it out and uses
  // "self-preview" instead.
  const participants = Array.from(people, (attendeeId) => ({ attendeeId, isLocal: attendeeId === 'M' }));
  expect(write(arrangePages(read(before), participants, hideSelf))).toBe(after);
});
