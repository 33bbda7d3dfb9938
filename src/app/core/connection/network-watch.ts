import { inject, Injectable } from '@angular/core';
import type { ConnectionStatus, NetworkPlugin } from '@capacitor/network';
import { Network as browserNetwork } from '@capacitor/network/dist/esm/web';
import { LoaderService } from '../../base/feedback/loader-service';
import { Overlays } from '../../base/feedback/overlays';
import { nativePort } from '../../base/native/native-port';
import { AppAlertComponent } from './app-alert-component';

/** Covers the app while there is no connection. */
@Injectable({ providedIn: 'root' })
export class NetworkWatch {
  private readonly overlays = inject(Overlays);
  private readonly loader = inject(LoaderService);
  private readonly network = nativePort<NetworkPlugin>('Network', browserNetwork);
  private isConnected = true;
  readonly noNetworkModalId = 'no-network-modal';

  constructor() {
    // Closes the notice if the connection came back while the notice was still opening.
    document.addEventListener('ionModalDidPresent', () => {
      if (this.isConnected) this.closeNotices();
    });
  }

  async observeNetwork(): Promise<void> {
    await this.network.addListener('networkStatusChange', (status) => {
      this.apply(status);
    });
    this.apply(await this.network.getStatus());
    // Loads now what a browser can't load offline: the code for the notice and for the sign-out after idle time.
    await Promise.all([
      import('@ionic/angular/modal-controller'),
      import('@ionic/angular/loading-controller'),
      import('@ionic/angular/alert-controller'),
      import('../../base/feedback/toast-stack'),
      import('../idle/idle-warning-component'),
      import('../session/auth-service'),
    ]);
  }

  stopObserveNetwork(): Promise<void> {
    return this.network.removeAllListeners();
  }

  async presentNetworkAlert(): Promise<void> {
    await this.overlays.presentNotice(
      () => Promise.resolve(AppAlertComponent),
      {
        title: 'No Connection Found',
        message: "Sorry, it looks like you've lost connection due to a poor network.",
        btn: { text: 'Try again', handler: () => void this.tryAgain() },
      },
      {
        id: this.noNetworkModalId,
        cssClass: 'modal-fullscreen z-1000',
        animated: false,
        canDismiss: () => Promise.resolve(this.isConnected), // refuses to close when a new session closes all overlays
      },
    );
  }

  /**
   * Counts a known kind of network as connected: Android says "not connected" where a network blocks its test server.
   */
  private apply({ connected, connectionType }: ConnectionStatus): void {
    this.isConnected = connected || ['wifi', 'cellular', 'unknown'].includes(connectionType);
    if (this.isConnected) this.closeNotices();
    else void this.presentNetworkAlert();
  }

  private async tryAgain(): Promise<void> {
    this.loader.present().subscribe();
    try {
      this.apply(await this.network.getStatus());
    } finally {
      // Says that it has tried: a shorter wait isn't seen.
      setTimeout(() => void this.loader.dismiss(), this.isConnected ? 0 : 1000);
    }
  }

  private closeNotices(): void {
    const notices = document.querySelectorAll<HTMLIonModalElement>(`ion-modal#${this.noNetworkModalId}`);
    for (const notice of notices) void notice.dismiss();
  }
}
