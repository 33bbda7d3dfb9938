import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { MaintenanceService } from './core/pipeline/maintenance-service';
import { NoticeComponent } from './shared/feedback/notice-component';

/** Takes the app's place while the practice's services are down. */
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
  private readonly window = toSignal(this.maintenance.maintenanceWindow$, { requireSync: true });
  protected readonly lines = computed(() => {
    const { customMessage, windowStart, windowEnd } = this.window();
    return [customMessage, [windowStart, windowEnd].filter(Boolean).join(' – ')].filter(Boolean);
  });

  protected tryAgain(): void {
    this.maintenance.clearMaintenanceMode();
  }
}
