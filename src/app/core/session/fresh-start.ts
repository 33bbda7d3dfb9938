import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { AppLogger } from '../logging/app-logger';
import { WindowService } from '../window/window-service';

/** Restarts the app, so that nothing of a session stays in memory. */
@Injectable({ providedIn: 'root' })
export class FreshStart {
  private readonly navigation = inject(NavController);
  private readonly window = inject(WindowService);
  private readonly logger = inject(AppLogger);

  async at(url: string): Promise<void> {
    await this.navigation.navigateRoot(url, { animationDirection: 'back' }).catch((failure: unknown) => {
      this.logger.error('Error showing the sign-in page', failure);
    });
    const restart = () => {
      this.window.reload();
    };
    for (const event of ['popstate', 'pageshow']) addEventListener(event, restart); // a browser's "Back" stops a restart
    restart();
  }
}
