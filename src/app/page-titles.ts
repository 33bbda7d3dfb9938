import { focusTitle, titleIn } from './base/feedback/focus-keeper';
import { overlaysOnScreen } from './base/feedback/overlays-on-screen';

/** Moves the focus to each new page's title, where screen readers begin, and shows the title in the browser's tab. */
export function beginPagesWithTheirTitle(): void {
  const appName = document.title;
  let title: HTMLElement | undefined;
  const showInTab = (): void => {
    document.title = title?.textContent.trim() || appName;
  };
  const changes = new MutationObserver(showInTab); // some titles change once the page's data is there
  const begin = ({ target }: Event): void => {
    const page = target as HTMLElement;
    if (page.closest('ion-modal')) return;
    title = titleIn(page);
    showInTab();
    changes.disconnect();
    if (title) changes.observe(title, { subtree: true, childList: true, characterData: true });
    // Not left to Ionic's focus manager, which also scrolls on the way back and leaves buttons that no key can reach.
    // A question above the page keeps the focus, such as the offer to start again after a sign-out.
    if (!page.contains(document.activeElement) && !overlaysOnScreen('ion-alert').length) focusTitle(page);
  };
  document.addEventListener('ionViewDidEnter', begin, true);
}
