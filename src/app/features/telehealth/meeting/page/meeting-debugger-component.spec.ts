/*
 * Feeds the debug subjects and the signal strength configuration, then reads the three paragraphs
 * the component renders.
 */
import { TestBed } from '@angular/core/testing';
import { clearMeetingEvents, debugDataSubject, debugMessageSubject } from '../../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { MeetingDebuggerComponent } from './meeting-debugger-component';

it('shows the latest of what the app tells, and no other practice', async () => {
  // Has to precede the component, so that its `auditTime` runs on the fake clock.
  vi.useFakeTimers();
  const fixture = TestBed.createComponent(MeetingDebuggerComponent);
  const texts = async () => {
    // Longer than the 200 ms for which messages are held back.
    await vi.advanceTimersByTimeAsync(250);
    const lines = (fixture.nativeElement as HTMLElement).querySelectorAll('p');
    return [...lines].map(({ textContent }) => textContent);
  };
  // The data subject emits on subscription, so its empty text has already replaced 'Debugging
  // mode'.
  expect(await texts()).toEqual(['', '', '{}']);

  debugDataSubject.next({ data: { fps: 24 } });
  for (const message of ['first', 'last']) debugMessageSubject.next({ message });
  const configuration = { rttWeakThreshhold: 400, clientRids: [7], enableForEveryone: false };
  TestBed.inject(SignalStrengthMonitoringService).signalStrengthConfiguration$.next(configuration);
  expect(await texts()).toEqual(['{"fps":24}', 'last', '{"rttWeakThreshhold":400}']);
  // The subjects are shared by the whole module and would keep these values.
  clearMeetingEvents();
  vi.useRealTimers();
});
