/** Keeps the page usable while the phone's keyboard is open. */
export function mindPhoneEdges(): void {
  addEventListener('resize', showFocusedField);
}

/** Scrolls to the text field with the focus: the keyboard makes the page lower, and the footer moves up with it. */
function showFocusedField(): void {
  const field = document.activeElement;
  if (!field?.matches('ion-content :is(.field, .code) :is(input, textarea)')) return;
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
