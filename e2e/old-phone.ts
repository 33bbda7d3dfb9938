import type { BrowserContext } from '@playwright/test';

/**
 * Takes away what iOS 16.4 or Chromium 109 lacks, so that a walk fails where the app uses it. What the app does need of
 * this comes with `src/polyfills.ts`.
 */
export async function makeOld(phone: BrowserContext): Promise<void> {
  await phone.addInitScript(() => {
    const numbers = Object.getPrototypeOf(Int8Array.prototype) as object;
    const iterators = Object.getPrototypeOf(Object.getPrototypeOf([].values())) as object;
    const missing: [place: object, names: string][] = [
      [Array, 'fromAsync'],
      [Array.prototype, 'toReversed toSorted toSpliced with'],
      [numbers, 'toReversed toSorted with'],
      [ArrayBuffer.prototype, 'detached resizable resize transfer transferToFixedLength'],
      [Uint8Array, 'fromBase64 fromHex'],
      [Uint8Array.prototype, 'setFromBase64 setFromHex toBase64 toHex'],
      [iterators, 'drop every filter find flatMap forEach map reduce some take toArray'],
      [Object, 'groupBy'],
      [Map, 'groupBy'],
      [Map.prototype, 'getOrInsert getOrInsertComputed'],
      [Set.prototype, 'difference intersection isDisjointFrom isSubsetOf isSupersetOf symmetricDifference union'],
      [String.prototype, 'isWellFormed toWellFormed'],
      [Promise, 'try withResolvers'],
      [RegExp, 'escape'],
      [URL, 'canParse parse'],
      [AbortSignal, 'any'],
      [Element.prototype, 'checkVisibility getHTML moveBefore'],
      [HTMLElement.prototype, 'hidePopover popover showPopover togglePopover'],
      [Document.prototype, 'caretPositionFromPoint startViewTransition'],
      [window, 'CloseWatcher Iterator cancelIdleCallback requestIdleCallback scheduler'],
    ];
    for (const [place, names] of missing) for (const name of names.split(' ')) Reflect.deleteProperty(place, name);
  });
}
