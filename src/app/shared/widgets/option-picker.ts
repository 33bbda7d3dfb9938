import { inject, Injectable } from '@angular/core';
import { Overlays } from '../feedback/overlays';
import type { ListOption } from '../helpers/list-option';

export interface OptionRequest {
  readonly heading: string;
  readonly options: readonly ListOption[];
  readonly selected: readonly unknown[];
  readonly multiple: boolean;
  /** With a search box. */
  readonly filter: boolean;
  readonly extraButtons?: readonly { readonly text: string; readonly role: string }[];
}

/** The role is "set", "cancel" or that of an extra button. */
export interface OptionChoice {
  readonly role: string;
  readonly values: readonly unknown[];
}

/** The one list behind everything that is chosen. */
@Injectable({ providedIn: 'root' })
export class OptionPicker {
  private readonly overlays = inject(Overlays);
  private isOpen = false;

  /** One list at a time: what is tapped while it loads stays as it is. */
  async pickOptions(request: OptionRequest): Promise<OptionChoice> {
    const unchanged = { role: 'cancel', values: request.selected };
    if (this.isOpen) return unchanged;
    this.isOpen = true;
    try {
      const choice = await this.overlays.openModal<OptionChoice>(
        () => import('./option-list-component').then((file) => file.OptionListComponent),
        { request },
      );
      return choice ?? unchanged;
    } finally {
      this.isOpen = false;
    }
  }
}
