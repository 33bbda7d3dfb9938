import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';

@Component({
  selector: 'kpt-signal-strength',
  imports: [TranslatePipe],
  // The style sheet counts the bars: with a worse connection the second goes out first, the last one last.
  template: `
    @let status = strength().status;
    <svg
      viewBox="0 0 18 14"
      role="img"
      [attr.class]="status"
      [attr.aria-label]="'telehealth.signal.' + status | translate"
    >
      <rect x="7" y="5" width="4" height="9" rx="1" />
      <rect x="14" width="4" height="14" rx="1" />
      <rect y="9" width="4" height="5" rx="1" />
    </svg>
  `,
})
export class SignalStrengthComponent {
  protected readonly strength = toSignal(inject(SignalStrengthMonitoringService).getSignalStrength(), {
    requireSync: true,
  });
}
