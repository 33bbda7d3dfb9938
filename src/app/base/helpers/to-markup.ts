/** Escapes a text that will be shown as markup. */
export function toMarkup(text: string): string {
  const element = document.createElement('p');
  element.textContent = text;
  return element.innerHTML;
}
