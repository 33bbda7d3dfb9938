import { inject, Injectable } from '@angular/core';
import { concat, EMPTY, filter, last, map, type Observable, throwIfEmpty } from 'rxjs';
import { UpdatedLocationEnum } from '../../api/portal/demographics-enums';
import type {
  EmergencyContact,
  PatientAddress,
  PatientDemographics,
  PatientEmail,
  PatientPreferences,
  PatientTelecom,
  PersonalDetails,
} from '../../api/portal/patient-demographics';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { NotFoundError } from '../../base/errors/errors';
import { isEmptyOrBlank } from '../../base/helpers/emptiness';
import { RecentChanges } from '../requests/recent-changes';
import { holdsInsurances } from './holds-insurances';
import { UntilSignOut } from './until-sign-out';
import { UserContextService } from './user-context-service';

/**
 * Reads the patient's record, and saves changed parts of it with the name of the screen that changed them. What was just
 * saved stands in for the answers of a practice that hears of it late.
 */
@Injectable({ providedIn: 'root' })
export class PatientDetailsService {
  private readonly api = inject(PortalPatientDetailsApi);
  private readonly apiV2 = inject(PortalV2PatientDetailsApi);
  private readonly recent = inject(RecentChanges);
  private readonly userContext = inject(UserContextService);
  /** @uncalled */
  readonly patientUid$ = this.userContext.patientUid$;

  /** The photos of insurance cards that were uploaded since the sign-in, and that no save has named yet. */
  readonly draftPhotoIds = new UntilSignOut((): readonly string[] => []);

  /** Leaves out what no form needs to know of: missing parts, rows without an entry, blanks around texts. */
  get(): Observable<PatientDemographics> {
    return this.userContext
      .forPatient((uid) => this.apiV2.v2PatientsPatientUidGet(uid))
      .pipe(
        filter(Boolean),
        throwIfEmpty(() => new NotFoundError()),
        map((record) => JSON.stringify(this.withChanges(record))),
        map((text) => withoutNulls(JSON.parse(text, withoutBlanks) as PatientDemographics)),
      );
  }

  updatePersonalDetails(personalDetails: PersonalDetails, updatedLocation: UpdatedLocationEnum): Observable<null> {
    const body = { ...personalDetails, updatedLocation };
    return this.save({ personalDetails }, this.api.v1PatientsPatientUidPersonalDetailsPut, body);
  }

  updateEmailAddresses(emails: readonly PatientEmail[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save({ emails }, this.api.v1PatientsPatientUidEmailsPut, listFrom(emails, updatedLocation));
  }

  updateAddresses(addresses: readonly PatientAddress[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save({ addresses }, this.api.v1PatientsPatientUidAddressesPut, listFrom(addresses, updatedLocation));
  }

  updateEmergencyContacts(emergencyContact: EmergencyContact, updatedLocation: UpdatedLocationEnum): Observable<null> {
    const body = { ...emergencyContact, updatedLocation };
    return this.save({ emergencyContact }, this.api.v1PatientsPatientUidEmergencyContactsPut, body);
  }

  updatePhoneNumers(all: readonly PatientTelecom[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    const telecoms = all.filter(({ phone }) => phone);
    return this.save({ telecoms }, this.api.v1PatientsPatientUidTelecomsPut, listFrom(telecoms, updatedLocation));
  }

  updatePreferences(preferences: PatientPreferences, updatedLocation: UpdatedLocationEnum): Observable<null> {
    const body = { ...preferences, updatedLocation };
    return this.save({ preferences }, this.api.v1PatientsPatientUidPreferencesPut, body);
  }

  updateInsurances(
    { insurances }: Required<Pick<PatientDemographics, 'insurances'>>,
    updatedLocation: UpdatedLocationEnum,
  ): Observable<null> {
    const photoIds = insurances.flatMap(({ frontPhotoId, backPhotoId }) => [frontPhotoId, backPhotoId]);
    this.draftPhotoIds.next(this.draftPhotoIds.value.filter((id) => !photoIds.includes(id)));
    const body = listFrom(insurances, updatedLocation);
    return this.save({ insurances }, this.apiV2.v2PatientsPatientUidInsurancesPut, body);
  }

  /** Saves the given parts one after another, until one fails. */
  updateContactInformation({
    addresses,
    emergencyContact,
    telecoms,
    preferences,
  }: PatientDemographics): Observable<null> {
    const { ContactInformation } = UpdatedLocationEnum;
    return concat(
      addresses ? this.updateAddresses(addresses, ContactInformation) : EMPTY,
      emergencyContact ? this.updateEmergencyContacts(emergencyContact, ContactInformation) : EMPTY,
      telecoms ? this.updatePhoneNumers(telecoms, ContactInformation) : EMPTY,
      preferences ? this.updatePreferences(preferences, ContactInformation) : EMPTY,
    ).pipe(last(null, null));
  }

  updateOnboardingComplete(recaptchaToken: string): Observable<null> {
    return this.save({}, this.apiV2.v2PatientsPatientUidOnboardingCompletePost, { recaptchaToken });
  }

  /** Puts what was just saved in place of a late answer. */
  private withChanges(record: PatientDemographics): PatientDemographics {
    const { insurances, ...parts } = this.recent.of<PatientDemographics>('record');
    const isLate = insurances && !holdsInsurances(record.insurances, insurances);
    return { ...record, ...parts, ...(isLate && { insurances }) };
  }

  /** Sends what changes a part of the record, and keeps that part in mind. */
  private save<Body>(
    part: Partial<Record<keyof PatientDemographics, unknown>>,
    send: (patientUid: string, body: Body) => Observable<unknown>,
    body: Body,
  ): Observable<null> {
    return this.userContext
      .forPatient((patientUid) => send(patientUid, body))
      .pipe(
        this.recent.whenSaved(part, 'record'),
        map(() => null),
      );
  }
}

/** Texts that go back as they came: the practice looks for them in its list of companies, or in the record. */
const comparedTexts = ['insuranceName', 'phone', 'zipCode'];

/** A row needs one of these. A state alone is no address: practices fill in their own. */
const rowFields = ['address1', 'address2', 'city', 'zipCode', 'phone', 'emailAddress'];

export const hasEntry = (row: object) =>
  Object.entries(row).some(([name, value]) => rowFields.includes(name) && !isEmptyOrBlank(value));

/** Called by `JSON.parse` for each value, the innermost first. */
function withoutBlanks(name: string, value: unknown): unknown {
  if (typeof value === 'string') return comparedTexts.includes(name) && value.trim() ? value : value.trim();
  // Some records keep a number, which has lost its zeros in front: two at most, or else it is something shorter.
  if (name === 'ssn' && typeof value === 'number' && value >= 1e6) return String(value).padStart(9, '0');
  if (!Array.isArray(value) || !['addresses', 'emails', 'telecoms'].includes(name)) return value;
  const rows = value.filter(Boolean) as PatientAddress[];
  const filled = rows.filter(hasEntry);
  if (name !== 'addresses' || filled.some(({ type }) => !type || type === 'Home')) return filled;
  // Keeps an empty address for the home: the patient would type it over the office.
  const empty = rows.find((row) => !hasEntry(row));
  return empty ? [{ ...empty, type: 'Home' }, ...filled] : filled;
}

/** Services send null for parts that the record lacks. */
const withoutNulls = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null)) as Partial<T>;

function listFrom<T extends object>(
  entries: readonly T[],
  updatedLocation: UpdatedLocationEnum,
): { data: (T & { updatedLocation: UpdatedLocationEnum })[] } {
  return { data: entries.map((entry) => ({ ...entry, updatedLocation })) };
}
