import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppointmentActions } from '../../../appointments/appointment-actions';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';

/** Identifies a guest and the visit behind their link. */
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

  /** Whether a guest is on the way in. */
  isInUse = false;

  /** False if the visit has ended meanwhile. Fails if the link is refused or the practice doesn't answer. */
  async enter(place: GuestPlace): Promise<boolean> {
    this.isInUse = true;
    try {
      return await this.leadIn(place);
    } finally {
      this.isInUse = false;
    }
  }

  private async leadIn({ guestId, linkId, practiceRoute, providerName }: GuestPlace): Promise<boolean> {
    if (!(await this.actions.preparePhone())) return true;
    const { telehealthSession } = await firstValueFrom(this.guests.getTelehealthGuestLinkInfo(linkId));
    if (!telehealthSession) return false;
    const { id } = telehealthSession;
    await this.guests.navigateToTelehealthInApp(guestId, linkId, practiceRoute, providerName, id);
    return true;
  }
}
