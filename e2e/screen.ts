import type { Page } from '@playwright/test';
import type { PretendedPhone } from '../src/app/base/native/pretended-phone.testing.ts';
import type { System } from '../tools/native-plugins.ts';

declare const pretendedPhone: PretendedPhone;

/** What a phone lays over the edges of the page: clock and camera, and its home bar or Android's three buttons. */
const bars: Record<System, { readonly top: number; readonly bottom: number }> = {
  android: { top: 47, bottom: 48 },
  ios: { top: 47, bottom: 34 },
};
const keyboardHeight = 300;

export interface Screen {
  /** Makes the page lower, as the phone does some time after a tap on a text field. */
  openKeyboard(): Promise<void>;
  closeKeyboard(): Promise<void>;
}

/** Lays the phone's bars over the page. */
export async function coverEdges(page: Page, system: System): Promise<Screen> {
  const browser = await page.context().newCDPSession(page);
  const resize = async (by: number, bottom: number) => {
    const { width, height } = page.viewportSize() ?? { width: 0, height: 0 };
    await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { ...bars[system], bottom } });
    if (!by) return;
    const change = await page.evaluateHandle(() => ({
      heard: new Promise((hear) => {
        addEventListener('resize', hear, { once: true });
      }),
    }));
    await page.setViewportSize({ width, height: height + by });
    await change.evaluate(({ heard }) => heard); // by then the app has scrolled
  };
  const tell = (...events: string[]) =>
    page.evaluate(
      ([events, keyboardHeight]) => {
        for (const event of events) {
          pretendedPhone.report(`Keyboard.${event}`, { keyboardHeight });
          dispatchEvent(Object.assign(new Event(event), { keyboardHeight }));
        }
      },
      [events, keyboardHeight] as const,
    );
  await resize(0, bars[system].bottom);
  return {
    openKeyboard: async () => {
      await tell('keyboardWillShow', 'keyboardDidShow');
      await resize(-keyboardHeight, 0);
    },
    closeKeyboard: async () => {
      await tell('keyboardWillHide');
      await resize(keyboardHeight, bars[system].bottom);
      await tell('keyboardDidHide');
    },
  };
}

/** The texts, buttons and fields that the phone's bars cover for good. What can be scrolled out merely passes there. */
export function coveredByBars(): string[] {
  const probe = document.createElement('div');
  probe.style = 'position: fixed; padding: env(safe-area-inset-top) 0 env(safe-area-inset-bottom)';
  document.body.append(probe);
  const { paddingTop, paddingBottom } = getComputedStyle(probe);
  const free = { top: parseFloat(paddingTop), bottom: innerHeight - parseFloat(paddingBottom) };
  probe.remove();
  if (free.top === 0 && free.bottom === innerHeight) return []; // no bars

  const parentOf = (node: Element) =>
    node.assignedSlot ?? node.parentElement ?? (node.getRootNode() as Partial<ShadowRoot>).host ?? null;
  /** How far the element can be scrolled down and up. */
  const findRoom = (element: Element) => {
    const room = { down: 0, up: 0 };
    for (let node: Element | null = element; node; node = parentOf(node)) {
      if (!/auto|scroll/.test(getComputedStyle(node).overflowY)) continue;
      room.down += node.scrollTop;
      room.up += node.scrollHeight - node.clientHeight - node.scrollTop;
    }
    return room;
  };
  const isCovered = (element: Element, { left, top, right, bottom }: DOMRect) => {
    const below = { top: free.top - top, bottom: bottom - free.bottom };
    if (below.top <= 1 && below.bottom <= 1) return false;
    const y = below.top > 1 ? Math.max(top, 0) + 2 : Math.min(bottom, innerHeight) - 2;
    if (!element.contains(document.elementFromPoint((left + right) / 2, y))) return false; // hidden
    const { down, up } = findRoom(element);
    return below.top > down + 1 || below.bottom > up + 1;
  };

  const covered = new Set<Element>();
  for (const control of document.querySelectorAll('button, ion-button, input, textarea, a'))
    if (isCovered(control, control.getBoundingClientRect())) covered.add(control);
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const { parentElement, textContent } = texts.currentNode;
    if (!parentElement || !textContent?.trim()) continue;
    const range = new Range();
    range.selectNode(texts.currentNode);
    if ([...range.getClientRects()].some((line) => isCovered(parentElement, line))) covered.add(parentElement);
  }
  return [...covered].map(({ outerHTML }) => outerHTML.slice(0, 200));
}
