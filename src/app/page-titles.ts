import { focusTitle, titleIn } from './base/feedback/focus-keeper';

/** Each page begins with its title: screen readers read it first, and the browser's tab carries it. */
export function beginPagesWithTheirTitle(): void {
  const appName = document.title;
  let title: HTMLElement | undefined;
  const showInTab = (): void => {
    document.title = title?.textContent.trim() || appName;
  };
  const changes = new MutationObserver(showInTab); // some titles name what is still on its way
  const begin = ({ target }: Event): void => {
    const page = target as HTMLElement;
    if (page.closest('ion-modal')) return;
    title = titleIn(page);
    showInTab();
    changes.disconnect();
    if (title) changes.observe(title, { subtree: true, childList: true, characterData: true });
    // Ionic's own focus manager would also scroll to it on the way back, and leave buttons that no key can reach.
    if (!page.contains(document.activeElement)) focusTitle(page);
  };
  document.addEventListener('ionViewDidEnter', begin, true);
}
