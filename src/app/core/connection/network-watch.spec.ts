/*
 * Runs `NetworkWatch` on a pretended Android phone and counts the notices it asks for. A status
 * reaches it in two ways, as the answer to its first question and as a reported change, and both
 * must lead to the same decision.
 */
import { TestBed } from '@angular/core/testing';
import { Overlays } from '../../base/feedback/overlays';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { NetworkWatch } from './network-watch';

it.each([
  ['on a network', { connected: true, connectionType: 'wifi' }, 0],
  ['on a network where Android’s own check is barred', { connected: false, connectionType: 'wifi' }, 0],
  ['behind a VPN that bars it', { connected: false, connectionType: 'unknown' }, 0],
  ['without a network', { connected: false, connectionType: 'none' }, 1],
])('covers the app only when there is no network: %s', async (_, status, notices) => {
  // Must come before the injection, because `NetworkWatch` picks its network port while it is
  // constructed.
  const phone = pretendPhone({ system: 'android', answers: { 'Network.getStatus': status } });
  const presentNotice = vi.fn(() => Promise.resolve());
  TestBed.configureTestingModule({ providers: [{ provide: Overlays, useValue: { presentNotice } }] });
  await TestBed.inject(NetworkWatch).observeNetwork();
  expect(presentNotice).toHaveBeenCalledTimes(notices);
  phone.report('Network.networkStatusChange', status);
  // The same status has now been applied twice: 1 + 1 notices without a network, 0 + 0 otherwise.
  expect(presentNotice).toHaveBeenCalledTimes(2 * notices);
  pretendPhone({ system: 'web' });
});
