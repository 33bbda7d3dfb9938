import { SelectComponent } from '../widgets/select-component';

/** For choices from a list. */
export const SelectModule = [SelectComponent] as const;
