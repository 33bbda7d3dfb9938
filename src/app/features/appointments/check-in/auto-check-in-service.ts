import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { EmbeddedBrowserService } from '../../../base/native/embedded-browser-service';
import { PatientTelehealthSessionService } from '../../telehealth/visits/patient-telehealth-session-service';
import { AppointmentActions } from '../appointment-actions';
import { AppointmentService } from '../list/appointment-service';

/** Opens the check-in to an appointment that has just been paid for. */
@Injectable({ providedIn: 'root' })
export class AutoCheckInService {
  private readonly appointments = inject(AppointmentService);
  private readonly actions = inject(AppointmentActions);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly router = inject(Router);
  private readonly checkInPage = inject(PatientTelehealthSessionService).checkinFullRoute;

  async autoCheckInIfNeeded(appointments: readonly AppointmentDto[], appointmentRid: number | null): Promise<void> {
    const appointment = appointments.find(({ rid }) => rid === appointmentRid);
    if (!appointment || this.router.url.includes(this.checkInPage)) return; // the check-in page continues by itself
    if (this.browser.isPageInUse) return; // the appointments came late, and the patient has begun a form meanwhile
    const availability = await firstValueFrom(this.appointments.getCheckInAvailability(appointment));
    if (availability.visible && availability.allowCheckIn) void this.actions.openCheckIn(appointment);
  }
}
