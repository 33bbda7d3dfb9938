import { CommonOnlyModule } from './common-only-module';

/** For pages that share our services; those are there app-wide, so it only brings the framework's own parts. */
export const SharedProvidersModule = [CommonOnlyModule] as const;
