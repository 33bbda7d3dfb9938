/** As markup, for a text that is shown as such; a name stays text whatever signs it holds. */
export function toBold(text: string): string {
  const element = document.createElement('b');
  element.textContent = text;
  return element.outerHTML;
}
