/*
 * Asks the patient to confirm one free time, sends the request and then swaps itself for a success
 * notice. Submitting clears the found times in AppointmentService, which makes the list page
 * search again. A failure that isn't a refusal leaves open whether the practice has the request;
 * that is remembered for as long as the notice is open, and it changes both the text of a later
 * refusal and what happens on leaving.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { catchError, switchMap } from 'rxjs';
import type { AvailableSlotDto } from '../../../api/portal/appointment-request';
import { isRefusal } from '../../../base/errors/errors';
import { NoticeComponent } from '../../../base/feedback/notice-component';
import { Overlays } from '../../../base/feedback/overlays';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { formatLocal } from '../../../base/helpers/local-date-pipe';
import { toBold } from '../../../base/helpers/to-bold';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AppointmentService } from '../list/appointment-service';
import { AppointmentRequestedComponent } from './appointment-requested-component';

/**
 * Used both as the error after a later refusal and as the toast on leaving.
 */
const mayBeThere = 'The practice may have this request already';

/** Shows the chosen free time once more, and sends the request. */
@Component({
  selector: 'kpt-confirm-request',
  imports: [IonButton, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      picture="/assets/icons/calendar.svg"
      [pictureText]="'availableAppointment.CONFIRM_REQUEST' | translate"
      [heading]="'availableAppointment.ONE_FINAL_CHECK' | translate"
    >
      <p [innerHTML]="apptDate()"></p>
      <ion-button expand="block" (click)="submit()">{{ 'availableAppointment.AGREE_REQUEST' | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="modifyRequest()">
        {{ 'availableAppointment.MODIFY_REQUEST' | translate }}
      </ion-button>
    </kpt-notice>
  `,
})
export class ConfirmRequestComponent {
  readonly data = input.required<AvailableSlotDto>();

  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);

  /**
   * The day pattern is itself a translation, so each language can order day and month its own way.
   * The sentence is bound as innerHTML because its values are wrapped in markup by toBold.
   */
  protected readonly apptDate = computed(() => {
    const { startDateTime, providerName, facilityName } = this.data();
    const format = (pattern: string) => formatLocal(startDateTime, pattern);
    return this.translate.instant('availableAppointment.CONFIRM_APPOINTMENT', {
      appointmentDate: toBold(format(this.translate.instant('availableAppointment.DAY_FORMAT') as string)),
      appointmentTime: toBold(format('p')),
      providerName: toBold(providerName),
      facilityName: toBold(facilityName),
    }) as string;
  });

  /** Whether an earlier try got no answer: the practice may have that request all the same. */
  private mayHaveArrived = false;

  constructor() {
    // Registers leave() as the way out, so that closing by other means than the buttons gives the
    // same warning as modifyRequest.
    this.overlays.setWayOut(this.overlay, () => this.leave());
  }

  protected readonly submit = exclusive(() => {
    void this.overlays.closeToasts(); // toasts of the last try
    // Cleared before the answer is known, because even a failed try may have reached the practice.
    // The search model stays, and AvailableAppointmentPage repeats the search from it.
    this.appointments.availableSlots = undefined; // searched for again, since this time and others may be taken
    const { providerUid, facilityUid, startDateTime: start } = this.data();
    // The slot doesn't carry the type, so it comes from the search that found this time.
    const appointmentTypeRid = Number(this.appointments.appointmentSearchModel?.appointmentTypeId);
    return this.appointments.requestAppointment({ providerUid, facilityUid, appointmentTypeRid, start }).pipe(
      withLoader(),
      catchError((failure: unknown) => {
        // A refusal is a clear answer, so it leaves the flag alone. Example: no connection sets
        // the flag, and a refusal on the next try is then reported as mayBeThere. As catchError
        // stands before switchMap, a failure to show the success notice can't set the flag.
        if (!isRefusal(failure)) this.mayHaveArrived = true;
        else if (this.mayHaveArrived) throw new Error(mayBeThere);
        throw failure;
      }),
      switchMap(() => this.showSuccess()),
    );
  });

  protected modifyRequest(): void {
    void this.leave();
    void this.navigation.navigateBack(appRoutePaths.availableAppointment);
  }

  /** Closes this notice, and warns a patient who may have sent the request already. Back and links call it, too. */
  private async leave(): Promise<void> {
    // The order matters: old toasts are closed and awaited before the warning is shown, or closing
    // them could take the new one away as well.
    await this.overlay.dismiss();
    if (!this.mayHaveArrived) return;
    await this.overlays.closeToasts(); // toasts of the last try
    void this.overlays.showDismissToast(mayBeThere, 'error');
  }

  /** Replaces this notice by the confirmation. Resolves when the patient closes it. */
  private showSuccess(): Promise<unknown> {
    // Dismisses this notice directly and not through leave(). After a success the warning would be
    // wrong, even if an earlier try had set mayHaveArrived.
    return this.overlays.presentNotice(
      () => Promise.resolve(AppointmentRequestedComponent),
      {},
      { whenShown: () => this.overlay.dismiss() },
    );
  }
}
