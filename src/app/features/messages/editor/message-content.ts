/** The beginning as plain text. Half an emoji would be none, and a service may refuse it. */
export function toSnippet(text: string): string {
  return text.slice(0, 100).replace(/[\ud800-\udbff]$/, '');
}

/** What is typed becomes HTML: everything but plain ASCII letters as the number of its character. Emojis stay as they are. */
export function toMessageContent(text: string): string {
  return text.replace(/[\u00a0-\u9999<>&]/g, (character) => `&#${String(character.charCodeAt(0))};`);
}
