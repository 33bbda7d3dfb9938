/** Puts a text, escaped, in bold markup. */
export function toBold(text: string): string {
  const element = document.createElement('b');
  element.textContent = text;
  return element.outerHTML;
}
