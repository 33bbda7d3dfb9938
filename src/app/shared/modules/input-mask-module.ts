import { InputMaskDirective } from '../widgets/input-mask-directive';

/** For fields that are typed in a fixed form. */
export const InputMaskModule = [InputMaskDirective] as const;
