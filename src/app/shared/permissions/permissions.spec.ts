import { TestBed } from '@angular/core/testing';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { provideTranslateService } from '@ngx-translate/core';
import { Overlays } from '../../base/feedback/overlays';
import { pretendPhone } from '../../base/native/pretended-phone.testing';
import { MicrophoneAccess } from './microphone-access';
import { PermissionKind } from './permission-kind';
import { PermissionsService } from './permissions-service';
import { PopupPermissionsComponent } from './popup-permissions-component';

afterEach(() => {
  pretendPhone({ system: 'web' });
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('PermissionsService', () => {
  const answer = (value: boolean) => vi.fn(() => Promise.resolve(value));

  function open(system: 'android' | 'ios' | 'web', isGranted = false) {
    pretendPhone({ system });
    const openModal = vi.fn<(load: unknown, inputs: unknown) => Promise<void>>(() => Promise.resolve());
    TestBed.configureTestingModule({ providers: [{ provide: Overlays, useValue: { openModal } }] });
    const request = answer(true);
    const ask = (kind: PermissionKind, isOtherGranted = true) =>
      TestBed.inject(PermissionsService).requestPermission(answer(isGranted), request, answer(isOtherGranted), kind);
    return { ask, request, openModal };
  }

  it.each([
    ['web', PermissionKind.Camera, 0],
    ['android', PermissionKind.Photos, 0],
    ['ios', PermissionKind.Photos, 1],
    ['android', PermissionKind.Camera, 1],
  ] as const)('on %s asks only where there is something to ask: kind %i', async (system, kind, requests) => {
    const { ask, request, openModal } = open(system, true);
    expect(await ask(kind)).toBe(true);
    expect(request).toHaveBeenCalledTimes(requests);
    expect(openModal).not.toHaveBeenCalled();
  });

  it.each([
    ['the microphone alone', true, PermissionKind.Microphone],
    ['camera and microphone', false, PermissionKind.CameraAndMicrophone],
  ])('explains %s and refuses, whatever happened meanwhile', async (_, isCameraGranted, permissionType) => {
    const { ask, openModal } = open('ios');
    expect(await ask(PermissionKind.Microphone, isCameraGranted)).toBe(false);
    expect(openModal.mock.calls[0]?.[1]).toEqual({ permissionType, isIOS: true, showCloseBtn: false });
  });

  it('passes a failure on and explains nothing', async () => {
    const { ask, request, openModal } = open('android');
    request.mockRejectedValue(new Error('no bridge'));
    await expect(ask(PermissionKind.Camera)).rejects.toThrow('no bridge');
    expect(openModal).not.toHaveBeenCalled();
  });
});

it.each([
  [PermissionKind.CameraAndMicrophone, true, 'IOS_SETTINGS_TOGGLE.MICROPHONE_CAMERA', ['MICROPHONE', 'CAMERA']],
  [PermissionKind.Photos, true, 'IOS_SETTINGS_TOGGLE.Photos', ['PHOTOS']],
  [PermissionKind.Notifications, true, 'ANDROID_SETTINGS_TOGGLE.Notifications', []],
  [PermissionKind.Camera, false, 'ANDROID_SETTINGS_TOGGLE.Camera', []],
])('shows where to allow kind %i (iOS: %s)', async (permissionType, isIOS, instruction, rows) => {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: IonModalToken, useValue: {} }],
  });
  const fixture = TestBed.createComponent(PopupPermissionsComponent);
  fixture.componentRef.setInput('permissionType', permissionType);
  fixture.componentRef.setInput('isIOS', isIOS);
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;
  expect(page.querySelector('h1 + p')?.textContent).toBe(`devicePermissions.${instruction}`);
  expect([...page.querySelectorAll('ion-label')].map((label) => label.textContent)).toEqual(
    rows.map((row) => `devicePermissions.${row}`),
  );
});

describe('MicrophoneAccess', () => {
  it.each([
    ['NotAllowedError', false],
    ['NotReadableError', true], // a phone call is using the microphone
  ])('reads %s as granted: %s', async (name, isGranted) => {
    vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: () => Promise.reject(new DOMException('', name)) } });
    const microphone = new MicrophoneAccess();
    await microphone.request();
    expect(await microphone.isGranted()).toBe(isGranted);
  });

  it('opens the microphone once and lets go of it', async () => {
    const stop = vi.fn();
    const getUserMedia = vi.fn(() => Promise.resolve({ getTracks: () => [{ stop }] }));
    vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
    const microphone = new MicrophoneAccess();
    await microphone.request();
    await microphone.request();
    expect(await microphone.isGranted()).toBe(true);
    expect(getUserMedia).toHaveBeenCalledOnce();
    expect(stop).toHaveBeenCalledOnce();
  });
});
