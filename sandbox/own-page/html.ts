/** Text as it stands, whatever signs are in it. */
export const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${String(sign.charCodeAt(0))};`);

const acts = new Map<string, () => void>();

/** A button that does something to the practice. `about` tells apart those of one name. */
export function button(name: string, act: () => void, about = ''): string {
  const key = `${name} ${about}`.trim();
  acts.set(key, act);
  return `<form method="post" action="/practice/${encodeURIComponent(key)}"><button>${escape(name)}</button></form>`;
}

/** Does what a button stands for, if there is such a one. */
export function press(key = ''): boolean {
  const act = acts.get(key);
  act?.();
  return act !== undefined;
}
