export const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${String(sign.charCodeAt(0))};`);

const acts = new Map<string, () => void>();

/** A button that runs `act` when it is pressed. `about` tells buttons of the same name apart. */
export function button(name: string, act: () => void, about = ''): string {
  const key = `${name} ${about}`.trim();
  acts.set(key, act);
  return `<form method="post" action="/practice/${encodeURIComponent(key)}"><button>${escape(name)}</button></form>`;
}

/** Runs a button's `act`; false if there is no such button. */
export function press(key = ''): boolean {
  const act = acts.get(key);
  act?.();
  return act !== undefined;
}
