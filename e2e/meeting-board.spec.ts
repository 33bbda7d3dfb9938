import type { Browser, Page } from '@playwright/test';
import { speak } from '../sandbox/meeting/meeting.ts';
import { drawings } from '../sandbox/telehealth/drawings.ts';
import { allow } from '../sandbox/telehealth/provider.ts';
import { draw, scene, shareScreen, shareWhiteboard, stopSharing, tellSize } from '../sandbox/telehealth/sharing.ts';
import type { WhiteboardShape } from '../src/app/features/telehealth/visits/whiteboard-shape.ts';
import { goIn, goInTogether, message, picture, swipe } from './in-visit.ts';
import { button, expect, look, test } from './walk.ts';

/** Whether something is drawn at each of these places on the scene. */
function inkAt(page: Page, places: readonly (readonly [x: number, y: number])[]): Promise<boolean[]> {
  return page.evaluate(
    ({ places, scene }) => {
      const canvas = document.querySelector<HTMLCanvasElement>('#wb-container canvas');
      const context = canvas?.getContext('2d');
      if (!canvas || !context) return [];
      const scale = canvas.width / scene.width;
      const isInked = ([x, y]: readonly [number, number]) => {
        const { data } = context.getImageData((x - 6) * scale, (y - 6) * scale, 12 * scale, 12 * scale);
        return data.some((value, at) => at % 4 === 3 && value > 0);
      };
      return places.map(isInked);
    },
    { places, scene },
  );
}

/** Draws with one finger, from place to place on the scene. */
async function drawLine(page: Page, ...places: readonly (readonly [x: number, y: number])[]): Promise<void> {
  const box = await page.locator('#wb-container').boundingBox();
  if (!box) throw new Error('There is no board');
  const scale = box.width / scene.width;
  await swipe(page, ...places.map(([x, y]) => ({ x: box.x + x * scale, y: box.y + y * scale })));
}

/** One place on each of the provider's drawings. The wave is there only if its pieces came together in order. */
const drawn = [
  [80, 120],
  [280, 120 + 40 * Math.sin(50 / 8)],
  [476, 120 + 40 * Math.sin(99 / 8)],
  [200, 240],
  [200, 320],
  [200, 400],
  [520, 140],
  [920, 140],
  [520, 320],
  [920, 320],
  [88, 530],
] as const;
const blank = [[640, 140]] as const;
/** A free line with something among its points that no browser can draw. */
const unclear = {
  ...drawings[0],
  id: 'unclear',
  attributes: { stroke: 'red', pointsChunk: { index: 0, totalChunks: 1, chunkData: [{ toString: 1 }, 1, 2, 3] } },
} as unknown as WhiteboardShape;
/** All in one place, and more than a meeting passes on at once. */
const manyLines = Array.from(
  { length: 300 },
  (_, at) => ({ ...drawings[3], id: `line-${String(at)}` }) as WhiteboardShape,
);

test('sees a shared screen and a white board, and what is drawn on them', async ({ page }) => {
  const visit = await goIn(page);
  shareScreen(visit);
  draw(visit, drawings); // too early: the board isn't there yet
  const screen = page.locator('kpt-sharing-mode video');
  await expect(screen).toBeVisible();
  await expect(page.locator('#wb-container canvas').first()).toBeVisible();
  tellSize(visit);
  await expect.poll(() => inkAt(page, drawn)).toEqual(drawn.map(() => true));
  expect(await inkAt(page, blank)).toEqual([false]);
  await button(page, 'Start Camera').click();
  await expect(page.locator('.self video')).toBeVisible();
  await look(page, 'visit-shared-screen');

  stopSharing(visit);
  await expect(picture(page)).toBeVisible();
  shareWhiteboard(visit);
  await expect(page.locator('#wb-container canvas').first()).toBeVisible();
  expect(await inkAt(page, drawn)).toEqual(drawn.map(() => false));
  draw(visit, [unclear, ...drawings]);
  await expect.poll(() => inkAt(page, drawn)).toEqual(drawn.map(() => true));
  await expect(page.getByRole('toolbar')).toBeHidden();
  await look(page, 'visit-white-board');
  stopSharing(visit);
  await expect(picture(page)).toBeVisible();
});

/** Opens the same board for Maya and Sam, and lets both draw. */
async function openBoards(page: Page, browser: Browser, address: string) {
  const { visit, phone } = await goInTogether(page, browser, address);
  shareWhiteboard(visit);
  allow(visit, { 'Draw On Whiteboard': true });
  for (const one of [page, phone]) await expect(button(one, 'Undo')).toBeDisabled();
  return { visit, phone };
}

async function clearBoard(page: Page): Promise<void> {
  await button(page, 'Clear or save').click();
  await page.getByText('Clear everything').click();
}

