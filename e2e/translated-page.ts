import type { Page } from '@playwright/test';

/**
 * Lets the browser translate every page of this tab, again after each change. Like Chrome, it puts a `<font>` into the
 * place of texts that stand side by side. The words stay the same, so that the walk can go on reading them.
 */
export async function alwaysTranslate(page: Page): Promise<void> {
  await page.addInitScript(() => {
    const elsewhere = 'font, script, style, textarea, [contenteditable], [translate=no]';
    const isUntranslated = (node: Node | null): node is Text =>
      node instanceof Text && /\p{L}/u.test(node.data) && !node.parentElement?.closest(elsewhere);
    const createFont = (name = 'font') => document.createElement(name);

    const translate = () => {
      const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      const texts: Text[] = [];
      while (nodes.nextNode()) if (isUntranslated(nodes.currentNode)) texts.push(nodes.currentNode);
      for (const text of texts) {
        if (!text.isConnected) continue; // it went with the text before
        const [font, words] = [createFont(), createFont()];
        font.append(words);
        text.before(font);
        for (let next: ChildNode | null = text; isUntranslated(next); next = font.nextSibling) {
          words.append(next.data);
          next.remove();
        }
      }
    };

    let isPlanned = false;
    new MutationObserver(() => {
      if (isPlanned) return;
      isPlanned = true;
      setTimeout(() => {
        isPlanned = false;
        translate();
      }, 50); // a service translates the words
    }).observe(document, { childList: true, characterData: true, subtree: true });
  });
}
