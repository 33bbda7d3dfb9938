/** The beginning of a text. It never ends in half an emoji, which a service may refuse. */
export function toSnippet(text: string): string {
  return text.slice(0, 100).replace(/[\ud800-\udbff]$/, '');
}

/** Turns typed text into HTML. `<`, `&` and letters like `é` become character codes, emojis don't. */
export function toMessageContent(text: string): string {
  return text.replace(/[\u00a0-\u9999<>&]/g, (character) => `&#${String(character.charCodeAt(0))};`);
}
