/** The texts that the app has made, and may still change. */
const ownTexts = new WeakSet<Node>();

/**
 * Keeps a page that the browser translates up to date. The browser takes texts out of the page and puts translations in
 * their place, but the app goes on changing and removing the texts that are gone. As soon as the app does so, these
 * texts come back, and the browser translates them again.
 */
export function keepTranslationsUpToDate(): void {
  const createText = document.createTextNode.bind(document);
  document.createTextNode = (data) => {
    const text = createText(data);
    ownTexts.add(text);
    return text;
  };

  /** Found by each text that is gone, and by the fragment that holds it meanwhile. */
  const translations = new WeakMap<Node, { texts: DocumentFragment; translation: ChildNode[] }>();

  const textChanges = new MutationObserver((changes) => {
    for (const { target } of changes) {
      const { texts, translation: [first, ...others] = [] } = translations.get(target) ?? {};
      if (texts) first?.replaceWith(...texts.childNodes);
      for (const other of others) other.remove();
    }
    pageChanges.takeRecords(); // the browser hasn't made these
  });

  const pageChanges = new MutationObserver((changes) => {
    if (!changes.some(({ addedNodes }) => isTranslation(addedNodes[0]))) return;
    for (const nodes of groupNeighbors(changes)) {
      const gone = nodes.filter(isGone);
      const translation = nodes.filter(isTranslation);
      if (!gone.length || !translation.length) continue;
      const texts = new DocumentFragment();
      texts.append(...gone);
      for (const node of [texts, ...gone]) translations.set(node, { texts, translation });
      textChanges.observe(texts, { childList: true, characterData: true, subtree: true });
    }
  });
  pageChanges.observe(document.body, { childList: true, subtree: true });

  // Watches shadow roots, too: browsers also translate the texts inside Ionic's elements, such as a calendar's month.
  // eslint-disable-next-line @typescript-eslint/unbound-method -- called on its element below
  const { attachShadow } = Element.prototype;
  Element.prototype.attachShadow = function (options) {
    const root = attachShadow.call(this, options);
    pageChanges.observe(root, { childList: true, subtree: true });
    return root;
  };
}

const isGone = (node: Node) => ownTexts.has(node) && !node.isConnected;

/** Chrome puts a `<font>` into the place of the app's texts, Safari a text of its own. */
const isTranslation = (node: Node | undefined) =>
  node?.isConnected && ['FONT', '#text'].includes(node.nodeName) && !ownTexts.has(node);

/**
 * Finds the texts and translations that came or went, in groups that stood side by side: several texts may have one
 * translation. Reads the changes alone, because Ionic's elements hide some of their children.
 */
function groupNeighbors(changes: readonly MutationRecord[]): Iterable<ChildNode[]> {
  const changeOf = new Map<Node | null, MutationRecord>();
  for (const change of changes)
    for (const node of [...change.removedNodes, ...change.addedNodes])
      if (isGone(node) || isTranslation(node)) changeOf.set(node, change);

  /** By the node behind them, which has stayed. */
  const followed = new Map<Node, ChildNode[]>();
  /** By their parent, where nothing stands behind them. */
  const last = new Map<Node, ChildNode[]>();
  for (const [node, change] of changeOf) {
    const way = new Set([change]); // grows while it is read, and ends even where nodes have changed places
    for (const { nextSibling } of way) {
      const next = changeOf.get(nextSibling);
      if (next) way.add(next);
    }
    const { nextSibling, target } = [...way].at(-1) ?? change;
    const [groups, place] = nextSibling ? [followed, nextSibling] : [last, target];
    groups.set(place, [...(groups.get(place) ?? []), node as ChildNode]);
  }
  return [...followed.values(), ...last.values()];
}
