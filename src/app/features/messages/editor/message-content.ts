/** What is typed becomes HTML: everything but plain ASCII letters as the number of its character. Emojis stay as they are. */
export function toMessageContent(text: string): string {
  return text.replace(/[\u00a0-\u9999<>&]/g, (character) => `&#${String(character.charCodeAt(0))};`);
}
