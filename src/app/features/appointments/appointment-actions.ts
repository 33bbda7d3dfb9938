import { inject, Injectable } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { defaultIfEmpty, firstValueFrom, type Observable } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { Overlays } from '../../base/feedback/overlays';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { CompatibilityChecker } from '../../core/device/compatibility-checker';
import { openUnsupportedDeviceNotice } from '../../core/device/compatibility-notices';
import { AppLogger } from '../../core/logging/app-logger';
import { appRoutePaths, isVisit } from '../../core/routes/app-route-paths';
import { whenLeft } from '../../core/routes/when-left';
import { InactivityWatch } from '../../core/session/inactivity-watch';
import { DevicePermissionService } from '../telehealth/devices/device-permission-service';
import { PatientTelehealthSessionService } from '../telehealth/visits/patient-telehealth-session-service';
import { appointmentName } from './list/appointment-name';
import { openPaymentPage } from './open-payment-page';

export interface CheckInResult {
  checkedIn: boolean;
  /** The appointment's `rid` after the check-in. */
  appointmentRid?: number;
}

/** What a patient can do with an appointment. Each promise resolves when the patient is through with the step. */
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

  /** The open check-ins, by `appointmentName`. */
  private readonly checkIns = new Map<string, Promise<CheckInResult | undefined>>();

  /** Enters the running visit by its latest id: during the check-in the provider may end it and start another. */
  async openVisit(latestId: () => string): Promise<void> {
    if (await this.preparePhone()) await this.enterVisit(latestId);
  }

  /** Starts a visit before the provider does, and enters it. */
  async createVisit(appointment: AppointmentDto): Promise<void> {
    if (!(await this.preparePhone())) return;
    const creating = this.sessions.createTelehealthSession({ appointment, closeCurrentSession: true });
    const { id } = await this.answerOf(creating, 'Error creating Telehealth Session');
    await this.enterVisit(() => id);
  }

  /** Opens the check-in, or waits for the one already open for this appointment. Undefined: the patient gave up. */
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

  /** False on a phone that can't show visits. A visit is possible without camera and microphone. */
  async preparePhone(): Promise<boolean> {
    if (!(await this.compatibility.isDeviceSupported())) {
      await openUnsupportedDeviceNotice(this.overlays);
      return false;
    }
    // Loads the visit's code ahead. If this fails, the router loads it when the visit opens.
    // eslint-disable-next-line import-x/no-restricted-paths -- only loads it
    import('../telehealth/meeting/telehealth-routes').catch(() => undefined);
    await this.permissions.requestAllPermissions();
    return true;
  }

  private async enterVisit(latestId: () => string): Promise<void> {
    const returnUrl = this.router.url; // read before the validation, which may open the check-in page
    let sessionId: string;
    do {
      sessionId = latestId();
      const validation = this.sessions.validateTelehealthSession(sessionId).pipe(defaultIfEmpty(false));
      const answer = await this.answerOf(validation, 'Error validating Telehealth Session');
      if (answer !== true) return;
    } while (latestId() !== sessionId);
    const arrival = this.showVisit({ sessionId, returnUrl });
    this.inactivity.holdUntil(arrival);
    if (await arrival) this.browser.phoneWindow()?.close(); // that window would cover the visit
  }

  /** Closes all overlays first. */
  private async showVisit(queryParams: Params): Promise<boolean> {
    return (await this.overlays.leaveAll()) && this.navigation.navigateRoot(appRoutePaths.telehealth, { queryParams });
  }

  private async showCheckIn(appointment: AppointmentDto): Promise<CheckInResult | undefined> {
    const page = this.router.url;
    if (appointment.isTelehealthService) await this.permissions.requestAllPermissions();
    const { CheckInComponent } = await import('./check-in/check-in-component');
    const isLastWish = [...this.checkIns.keys()].at(-1) === appointmentName(appointment);
    if (!isLastWish || this.router.url !== page || isVisit(page)) return undefined; // the patient has since moved on
    const inputs = { appointmentItem: appointment, isModal: true };
    const left = new AbortController(); // closes the check-in with its page: it would cover a visit that opens next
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
