import { inject, Injectable, Injector } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { ExplainedError, MissingWorkerError } from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { exclusive } from '../../base/helpers/exclusive';
import { appRoutePaths } from '../routes/app-route-paths';
import { WindowService } from './window-service';

/** Parts of browsers' messages for a script that can't be loaded. */
const signs = ['dynamically imported module', 'Importing a module script failed', 'not a valid JavaScript MIME type'];

/**
 * Whether an error means that a part of the app couldn't be loaded. Another try doesn't help then, only a restart: code
 * that shows failures in its own words rethrows this one, or gives it to an `ExplainedError`.
 */
export function isMissingPart(error: unknown): boolean {
  if (error instanceof ExplainedError) return isMissingPart(error.cause);
  const isLostImport = error instanceof TypeError && signs.some((sign) => error.message.includes(sign));
  return isLostImport || error instanceof MissingWorkerError;
}

/** Says that a part of the app can't be loaded, and offers a restart, which loads the newest version. */
@Injectable({ providedIn: 'root' })
export class RestartOffer {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(Overlays);
  private readonly window = inject(WindowService);

  readonly show = exclusive(async () => {
    if (!navigator.onLine) return; // `NetworkWatch` covers the app then
    // On this page a restart would use up the mailed link; the page has its own button to try again.
    if (this.injector.get(Router).url.startsWith(appRoutePaths.authorize)) return;
    if (await this.isAccepted()) this.window.reload();
  });

  private async isAccepted(): Promise<boolean> {
    const [header, message] = ['restart.PART_MISSING', 'restart.NEW_VERSION'];
    const hasPage = this.injector.get(Router).navigated; // without one, "Not now" would leave the screen empty
    const buttons = [
      ...(hasPage ? [{ text: 'restart.NOT_NOW', role: 'cancel' }] : []),
      { text: 'restart.START_AGAIN', role: 'restart' },
    ];
    // Keeps the question open until it is answered. One without "Not now" may go by itself, once there is a page.
    const id = hasPage && { id: 'restart-offer' };
    const question = { ...id, header, message, buttons, backdropDismiss: hasPage };
    try {
      return (await this.overlays.askAlert(question)) === 'restart';
    } catch {
      // injected late, since errors of its own requests end here, too
      const dictionary = this.injector.get(TranslateService);
      const text = (key: string) => dictionary.instant(key) as string;
      // the browser's own dialog, because the code of ours can't be loaded either
      return confirm(`${text(header)}\n\n${text(message)}`);
    }
  }
}
