import { map, type Observable } from 'rxjs';
import type { PatientEmail } from '../../api/portal/patient-demographics';
import { StorageHelper } from '../../core/storage/storage-helper';

/** The device knows the address that the patient signs in with; the practice's record may be behind. */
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
