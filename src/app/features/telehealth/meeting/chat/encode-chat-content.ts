const codes: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Escapes a message, since the apps of all participants show messages as HTML. */
export function encodeChatContent(text: string): string {
  return text.replace(/[&<>"']/g, (sign) => codes[sign] ?? sign);
}
