import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core';

/** What changes the top of the screen. */
const changes = ['ionViewDidEnter', 'ionModalDidPresent', 'ionModalDidDismiss'];

/** Keeps the page usable where the phone lays something over its edges: the keyboard, and clock and battery. */
export function mindPhoneEdges(): void {
  let height = innerHeight;
  addEventListener('resize', () => {
    // Not when the keyboard closes: the patient may have scrolled on to read something else.
    if (innerHeight < height) showFocusedField();
    height = innerHeight;
  });
  // The keyboard stays open for the next field. A moment later: only then does the error of the last one have its place.
  addEventListener('focusin', ({ relatedTarget }) => {
    if (relatedTarget) setTimeout(showFocusedField, 100);
  });
  for (const change of changes) {
    // A moment later: only then has Ionic put away the page or modal that was there before.
    document.addEventListener(change, () => setTimeout(keepClockLegible, 100), { capture: true });
  }
}

/** Scrolls to the text field with the focus: the keyboard makes the page lower, and the footer moves up with it. */
function showFocusedField(): void {
  const field = document.activeElement;
  if (!field?.matches(':is(.field, .code, ion-searchbar) :is(input, textarea):not(ion-footer *)')) return;
  field.scrollIntoView({ block: 'nearest' });
  if (field.matches('[auto-grow] textarea')) showCaret(field as HTMLTextAreaElement);
}

/** Scrolls to the line in which the patient types: a long message is higher than the page above the keyboard. */
function showCaret(field: HTMLTextAreaElement): void {
  const { parentElement: wrapper } = field;
  if (!wrapper) return;
  // Ionic draws a hidden copy of the text from this attribute, to measure it. This one ends at the caret.
  const copy = wrapper.cloneNode() as HTMLElement;
  copy.dataset['replicatedValue'] = field.value.slice(0, field.selectionEnd);
  copy.style = `position: absolute; width: ${String(wrapper.offsetWidth)}px; height: auto; min-height: 0`;
  const line = document.createElement('span');
  line.style = 'position: absolute; bottom: 0; height: 1lh';
  copy.append(line);
  wrapper.before(copy);
  line.scrollIntoView({ block: 'nearest' });
  copy.remove();
}

/** Makes clock and battery light above a video visit and above a card, which on phones has black around it, else dark. */
function keepClockLegible(): void {
  const atTop = [...document.querySelectorAll('.ion-page, .modal-card')].filter(
    (one) => one.checkVisibility() && one.getBoundingClientRect().top <= 0,
  );
  const dark = innerWidth < 768 ? '.visit, .modal-card' : '.visit';
  const isDark = isBehindClock() && atTop.at(-1)?.matches(dark);
  void SystemBars.setStyle({
    bar: SystemBarType.StatusBar,
    style: isDark ? SystemBarsStyle.Dark : SystemBarsStyle.Light,
  });
}

/** Whether the page reaches behind the clock. With an older WebView, the clock stands on a light strip above the page. */
function isBehindClock(): boolean {
  const bar = document.createElement('div');
  bar.style = 'position: fixed; height: var(--ion-safe-area-top)';
  document.body.append(bar);
  const { offsetHeight } = bar;
  bar.remove();
  return offsetHeight > 0;
}
