/** Puts a text in bold markup. Markup in the text itself is escaped. */
export function toBold(text: string): string {
  const element = document.createElement('b');
  element.textContent = text;
  return element.outerHTML;
}
