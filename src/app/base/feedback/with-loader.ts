import { defer, finalize, type MonoTypeOperatorFunction } from 'rxjs';
import { loader } from './loader-service';

/** Shows the loading overlay while the stream runs. */
export function withLoader<T>(text = ''): MonoTypeOperatorFunction<T> {
  return (source) =>
    defer(() => {
      loader.present(text).subscribe({ error: () => undefined }); // without the overlay the work goes on all the same
      return source.pipe(finalize(() => void loader.dismiss()));
    });
}
