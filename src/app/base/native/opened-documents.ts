import { nativePort } from './native-port';

/** Where opened documents lie until the session ends. No other app can read this folder, and no backup takes it along. */
export const documentFolder = { path: '/ZUNA', directory: 'CACHE' } as const;
/** Where earlier versions of the app have left them. */
const formerFolder = { path: '/ZUNA', directory: 'DATA' } as const;

interface Folders {
  rmdir(options: { path: string; directory: string; recursive: boolean }): Promise<void>;
}

/** Deletes the opened documents. Nobody can wait for this, so it can't hold up a sign-out. */
export function deleteOpenedDocuments(): void {
  const folders = nativePort<Folders | null>('Filesystem', null);
  for (const folder of [documentFolder, formerFolder])
    folders?.rmdir({ ...folder, recursive: true }).catch(() => undefined); // fails if there is no such folder
}
