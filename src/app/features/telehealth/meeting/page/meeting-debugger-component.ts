/*
 * Prints three live values as plain text: the latest debug data, the latest debug message and the
 * signal strength configuration. Each comes from a stream that is mapped to text and turned into a
 * signal for the template.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { auditTime, map } from 'rxjs';
import { debugDataSubject, debugMessageSubject } from '../../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';

/**
 * The default turns undefined into an empty text, for which `JSON.stringify` would return no
 * string at all. Strings stay without quotes.
 */
const asText = (value: unknown = ''): string => (typeof value === 'string' ? value : JSON.stringify(value));

/** Patients never see this element. */
@Component({
  selector: 'kpt-meeting-debugger',
  template: `
    <p>{{ debuggingMsg() }}</p>
    <p>{{ debuggingMsg2() }}</p>
    <p>{{ debuggingSignalStrengthConfiguration() }}</p>
  `,
})
export class MeetingDebuggerComponent {
  protected readonly debuggingMsg = toSignal(debugDataSubject.pipe(map((record) => asText(record?.data))), {
    initialValue: 'Debugging mode',
  });
  /**
   * Shows the last message of each 200 ms, so 'first' and 'last' in quick succession show only
   * 'last'.
   */
  protected readonly debuggingMsg2 = toSignal(
    debugMessageSubject.pipe(
      auditTime(200),
      map((record) => record?.message ?? ''),
    ),
    { initialValue: '' },
  );
  protected readonly debuggingSignalStrengthConfiguration = toSignal(
    inject(SignalStrengthMonitoringService)
      .getSignalStrengthConfiguration()
      .pipe(map((configuration) => JSON.stringify(configuration, withoutPractices))),
    { initialValue: '' },
  );
}

/** Leaves out which practices have this configuration. */
function withoutPractices(name: string, value: unknown): unknown {
  // `JSON.stringify` calls this for every key and omits those that yield undefined.
  return name === 'clientRids' || name === 'enableForEveryone' ? undefined : value;
}
