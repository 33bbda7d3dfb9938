/** @uncalled */
export function toCrlfLineBreaks(text: string): string {
  return text.replace(/\r\n?|\n/g, '\r\n');
}

/** The text of an HTML fragment. Nothing in the fragment is loaded or run. */
export function htmlToPlainText(html: string): string {
  const inert = document.createElement('template');
  inert.innerHTML = html;
  return inert.content.textContent;
}
