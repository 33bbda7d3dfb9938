import type { GeographyData } from '../../../api/portal/practice-configuration';
import { ListOption } from '../../../base/helpers/list-option';
import { stateOptions } from '../../../shared/record/record-options';

/** Like `stateOptions`, but "no state" is null, not an empty text. */
export function insuranceStateOptions(states: GeographyData | null): ListOption<string | null>[] {
  return stateOptions(states).map(({ value, text }) => new ListOption(value || null, text));
}
