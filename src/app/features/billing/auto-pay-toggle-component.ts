import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { informationCircleOutline } from 'ionicons/icons';
import { EMPTY, startWith, switchMap } from 'rxjs';
import type { AutoCopayPlanDto } from '../../api/portal/card';
import { Overlays } from '../../base/feedback/overlays';

/** A switch for whether a card pays copays automatically. */
@Component({
  selector: 'kpt-auto-pay-toggle',
  imports: [IonButton, IonIcon, IonItem, IonToggle, ReactiveFormsModule, TranslatePipe],
  template: `
    @if (control(); as control) {
      <ion-item lines="none">
        <ion-toggle
          justify="start"
          labelPlacement="end"
          [color]="hasFailed() ? 'danger' : 'success'"
          [formControl]="control"
        >
          {{ 'autoPayPostVisit.' + state() | translate }}
        </ion-toggle>
        <ion-button
          slot="end"
          fill="clear"
          [attr.aria-label]="'autoPayPostVisit.ABOUT' | translate"
          (click)="showHint()"
        >
          <ion-icon slot="icon-only" [icon]="icons.informationCircleOutline" aria-hidden="true" />
        </ion-button>
      </ion-item>
    }
  `,
})
export class AutoPayToggleComponent {
  readonly control = input<FormControl<boolean>>();
  readonly autoCopayPlan = input<AutoCopayPlanDto | null>();

  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly isOn = toSignal(
    toObservable(this.control).pipe(
      switchMap((control) => control?.valueChanges.pipe(startWith(control.value)) ?? EMPTY),
    ),
  );
  protected readonly hasFailed = computed(() => !!this.autoCopayPlan()?.lastPaymentFailed);
  protected readonly state = computed(() => (!this.isOn() ? 'OFF' : this.hasFailed() ? 'FAILED' : 'ON'));
  protected readonly icons = { informationCircleOutline };

  protected showHint(): void {
    const text = (key: string) => this.translate.instant(`autoPayPostVisit.${key}`) as string;
    void this.overlays.openModal(
      () => import('../../shared/widgets/relevance-modal-component').then((m) => m.RelevanceModalComponent),
      { topTitle: text('AUTO_COPAY'), description: text(`${this.state()}_HINT`) },
      { showBackdrop: true, cssClass: 'relevant-modal relevant-modal-small' },
    );
  }
}
