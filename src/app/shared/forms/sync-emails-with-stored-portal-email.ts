import { map, type Observable } from 'rxjs';
import type { PatientEmail } from '../../api/portal/patient-demographics';
import { StorageHelper } from '../../core/storage/storage-helper';

/** Puts the stored sign-in address into the record's list, where it may be out of date. */
export function syncEmailsWithStoredPortalEmail(
  storage: StorageHelper,
  emails: readonly PatientEmail[] | null | undefined,
): Observable<PatientEmail[]> {
  return storage.get(StorageHelper.portalUserEmailKey).pipe(
    map((emailAddress) => {
      const list = [...(emails ?? [])];
      if (!emailAddress) return list;
      const index = list.findIndex(({ type }) => type === 'Portal');
      if (index < 0) return [...list, { type: 'Portal', emailAddress }];
      return list.with(index, { ...list[index], type: 'Portal', emailAddress });
    }),
  );
}
