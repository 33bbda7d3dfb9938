import { Component, inject } from '@angular/core';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { ContentParticipantsComponent } from '../features/telehealth/meeting/participants/content-participants-component';

/** Who is in the visit, in a modal of its own. */
@Component({
  selector: 'kpt-participants',
  imports: [ContentParticipantsComponent],
  template: `<kpt-content-participants (back)="modal.dismiss()" />`,
})
export class ParticipantsComponent {
  protected readonly modal = inject(IonModalToken);
}
