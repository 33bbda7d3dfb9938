import { inject, Injectable, Injector } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Overlays } from '../../base/feedback/overlays';
import { exclusive } from '../../base/helpers/exclusive';
import { appRoutePaths } from '../routes/app-route-paths';
import { WindowService } from '../window/window-service';

/** How browsers say that a script of the app can't be fetched. */
const signs = ['dynamically imported module', 'Importing a module script failed', 'not a valid JavaScript MIME type'];

/** True for a part of the app that the server no longer has, as after a new release, or that got lost on the way. */
export function isMissingPart(error: unknown): boolean {
  return error instanceof TypeError && signs.some((sign) => error.message.includes(sign));
}

/** Says that a part of the app can't be loaded, and offers to start the app again, which brings the newest one. */
@Injectable({ providedIn: 'root' })
export class RestartOffer {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(Overlays);
  private readonly window = inject(WindowService);

  readonly show = exclusive(async () => {
    if (!navigator.onLine) return; // the app is covered by a notice that says so
    // There a restart would cost the mailed link, which works once; the page itself offers another try.
    if (this.injector.get(Router).url.startsWith(appRoutePaths.authorize)) return;
    if (await this.isAccepted()) this.window.reload();
  });

  private async isAccepted(): Promise<boolean> {
    const [header, message] = ['restart.PART_MISSING', 'restart.NEW_VERSION'];
    const buttons = [
      { text: 'restart.NOT_NOW', role: 'cancel' },
      { text: 'restart.START_AGAIN', role: 'restart' },
    ];
    try {
      return (await this.overlays.askAlert({ header, message, buttons })) === 'restart';
    } catch {
      const dictionary = this.injector.get(TranslateService); // it comes by a request, whose errors end here, too
      const text = (key: string) => dictionary.instant(key) as string;
      return confirm(`${text(header)}\n\n${text(message)}`); // the alert's own code is missing, too
    }
  }
}
