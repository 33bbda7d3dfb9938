import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppointmentActions } from '../../home/appointments/appointment-actions';
import { TelehealthGuestService } from './telehealth-guest-service';

/** What a guest's place in a visit is known by. */
export interface GuestPlace {
  readonly guestId: string;
  readonly linkId: string;
  readonly practiceRoute: string;
  readonly providerName: string;
}

/** Leads a guest from the link into the visit that the provider has started. */
@Injectable({ providedIn: 'root' })
export class GuestEntrance {
  private readonly guests = inject(TelehealthGuestService);
  private readonly actions = inject(AppointmentActions);

  /** False when the visit has ended meanwhile. Fails when the link is refused, or nobody could be asked. */
  async enter({ guestId, linkId, practiceRoute, providerName }: GuestPlace): Promise<boolean> {
    if (!(await this.actions.preparePhone())) return true;
    const { telehealthSession } = await firstValueFrom(this.guests.getTelehealthGuestLinkInfo(linkId));
    if (!telehealthSession) return false;
    const { id } = telehealthSession;
    await this.guests.navigateToTelehealthInApp(guestId, linkId, practiceRoute, providerName, id);
    return true;
  }
}
