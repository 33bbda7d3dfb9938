import { inject, Injectable } from '@angular/core';
import { ToastService } from '../../../../base/feedback/toast-service';

type Device = 'CAMERA' | 'MICROPHONE';

/** By the names that the meeting library gives its errors; any other mostly means that another app has the device. */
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
