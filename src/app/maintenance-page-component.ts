import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { NoticeComponent } from './base/feedback/notice-component';
import { Overlays } from './base/feedback/overlays';
import { MaintenanceService } from './core/pipeline/maintenance-service';
import { RefreshManagerService } from './shared/pages/refresh-manager-service';

/** Covers the app while the practice's services are down. */
@Component({
  selector: 'kpt-maintenance-page-mobile',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice picture="assets/images/room.svg" [heading]="'maintenance.TITLE' | translate">
      @for (line of lines(); track $index) {
        <p>{{ line }}</p>
      }
      <ion-button expand="block" (click)="tryAgain()">{{ 'maintenance.TRY_AGAIN' | translate }}</ion-button>
    </kpt-notice>
  `,
})
export class MaintenancePageComponent {
  private readonly maintenance = inject(MaintenanceService);
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly window = toSignal(this.maintenance.maintenanceWindow$, { requireSync: true });
  protected readonly lines = computed(() => {
    const { customMessage, windowStart, windowEnd } = this.window();
    return [customMessage, [windowStart, windowEnd].filter(Boolean).join(' – ')].filter(Boolean);
  });

  constructor() {
    this.maintenance.maintenanceMode$
      .pipe(
        filter((isOn) => !isOn),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.overlay.dismiss());
  }

  /** Closes this notice and reloads the page below. If the services are still down, the notice comes back. */
  protected async tryAgain(): Promise<void> {
    await this.overlays.closeToasts();
    this.maintenance.clearMaintenanceMode();
    this.refreshManager.triggerRefresh();
  }
}
