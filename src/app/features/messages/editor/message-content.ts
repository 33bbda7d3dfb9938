/** The beginning as plain text. It never ends in half an emoji, which is no text and which a service may refuse. */
export function toSnippet(text: string): string {
  return text.slice(0, 100).replace(/[\ud800-\udbff]$/, '');
}

/** What is typed becomes HTML: everything but plain ASCII letters as the number of its character. Emojis stay as they are. */
export function toMessageContent(text: string): string {
  return text.replace(/[\u00a0-\u9999<>&]/g, (character) => `&#${String(character.charCodeAt(0))};`);
}
