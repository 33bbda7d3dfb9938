import { SharedModule } from './shared-module';
import { SharedPipesModule } from './shared-pipes-module';

/** For pages that show documents; the services for them are there app-wide. */
export const SharedDocumentsModule = [SharedModule, SharedPipesModule] as const;
