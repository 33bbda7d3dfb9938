import { CardNumberPipe } from '../../base/helpers/card-number-pipe';
import { ExpirationDatePipe } from '../../base/helpers/expiration-date-pipe';
import { FileSizePipe } from '../../base/helpers/file-size-pipe';
import { SearchFilterPipe } from '../../base/helpers/search-filter-pipe';
import { WarningTitleMessagePipe } from '../../base/helpers/warning-title-message-pipe';

/** Our formatters. */
export const SharedPipesModule = [
  CardNumberPipe,
  ExpirationDatePipe,
  FileSizePipe,
  SearchFilterPipe,
  WarningTitleMessagePipe,
] as const;
