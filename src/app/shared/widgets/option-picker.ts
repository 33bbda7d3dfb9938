import { inject, Injectable } from '@angular/core';
import { Overlays } from '../../base/feedback/overlays';
import { exclusive } from '../../base/helpers/exclusive';
import type { ListOption } from '../../base/helpers/list-option';
import type { PageData } from '../pages/page-data';

export interface OptionRequest {
  readonly heading: string;
  readonly options: readonly ListOption[];
  readonly selected: readonly unknown[];
  readonly multiple: boolean;
  /** With a search box. */
  readonly filter: boolean;
  /** Whether the text in the search box can be chosen, too. */
  readonly takesText?: boolean;
  /** Options that are still loading, in place of `options`. */
  readonly later?: PageData<readonly ListOption[]>;
  readonly extraButtons?: readonly {
    readonly text: string;
    readonly role: string;
    /** The picture itself, from `ionicons/icons`. */
    readonly icon?: string;
  }[];
  /** Takes the list back, even while it is still opening. */
  readonly signal?: AbortSignal | undefined;
}

/** The role is "set", "cancel", "typed" for a text from the search box, or that of an extra button. */
export interface OptionChoice {
  readonly role: string;
  readonly values: readonly unknown[];
}

/** Lets the patient choose from a list. */
@Injectable({ providedIn: 'root' })
export class OptionPicker {
  private readonly overlays = inject(Overlays);

  async pickOptions(request: OptionRequest): Promise<OptionChoice> {
    let choice: OptionChoice = { role: 'cancel', values: request.selected };
    await this.open(request, (answer) => {
      choice = answer;
    });
    return choice;
  }

  /** Opens one list at a time. */
  private readonly open = exclusive(async (request: OptionRequest, take: (answer: OptionChoice) => void) => {
    const answer = await this.overlays.openModal<OptionChoice>(
      () => import('./option-list-component').then((file) => file.OptionListComponent),
      { request },
      { signal: request.signal },
    );
    if (answer) take(answer);
  });
}
