/*
 * Runs DevicePermissionService on a pretended phone or browser and checks what the patient is
 * asked, what is explained and what the store holds afterwards. The accesses, the background mode
 * and the overlays are stubs, while PermissionsService and the store are real, so the expected
 * steps cover their work, too. The stubs write to one shared list of steps in the order of the
 * calls. A test has to call open first, since that empties the list and sets up the injector.
 */
import { TestBed } from '@angular/core/testing';
import { Overlays } from '../../../base/feedback/overlays';
import { pretendPhone } from '../../../base/native/pretended-phone.testing';
import { CameraAccess } from '../../../shared/permissions/camera-access';
import { MicrophoneAccess } from '../../../shared/permissions/microphone-access';
import { PermissionKind } from '../../../shared/permissions/permission-kind';
import { TelehealthSelectors, TelehealthStore } from '../visits/telehealth-store';
import { BackgroundModeService } from './background-mode-service';
import { DevicePermissionService } from './device-permission-service';

describe('DevicePermissionService', () => {
  const steps: string[] = [];

  // The granted names are the final answers: a request is noted in steps but doesn't change what
  // isGranted says.
  function open(system: 'android' | 'ios' | 'web', granted: readonly string[] = [], enableRunInBackground = true) {
    // Emptied in place, because the stubs and the tests share this one array.
    steps.length = 0;
    pretendPhone({ system });
    const access = (name: string) => ({
      isGranted: () => Promise.resolve(granted.includes(name)),
      request: () => Promise.resolve(steps.push(`ask for ${name}`)),
    });
    const openModal = (_: unknown, { permissionType }: { permissionType: number }) =>
      Promise.resolve(void steps.push(`explain ${String(permissionType)}`));
    TestBed.configureTestingModule({
      providers: [
        { provide: CameraAccess, useValue: access('camera') },
        { provide: MicrophoneAccess, useValue: access('microphone') },
        { provide: BackgroundModeService, useValue: { enableRunInBackground, notifications: access('notifications') } },
        { provide: Overlays, useValue: { openModal } },
      ],
    });
    return TestBed.inject(DevicePermissionService);
  }

  afterEach(() => {
    pretendPhone({ system: 'web' });
  });

  // If only the camera is allowed, the explanation names the microphone; if neither is, one
  // explanation names both. In both rows the camera is still asked for, with no second
  // explanation.
  it.each([
    ['in a browser', 'web', [], true, true, []],
    ['all allowed', 'ios', ['microphone', 'camera'], true, true, ['ask for microphone', 'ask for camera']],
    [
      'no microphone',
      'android',
      ['camera'],
      false,
      true,
      ['ask for microphone', `explain ${String(PermissionKind.Microphone)}`, 'ask for camera'],
    ],
    [
      'neither',
      'ios',
      [],
      false,
      false,
      ['ask for microphone', `explain ${String(PermissionKind.CameraAndMicrophone)}`, 'ask for camera'],
    ],
  ] as const)('%s: asks in turn and tells the visit', async (_, system, granted, audioValid, videoValid, expected) => {
    const service = open(system, granted);
    expect(await service.requestAllPermissions()).toEqual({
      hasMicrophonePermission: audioValid,
      hasCameraPermission: videoValid,
    });
    expect(steps).toEqual(expected);
    const menu = TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.menu)();
    expect(menu).toMatchObject({ audioValid, videoValid });
  });

  it('finds out again without a word', async () => {
    const service = open('android', ['camera']);
    expect(await service.checkAllPermissions()).toEqual({ hasMicrophonePermission: false, hasCameraPermission: true });
    expect(steps).toEqual(['ask for microphone', 'ask for camera']);
  });

  it.each([
    ['android', true, false],
    ['android', false, true],
    ['ios', true, true],
  ] as const)('needs notifications on %s, background %s: goes on %s', async (system, enableRunInBackground, goesOn) => {
    const service = open(system, [], enableRunInBackground);
    expect(await service.requestNotificationPermissionIfNeeded()).toBe(goesOn);
    // Nothing is granted in these rows, so true can only come from skipping the question: asked
    // and goesOn are opposites.
    expect(steps.includes('ask for notifications')).toBe(!goesOn);
  });
});
