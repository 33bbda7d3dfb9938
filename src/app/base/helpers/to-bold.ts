/** Bold markup around a name, whose own signs are escaped. */
export function toBold(text: string): string {
  const element = document.createElement('b');
  element.textContent = text;
  return element.outerHTML;
}
