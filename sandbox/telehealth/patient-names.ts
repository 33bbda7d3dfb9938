import type { TelehealthPatient } from '../../src/app/api/telehealth/session.ts';
import { state } from '../state.ts';

/** How a patient is called in a visit. */
export function namesOf(patientUid: string) {
  const account = state.users.flatMap(({ accounts }) => accounts).find((one) => one.patientUid === patientUid);
  const { patientRid = 0, firstName = '', lastName = '', preferredName = firstName } = account ?? {};
  const name = { preferredName, fullNamePreferred: `${preferredName} ${lastName}` };
  return { patientRid, name } satisfies TelehealthPatient;
}
