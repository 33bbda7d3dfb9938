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
import { UserContextService } from './user-context-service';

/** Reads the patient's record, and saves changed parts of it with the name of the screen that changed them. */
@Injectable({ providedIn: 'root' })
export class PatientDetailsService {
  private readonly api = inject(PortalPatientDetailsApi);
  private readonly apiV2 = inject(PortalV2PatientDetailsApi);
  private readonly userContext = inject(UserContextService);
  /** @uncalled */
  readonly patientUid$ = this.userContext.patientUid$;

  /** Leaves out parts that the record lacks: services send null for them. */
  get(): Observable<PatientDemographics> {
    return this.userContext
      .forPatient((uid) => this.apiV2.v2PatientsPatientUidGet(uid))
      .pipe(
        filter(Boolean),
        throwIfEmpty(() => new NotFoundError()),
        map((record) => Object.fromEntries(Object.entries(record).filter(([, part]) => part !== null))),
      );
  }

  updatePersonalDetails(details: PersonalDetails, updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save((uid) => this.api.v1PatientsPatientUidPersonalDetailsPut(uid, { ...details, updatedLocation }));
  }

  updateEmailAddresses(emails: readonly PatientEmail[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save((uid) => this.api.v1PatientsPatientUidEmailsPut(uid, listFrom(emails, updatedLocation)));
  }

  updateAddresses(addresses: readonly PatientAddress[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save((uid) => this.api.v1PatientsPatientUidAddressesPut(uid, listFrom(addresses, updatedLocation)));
  }

  updateEmergencyContacts(contact: EmergencyContact, updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save((uid) => this.api.v1PatientsPatientUidEmergencyContactsPut(uid, { ...contact, updatedLocation }));
  }

  updatePhoneNumers(telecoms: readonly PatientTelecom[], updatedLocation: UpdatedLocationEnum): Observable<null> {
    const filled = telecoms.filter(({ phone }) => phone);
    return this.save((uid) => this.api.v1PatientsPatientUidTelecomsPut(uid, listFrom(filled, updatedLocation)));
  }

  updatePreferences(preferences: PatientPreferences, updatedLocation: UpdatedLocationEnum): Observable<null> {
    return this.save((uid) => this.api.v1PatientsPatientUidPreferencesPut(uid, { ...preferences, updatedLocation }));
  }

  updateInsurances(
    { insurances }: Required<Pick<PatientDemographics, 'insurances'>>,
    updatedLocation: UpdatedLocationEnum,
  ): Observable<null> {
    return this.save((uid) => this.apiV2.v2PatientsPatientUidInsurancesPut(uid, listFrom(insurances, updatedLocation)));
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
    return this.save((uid) => this.apiV2.v2PatientsPatientUidOnboardingCompletePost(uid, { recaptchaToken }));
  }

  private save(send: (patientUid: string) => Observable<unknown>): Observable<null> {
    return this.userContext.forPatient(send).pipe(map(() => null));
  }
}

function listFrom<T extends object>(
  entries: readonly T[],
  updatedLocation: UpdatedLocationEnum,
): { data: (T & { updatedLocation: UpdatedLocationEnum })[] } {
  return { data: entries.map((entry) => ({ ...entry, updatedLocation })) };
}
