const codes: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** As markup: everybody's app shows a message as such, and must show what was typed. */
export function encodeChatContent(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => codes[sign] ?? sign);
}
