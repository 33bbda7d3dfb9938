import { inject, Injectable } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { defaultIfEmpty, firstValueFrom, type Observable } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { CompatibilityChecker } from '../../../core/device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../../../core/device/compatibility-notices';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths, isVisit } from '../../../core/routes/app-route-paths';
import { whenLeft } from '../../../core/routes/when-left';
import { InactivityWatch } from '../../../core/session/inactivity-watch';
import { Overlays } from '../../../base/feedback/overlays';
import { EmbeddedBrowserService } from '../../../base/native/embedded-browser-service';
import { DevicePermissionService } from '../../telehealth/devices/device-permission-service';
import { PatientTelehealthSessionService } from '../../telehealth/visits/patient-telehealth-session-service';
import { appointmentName } from './appointment-name';
import { openPaymentPage } from './open-payment-page';

/** How a check-in ended. */
export interface CheckInResult {
  checkedIn: boolean;
  /** The appointment's `rid` from now on. */
  appointmentRid?: number;
}

/** What a patient does with an appointment. Each step ends when the patient is through with it, and throws what went wrong. */
@Injectable({ providedIn: 'root' })
export class AppointmentActions {
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly overlays = inject(Overlays);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly compatibility = inject(CompatibilityChecker);
  private readonly permissions = inject(DevicePermissionService);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly inactivity = inject(InactivityWatch);
  private readonly logger = inject(AppLogger);

  /** By the appointment's name. */
  private readonly checkIns = new Map<string, Promise<CheckInResult | undefined>>();

  /** Into the visit that is running: while a patient checks in, the provider may end it and begin anew. */
  async openVisit(latestId: () => string): Promise<void> {
    if (await this.preparePhone()) await this.enterVisit(latestId);
  }

  /** The patient is there first. */
  async createVisit(appointment: AppointmentDto): Promise<void> {
    if (!(await this.preparePhone())) return;
    const creating = this.sessions.createTelehealthSession({ appointment, closeCurrentSession: true });
    const { id } = await this.answerOf(creating, 'Error creating Telehealth Session');
    await this.enterVisit(() => id);
  }

  /** An appointment has one check-in at a time: who asks for a second one waits for the first. No answer: given up. */
  openCheckIn(appointment: AppointmentDto): Promise<CheckInResult | undefined> {
    const name = appointmentName(appointment);
    const checkIn =
      this.checkIns.get(name) ??
      this.showCheckIn(appointment).finally(() => {
        this.checkIns.delete(name);
      });
    this.checkIns.set(name, checkIn);
    return checkIn;
  }

  openPayment(appointment: AppointmentDto): Promise<boolean> {
    return openPaymentPage(this.navigation, appointment);
  }

  /** False on a phone that can't show visits. Without camera and microphone a patient may go in all the same. */
  async preparePhone(): Promise<boolean> {
    if (!(await this.compatibility.isDeviceSupported())) {
      await openUnsupportedDeviceNotice(this.overlays);
      return false;
    }
    // The visit's own code is heavy: it comes while the practice is asked. What fails here is tried again on the way in.
    import('../../telehealth/meeting/page/telehealth-routes').catch(() => undefined);
    await this.permissions.requestAllPermissions();
    return true;
  }

  private async enterVisit(latestId: () => string): Promise<void> {
    const returnUrl = this.router.url; // the validation may lead through the check-in
    let sessionId: string;
    do {
      sessionId = latestId();
      const validation = this.sessions.validateTelehealthSession(sessionId).pipe(defaultIfEmpty(false));
      const answer = await this.answerOf(validation, 'Error validating Telehealth Session');
      if (answer !== true) return;
    } while (latestId() !== sessionId);
    const arrival = this.showVisit({ sessionId, returnUrl });
    this.inactivity.holdUntil(arrival);
    if (await arrival) this.browser.phoneWindow()?.close(); // it would lie over the visit
  }

  /** A slow line leaves time to open something: it would lie over the visit. */
  private async showVisit(queryParams: Params): Promise<boolean> {
    return (await this.overlays.leaveAll()) && this.navigation.navigateRoot(appRoutePaths.telehealth, { queryParams });
  }

  private async showCheckIn(appointment: AppointmentDto): Promise<CheckInResult | undefined> {
    const page = this.router.url;
    if (appointment.isTelehealthService) await this.permissions.requestAllPermissions();
    const { CheckInComponent } = await import('../check-in/check-in-component');
    const isLastWish = [...this.checkIns.keys()].at(-1) === appointmentName(appointment);
    if (!isLastWish || this.router.url !== page || isVisit(page)) return undefined; // a slow phone leaves time to tap something else
    const inputs = { appointmentItem: appointment, isModal: true };
    const left = new AbortController(); // it may open late, and would lie over the visit that the patient is in by then
    const leaving = whenLeft(this.router, page, appRoutePaths.payment).subscribe(() => {
      left.abort();
    });
    return this.overlays
      .openModal<CheckInResult>(() => Promise.resolve(CheckInComponent), inputs, { signal: left.signal })
      .finally(() => {
        leaving.unsubscribe();
      });
  }

  private async answerOf<T>(request: Observable<T>, failureText: string): Promise<T> {
    try {
      return await firstValueFrom(request);
    } catch (failure) {
      this.logger.error(failureText, failure);
      throw failure;
    }
  }
}