test('draws when the provider allows it, and the other patient sees the same', async ({ page, browser, address }) => {
  const { visit, phone } = await openBoards(page, browser, address);
  const bothShow = async (isThere: boolean) => {
    for (const one of [page, phone]) await expect.poll(() => inkAt(one, [[600, 300]])).toEqual([isThere]);
  };
  await drawLine(page, [200, 300], [600, 300], [900, 500]);
  await bothShow(true);
  speak(visit.id, visit.participants[0].attendeeId);
  await button(page, 'Undo').click(); // the speaker's name doesn't cover it
  await bothShow(false);
  await button(page, 'Redo').click();
  await bothShow(true);

  await button(page, 'Text').click();
  await drawLine(page, [300, 100]);
  await page.getByRole('textbox', { name: 'Drawing' }).fill('<b>Sleep</b>');
  await look(page, 'visit-writing-on-board');
  await button(page, 'Select').click();
  await expect.poll(() => inkAt(phone, [[308, 130]])).toEqual([true]);
  await look(page, 'visit-drawing');
  await button(page, 'Draw').click();
  await button(page, 'Filled ellipse').click();
  await drawLine(page, [900, 100], [1100, 300]);
  await button(page, 'Clear or save').click();
  await look(page, 'visit-drawing-clear');
  const [saved] = await Promise.all([page.waitForEvent('download'), page.getByText('Save as a picture').click()]);
  expect(saved.suggestedFilename()).toMatch(/^whiteboard_\d{8}_1\.png$/);

  const upright = page.viewportSize() ?? { width: 390, height: 844 };
  await page.setViewportSize({ width: upright.height, height: upright.width });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))); // Maya comes back to the app
  const hint = await message(page, 'To be heard').boundingBox();
  const tools = await page.getByRole('toolbar').boundingBox();
  expect((hint?.y ?? NaN) + (hint?.height ?? NaN)).toBeLessThan(tools?.y ?? NaN);
  await drawLine(page, [400, 40], [800, 40]); // below the top bar, which lets touches through beside its button
  await drawLine(page, [60, 640], [400, 640]); // begins on the speaker's name, which lets touches through, too
  const lines = [
    [600, 40],
    [300, 640],
  ] as const;
  await expect.poll(() => inkAt(phone, lines)).toEqual([true, true]);
  await look(page, 'visit-drawing-turned');
  await page.setViewportSize(upright);

  draw(visit, manyLines);
  await expect.poll(() => inkAt(phone, [[200, 240]])).toEqual([true]);
  await clearBoard(phone);
  await bothShow(false);
  await expect.poll(() => inkAt(page, [[200, 240]])).toEqual([false]);

  await page.setViewportSize({ width: 320, height: 568 });
  await page.addStyleTag({ content: 'html { font-size: 200% !important }' });
  expect((await page.getByRole('toolbar').boundingBox())?.height).toBe(44); // a single row

  allow(visit, { 'Draw On Whiteboard': false });
  await expect(page.getByRole('toolbar')).toBeHidden();
  await drawLine(page, [200, 300], [900, 300]);
  await bothShow(false);
  await phone.context().close();
});

const actions = {
  draws: (page: Page) => drawLine(page, [200, 300], [900, 300]),
  erases: async (page: Page) => {
    await button(page, 'Erase').click();
    await drawLine(page, [600, 200], [600, 300], [600, 400]);
  },
  clears: clearBoard,
  undoes: (page: Page) => button(page, 'Undo').click(),
  redoes: (page: Page) => button(page, 'Redo').click(),
};
/** What Maya and Sam do to one line, and whether both see it afterwards. */
const stories: readonly (readonly [who: 'Maya' | 'Sam', does: keyof typeof actions, isThere: boolean])[][] = [
  [
    ['Maya', 'draws', true],
    ['Sam', 'clears', false],
    ['Maya', 'undoes', false],
    ['Maya', 'redoes', true],
    ['Sam', 'undoes', true],
    ['Maya', 'erases', false],
  ],
  [
    ['Sam', 'draws', true],
    ['Maya', 'clears', false],
    ['Maya', 'undoes', true],
    ['Sam', 'clears', false],
    ['Sam', 'undoes', true],
    ['Maya', 'redoes', false],
  ],
];
for (const story of stories) {
  const steps = story.map(([who, does]) => `${who} ${does}`).join(', ');
  test(`both see the same line, or none: ${steps}`, async ({ page, browser, address }) => {
    const { phone } = await openBoards(page, browser, address);
    for (const [who, does, isThere] of story) {
      await actions[does](who === 'Maya' ? page : phone);
      for (const one of [page, phone])
        await expect.poll(() => inkAt(one, [[600, 300]]), `${who} ${does}`).toEqual([isThere]);
    }
    await phone.context().close();
  });
}
