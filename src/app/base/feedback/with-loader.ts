import { defer, finalize, type MonoTypeOperatorFunction } from 'rxjs';
import { loader } from './loader-service';

/** Shows the loading overlay while the stream runs, and takes it away however the stream ends. */
export function withLoader<T>(text = ''): MonoTypeOperatorFunction<T> {
  return (source) =>
    defer(() => {
      loader.present(text).subscribe({ error: () => undefined }); // no overlay is no reason to stop the work
      return source.pipe(finalize(() => void loader.dismiss()));
    });
}
