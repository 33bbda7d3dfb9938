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
    // The connection may be back before a notice is all there.
    document.addEventListener('ionModalDidPresent', () => {
      if (this.isConnected) this.closeNotices();
    });
  }

  async observeNetwork(): Promise<void> {
    await this.network.addListener('networkStatusChange', (status) => {
      this.apply(status);
    });
    this.apply(await this.network.getStatus());
    // Without a connection a browser could no longer load what tells of it, and what signs out who has left.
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
        canDismiss: () => Promise.resolve(this.isConnected), // a page that starts anew closes all overlays
      },
    );
  }

  /** Android calls a network unconnected that keeps it from a server of its own, as some clinics' and VPNs do. */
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
      setTimeout(() => void this.loader.dismiss(), 500);
    }
  }

  private closeNotices(): void {
    const notices = document.querySelectorAll<HTMLIonModalElement>(`ion-modal#${this.noNetworkModalId}`);
    for (const notice of notices) void notice.dismiss();
  }
}
