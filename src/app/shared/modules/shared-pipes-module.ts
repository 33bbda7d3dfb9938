import { FileSizePipe } from '../helpers/file-size-pipe';
import { SearchFilterPipe } from '../helpers/search-filter-pipe';
import { WarningTitleMessagePipe } from '../helpers/warning-title-message-pipe';

/** Our formatters. */
export const SharedPipesModule = [FileSizePipe, SearchFilterPipe, WarningTitleMessagePipe] as const;
