import type { Page } from '@playwright/test';

export type Translator = 'Chrome' | 'Safari';

/**
 * Lets the browser translate every page of this tab, again and again. Chrome puts a `<font>` into the place of texts that
 * stand side by side, Safari a new text into the place of each, also in shadow roots. The words stay the same, so that
 * the walk can go on reading them.
 */
export async function alwaysTranslate(page: Page, browser: Translator): Promise<void> {
  await page.addInitScript((browser) => {
    const elsewhere = 'head, font, script, style, textarea, [contenteditable], [translate=no]';
    const translations = new WeakSet<Node>();
    const isUntranslated = (node: Node | null): node is Text =>
      node instanceof Text &&
      /\p{L}/u.test(node.data) &&
      !translations.has(node) &&
      !node.parentElement?.closest(elsewhere);
    const createFont = (name = 'font') => document.createElement(name);

    const ways = {
      Chrome(text: Text) {
        const [font, words] = [createFont(), createFont()];
        font.append(words);
        text.before(font);
        for (let next: ChildNode | null = text; isUntranslated(next); next = font.nextSibling) {
          words.append(next.data);
          next.remove();
        }
      },
      Safari(text: Text) {
        const words = new Text(text.data);
        translations.add(words);
        text.replaceWith(words);
      },
    };

    const translate = (root: Document | ShadowRoot) => {
      const nodes = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
      const texts: Text[] = [];
      while (nodes.nextNode()) if (isUntranslated(nodes.currentNode)) texts.push(nodes.currentNode);
      for (const text of texts) if (text.isConnected) ways[browser](text); // some go with the text before
      if (texts.length) document.documentElement.dataset['translatedBy'] = browser;
      for (const { shadowRoot } of root.querySelectorAll('*')) if (shadowRoot) translate(shadowRoot);
    };
    setInterval(translate, 50, document);
  }, browser);
}
