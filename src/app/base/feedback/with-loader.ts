import { defer, finalize, type MonoTypeOperatorFunction } from 'rxjs';
import { loader } from './loader-service';

/** Shows the loading overlay while the stream runs. */
export function withLoader<T>(text = ''): MonoTypeOperatorFunction<T> {
  return (source) =>
    defer(() => {
      loader.present(text).subscribe({ error: () => undefined }); // the stream runs even if the overlay can't open
      return source.pipe(finalize(() => void loader.dismiss()));
    });
}
