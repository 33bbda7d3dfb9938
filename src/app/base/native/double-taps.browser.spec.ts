/*
 * Plays rows of taps through the real listeners of `ignoreDoubleTaps` and compares which clicks
 * get through. For each tap, `tap` puts the wanted element under the finger, sends a pointerdown
 * and a click, and returns false if the click was cancelled. The listeners stay for the whole run
 * and remember the last tap, so `start` moves the clock on before each row.
 */
import { ignoreDoubleTaps } from './double-taps';

interface Tap {
  /** What lies under the finger by now. */
  readonly on?: keyof typeof things;
  /** Milliseconds after the first tap. */
  readonly at?: number;
  /** How far to the right of the first tap, where another button lies all the time. */
  readonly x?: number;
  /** How many quick clicks in a row the mouse has counted. */
  readonly clicks?: number;
  readonly page?: string;
  readonly isIgnored?: true;
}

const things = {
  next: '<ion-button id="next" class="ion-activatable"></ion-button>',
  'log-out': '<button id="log-out"></button>',
  send: '<button id="send" type="submit"></button>',
  again: '<ion-button id="again" class="ion-activatable">Try again</ion-button>',
  menu: '<ion-popover id="menu"></ion-popover>',
  backdrop: '<ion-backdrop id="backdrop"></ion-backdrop>',
};
const spot = document.createElement('div');
let start = 0;

function tap({ on, at = 0, x = 0, clicks, page }: Tap): boolean {
  if (page) history.replaceState(null, '', page);
  // Replaces the element only when another is wanted, so that two taps on `next` hit the very same
  // node. An empty spot in between leads to a new node, as in the row with `again`.
  if (spot.firstElementChild?.id !== on) spot.innerHTML = on ? things[on] : '';
  const place = { clientX: 10 + x, clientY: 10 };
  const target = document.elementFromPoint(place.clientX, place.clientY) ?? document.body;
  const pointerType = clicks ? 'mouse' : 'touch';
  // Without a pointerdown before it, the click would count as one from a key or a script and would
  // be let through.
  target.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType, bubbles: true }));
  const click = new MouseEvent('click', { ...place, detail: clicks ?? 1, bubbles: true, cancelable: true });
  // An event's time stamp can't be assigned, so a property of the same name hides it. Gaps between
  // taps are then exact, without waiting.
  Object.defineProperty(click, 'timeStamp', { value: start + at });
  return target.dispatchEvent(click);
}

describe('ignoreDoubleTaps', () => {
  beforeAll(() => {
    ignoreDoubleTaps();
    const style = document.createElement('style');
    // The neighbor covers 20 to 120 pixels. With `x: 25` a tap lands at 35, on another button but
    // within the 30 pixels that count as the same place; with `x: 60` it is too far off.
    style.textContent = `
      #spot *, #neighbor { position: fixed; inset: 0 auto auto 0; width: 20px; height: 20px }
      #neighbor { left: 20px; width: 100px }`;
    spot.id = 'spot';
    const neighbor = document.createElement('button');
    neighbor.id = 'neighbor';
    document.body.append(style, spot, neighbor);
  });

  beforeEach(() => {
    // The latest tap of a row comes at 3000 ms, so at least 7000 ms lie between rows, too long for
    // a double tap.
    start += 10_000;
  });

  // Pauses count from the last tap, not the first: 800 is 400 ms after 400 and still ignored, but
  // 1400 comes 600 ms after 800, over the limit of 500 for a finger.
  it.each<[string, ...Tap[]]>([
    ['what has come under the finger', { on: 'next' }, { on: 'log-out', at: 300, isIgnored: true }],
    [
      'all further taps until a pause',
      { on: 'next' },
      { on: 'log-out', at: 400, isIgnored: true },
      { on: 'log-out', at: 800, isIgnored: true },
      { on: 'log-out', at: 1400 },
    ],
    ['the same button on the next page', { on: 'next' }, { on: 'next', at: 300, page: '?2', isIgnored: true }],
    ['a form that is sent again', { on: 'send' }, { on: 'send', at: 300, isIgnored: true }],
    ['what lay behind a menu', { on: 'backdrop' }, { on: 'log-out', at: 300, isIgnored: true }],
    ['a slow double click', { on: 'next', clicks: 1 }, { on: 'log-out', at: 700, clicks: 2, isIgnored: true }],
    [
      'all further quick clicks, which a mouse counts up to three',
      { on: 'next', clicks: 1 },
      { on: 'log-out', at: 200, clicks: 2, isIgnored: true },
      { on: 'log-out', at: 400, clicks: 3, isIgnored: true },
      { on: 'log-out', at: 600, clicks: 1, isIgnored: true },
      { on: 'log-out', at: 800, clicks: 2, isIgnored: true },
    ],
    [
      'no slow clicks, even if the system counts them as quick ones',
      { on: 'next', clicks: 1 },
      { on: 'log-out', at: 1500, clicks: 2 },
      { on: 'next', at: 3000, clicks: 3 },
    ],
    ['no quick single clicks', { on: 'next', clicks: 1 }, { on: 'log-out', at: 300, clicks: 1 }],
    ['nothing on the same button', { on: 'next' }, { on: 'next', at: 100 }, { on: 'next', at: 200 }],
    [
      'nothing on a button that was drawn again',
      { on: 'again' },
      { at: 200, isIgnored: true },
      { on: 'again', at: 400 },
    ],
    ['nothing after a tap beside a menu', { on: 'menu' }, { on: 'next', at: 300 }, { on: 'next', at: 600 }],
    ['no button close by', { on: 'next' }, { on: 'next', at: 300, x: 25 }],
    ['nothing at another place', { on: 'next' }, { on: 'log-out', at: 300, x: 60 }],
    ['nothing after a tap that has missed', {}, { on: 'next', at: 200 }, { on: 'next', at: 400 }],
  ])('ignores %s', (_what, ...taps) => {
    expect(taps.map(tap)).toEqual(taps.map(({ isIgnored }) => !isIgnored));
  });
});
