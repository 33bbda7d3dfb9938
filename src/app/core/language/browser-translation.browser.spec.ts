import { defineCustomElement } from '@ionic/core/components/ion-label.js';
import { wait } from '../../base/helpers/wait';
import { keepTranslationsUpToDate } from './browser-translation';

type Translate = (first: Text, second: Text) => void;

const createElement = (name: string) => document.createElement(name);
const createText = (data: string) => document.createTextNode(data);

const translationOf = (...texts: Text[]) => {
  const font = createElement('font');
  font.textContent = texts.map(({ data }) => `«${data}»`).join('');
  return font;
};

/** How browsers put translations into the place of two texts that stand side by side. */
const ways: [name: string, translate: Translate][] = [
  [
    'one by one',
    (...texts) => {
      for (const text of texts) text.replaceWith(translationOf(text));
    },
  ],
  [
    'one by one, each behind its translation',
    (...texts) => {
      for (const text of texts) {
        text.before(translationOf(text));
        text.remove();
      }
    },
  ],
  [
    'together',
    (first, second) => {
      first.replaceWith(translationOf(first, second));
      second.remove();
    },
  ],
  [
    'with new texts',
    (first, second) => {
      first.replaceWith(new Text(`«${first.data}»`), new Text(`«${second.data}»`));
      second.remove();
    },
  ],
];

const emptyPage = () => {
  document.body.innerHTML = '';
};
beforeAll(emptyPage);
beforeAll(keepTranslationsUpToDate);
afterEach(emptyPage); // the specs of the next file use the same page

/** What a browser shows, also in elements of Ionic, which hide translations from scripts. */
function read(element: Element): string {
  const range = document.createRange();
  range.selectNodeContents(element);
  return range.toString();
}

it('leaves alone what the app itself takes out, changes and puts back beside other texts', async () => {
  const [loading, content, more] = [createText('Loading'), createText('Content'), createText('More')];
  document.body.append(content);
  await wait(0);
  content.replaceWith(loading, more);
  await wait(0);
  content.data = 'New content';
  await wait(0);
  expect(document.body.textContent).toBe('LoadingMore');
  loading.before(content);
  await wait(0);
  expect(document.body.textContent).toBe('New contentLoadingMore');
});

it('leaves alone what the app writes in place of a text that it has written before', async () => {
  document.body.textContent = 'Loading';
  const loading = document.body.firstChild as Text;
  await wait(0);
  document.body.textContent = 'Content';
  await wait(0);
  loading.data = 'Still loading';
  await wait(0);
  expect(document.body.textContent).toBe('Content');
});

it('gives a text before an element and the last text inside it back to their own places', async () => {
  const [card, side, action] = [createElement('button'), createText('Front of card'), createText('Add photo')];
  const inside = createElement('span');
  inside.append(action);
  card.append(side, inside);
  document.body.append(card);
  for (const text of [side, action]) text.replaceWith(translationOf(text));
  await wait(0);
  action.data = 'Photo added';
  await wait(0);
  expect([card.textContent, inside.textContent]).toEqual(['«Front of card»Photo added', 'Photo added']);
});

it.each(ways)('shows what the app changes in texts that the browser has translated %s', async (_, translate) => {
  defineCustomElement();
  const label = document.createElement('ion-label');
  const [action, time] = [createText('Mute'), createText(' now')];
  const [start, end] = [document.createElement('i'), document.createElement('b')];
  label.append(start, action, time, end);
  document.body.append(label);
  await expect.poll(() => label.className).toContain('hydrated');
  const place = () => {
    start.after(action, time);
  };
  const changes: [change: () => void, expected: string][] = [
    [() => (action.data = 'Unmute'), 'Unmute now'],
    [
      () => {
        time.data = '';
        time.data = ' later';
        action.data = 'Hold';
      },
      'Hold later',
    ],
    [
      () => {
        const translation = document.createRange();
        translation.setStartAfter(start);
        translation.setEndBefore(end);
        translation.deleteContents();
        place(); // the browser shows the original again
        action.data = 'Leave';
      },
      'Leave later',
    ],
    [
      () => {
        end.before(action);
      },
      ' laterLeave',
    ],
    [place, 'Leave later'],
    [
      () => {
        time.remove();
      },
      'Leave',
    ],
  ];
  for (const [change, expected] of changes) {
    translate(action, time);
    await wait(0);
    expect(read(label)).toMatch(/^«.*»$/);
    change();
    await wait(0);
    expect(read(label)).toBe(expected);
  }
});
