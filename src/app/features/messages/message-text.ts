export function toCrlfLineBreaks(text: string): string {
  return text.replace(/\r\n?|\n/g, '\r\n');
}

/** The words of an HTML fragment. Nothing in it is loaded or run. */
export function htmlToPlainText(html: string): string {
  const inert = document.createElement('template');
  inert.innerHTML = html;
  return inert.content.textContent;
}
