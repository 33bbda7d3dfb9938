// Functions that the app or its libraries use, and that the oldest browsers in `.browserslistrc` lack.

/** Adds functions where the browser has none of that name. Loops over an object don't see them. */
function add(prototype: object, functions: object): void {
  for (const [name, value] of Object.entries(functions)) {
    if (!(name in prototype)) Object.defineProperty(prototype, name, { value, configurable: true, writable: true });
  }
}

// Chromium has those of lists from version 110 on.
const copying = {
  toReversed(this: unknown[]) {
    return this.slice().reverse();
  },
  toSorted(this: unknown[], compare?: (one: unknown, other: unknown) => number) {
    return this.slice().sort(compare);
  },
  with(this: unknown[], index: number, value: unknown) {
    const copy = this.slice();
    copy[index < 0 ? copy.length + index : index] = value;
    return copy;
  },
};
add(Array.prototype, copying);
add(Object.getPrototypeOf(Int8Array.prototype) as object, copying); // the lists of numbers
add(Array.prototype, {
  toSpliced(this: unknown[], ...change: [start: number, deleted: number, ...added: unknown[]]) {
    const copy = this.slice();
    copy.splice(...change);
    return copy;
  },
});

// Safari has this from version 17.4 on.
add(Element.prototype, {
  checkVisibility(this: Element) {
    return this.getClientRects().length > 0;
  },
});
