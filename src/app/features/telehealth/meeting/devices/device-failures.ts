import { inject, Injectable } from '@angular/core';
import { ToastService } from '../../../../base/feedback/toast-service';

type Device = 'CAMERA' | 'MICROPHONE';

/** By the error's name. Any other error mostly means that another app uses the device. */
const reasons: Readonly<Record<string, string>> = {
  PermissionDeniedError: 'REFUSED',
  NotFoundError: 'MISSING',
};

/** Tells the patient what to do about a device that doesn't start. */
@Injectable({ providedIn: 'root' })
export class DeviceFailures {
  private readonly toasts = inject(ToastService);

  tell(device: Device, error: unknown): void {
    const reason = reasons[(error as Error).name] ?? 'BUSY';
    void this.toasts.warn(`telehealth.devices.${device}_${reason}`);
  }
}
