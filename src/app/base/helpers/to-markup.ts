/** For a text that is shown as markup: whatever signs it holds, it reads as it was written. */
export function toMarkup(text: string): string {
  const element = document.createElement('p');
  element.textContent = text;
  return element.innerHTML;
}
