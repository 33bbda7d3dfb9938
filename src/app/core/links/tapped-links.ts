import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { AppPlugin } from '@capacitor/app';
import { nativePort } from '../../base/native/native-port';
import { SavedVisit } from '../session/saved-visit';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';

/** Links that work only once. */
export const oneTimeLink = /\/(authorize\?key=|activate-account\?code=|reset-password\/)/i;

/** How long the phone may take to report the link that has started the app: it waits only for the listener. */
const repeatMs = 5000;

/** The links that somebody taps. The phone also names others again: the one that has started the app, and old ones. */
@Injectable({ providedIn: 'root' })
export class TappedLinks {
  private readonly savedVisit = inject(SavedVisit);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageHelper);
  private readonly app = nativePort<AppPlugin | null>('App', null);

  /** The link that has started the app: the phone reports it a second time, but not if it has only reloaded the page. */
  private launchUrl: string | undefined;
  /** The end of the last one-time link that the phone will name again, if this start of the app has opened it. */
  private openedLink: string | undefined;

  /** The link with which somebody has just started the app. */
  async atStart(): Promise<string | undefined> {
    if (isReload()) {
      // The phone still names the link, but it was opened already. A sign-in may follow only now.
      this.openedLink = this.storage.read(StorageHelper.openedLinkKey) ?? undefined;
      return undefined;
    }
    this.launchUrl = (await this.app?.getLaunchUrl())?.url;
    return this.launchUrl && !this.isOld(this.launchUrl) ? this.launchUrl : undefined;
  }

  /** Calls `open` for each link that is tapped from now on. */
  listen(open: (url: string) => void): void {
    const forget = () => {
      this.launchUrl = undefined;
    };
    void this.app?.addListener('appUrlOpen', ({ url }) => {
      const isKnown = url === this.launchUrl;
      forget();
      if (!isKnown) open(url);
    });
    setTimeout(forget, repeatMs);
  }

  /** Remembers a one-time link for `isOld`. Android names only the one that has started the app: others would replace it. */
  async remember(url: string): Promise<void> {
    if (!oneTimeLink.test(url) || (await this.app?.getLaunchUrl())?.url !== url) return;
    this.openedLink = url.slice(-16); // enough to recognise the link, but no secret
    this.storage.write(StorageHelper.openedLinkKey, this.openedLink);
  }

  /** Notes that somebody has signed in after the remembered link: it is never followed again. */
  spend(): void {
    if (this.openedLink !== undefined) this.storage.write(StorageHelper.spentLinkKey, this.openedLink);
  }

  /** Whether the app has just started and returns to a video visit. Its session is for that visit only. */
  isBackInVisit(): boolean {
    return !this.router.navigated && this.savedVisit.read() !== null;
  }

  /**
   * Whether the phone names a link that nobody has tapped now. After it has closed the app, or only its page, it names
   * the same link again at the next start. A link that works once is over as soon as somebody has signed in, and must
   * not end a visit.
   */
  private isOld(url: string): boolean {
    if (!oneTimeLink.test(url)) return false;
    const isStored = (key: StorageKey<string>) => {
      const end = this.storage.read(key);
      return end !== null && url.endsWith(end);
    };
    return isStored(StorageHelper.spentLinkKey) || (isStored(StorageHelper.openedLinkKey) && this.isBackInVisit());
  }
}

/** Whether the page was only reloaded, not the app started. */
function isReload(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start?.type === 'reload';
}
