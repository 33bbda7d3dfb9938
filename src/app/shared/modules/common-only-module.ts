import { CommonModule } from '@angular/common';

/** The framework's own directives and pipes, and nothing of ours. */
export const CommonOnlyModule = [CommonModule] as const;
