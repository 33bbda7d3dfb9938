import { inject, Injectable } from '@angular/core';
import {
  BehaviorSubject,
  defer,
  filter,
  forkJoin,
  map,
  type Observable,
  Subject,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import { UpdatedLocationEnum } from '../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../api/portal/patient-demographics';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import type { GeographyData } from '../../api/portal/practice-configuration';
import { tellFailure } from '../../base/feedback/tell-failure';
import { PatientDetailsService } from '../../core/session/patient-details-service';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { SignOut } from '../../core/session/sign-out';
import { UserContextService } from '../../core/session/user-context-service';
import { StorageHelper } from '../../core/storage/storage-helper';
import { JwtHelper } from '../../core/token/jwt-helper';
import { Persona } from '../../core/token/persona';
import { PortalEmailService } from '../../shared/email/portal-email-service';
import { syncEmailsWithStoredPortalEmail } from '../../shared/forms/sync-emails-with-stored-portal-email';
import { withAnswers } from '../../shared/record/with-answers';
import { hasSameData, withPart } from './account-data';

/** The part of the record that a save sends. */
export const MyAccountSaveSectionEnum = {
  PersonalDetails: 'PersonalDetails',
  EmailAddresses: 'EmailAddresses',
  ContactInformation: 'ContactInformation',
  Insurances: 'Insurances',
} as const;
export type MyAccountSaveSectionEnum = (typeof MyAccountSaveSectionEnum)[keyof typeof MyAccountSaveSectionEnum];

const fieldsOfPart: Record<MyAccountSaveSectionEnum, readonly (keyof PatientDemographics)[]> = {
  PersonalDetails: ['personalDetails'],
  EmailAddresses: ['emails'],
  ContactInformation: ['addresses', 'telecoms', 'emergencyContact', 'preferences'],
  Insurances: ['insurances'],
};

/** Which sections are valid; undefined until a section has reported it. */
export interface MyAccountFormStatus {
  readonly isPersonalDetailsFormValid?: boolean;
  readonly isContactInformationFormValid?: boolean;
  readonly isInsurancesFormValid?: boolean;
  readonly isEmailAddressesFormValid?: boolean;
}

/**
 * The patient's record while it is being edited. On `triggerSave` and `triggerCheckDirty` the sections pass on what
 * their forms hold, at once: right after `triggerCheckDirty`, `isDirty` is up to date.
 */
@Injectable({ providedIn: 'root' })
export class MyAccountService {
  private readonly configItems = inject(PortalConfigItemsApi);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);

  /** The record, with everything that the patient has saved or tried to save. */
  account: PatientDemographics = {};
  /** What the sections held after the last load or save. */
  originalData: PatientDemographics = {};
  /** What the sections held at the last `triggerCheckDirty`. */
  modifiedData: PatientDemographics = {};
  isEmailVerified = false;
  myAccountFormStatus: MyAccountFormStatus = {};
  /** What the practice has, as far as this phone knows. */
  private storedRecord: PatientDemographics = {};
  /** Parts whose last save has failed, though some of it may have reached the practice. */
  private readonly uncertainParts = new Set<MyAccountSaveSectionEnum>();

  private readonly record$ = new BehaviorSubject<PatientDemographics>({});
  private readonly geography$ = new BehaviorSubject<GeographyData>({});
  private readonly saveRequests$ = new Subject<MyAccountSaveSectionEnum>();
  private readonly saveResults$ = new Subject<boolean>();
  private readonly dirtyChecks$ = new Subject<void>();
  private readonly formStatus$ = new Subject<MyAccountFormStatus>();

  /** Emits a new sign-in address once it is verified, which also saves it. */
  readonly verifiedEmail$ = inject(PortalEmailService).emailVerified$.pipe(
    filter(Boolean),
    map(() => this.storage.read(StorageHelper.portalUserEmailKey)),
    filter(Boolean),
  );

  constructor() {
    this.signOut.begun$.subscribe(() => {
      this.forget();
    });
    this.verifiedEmail$.subscribe((emailAddress) => {
      this.isEmailVerified = true;
      this.storedRecord = withPortalEmail(this.storedRecord, emailAddress);
      this.account = withPortalEmail(this.account, emailAddress);
      this.originalData = withPortalEmail(this.originalData, emailAddress);
      this.modifiedData = withPortalEmail(this.modifiedData, emailAddress);
    });
  }

  /** Loads the record, and answers once the sections have it. */
  load(): Observable<true> {
    return forkJoin([this.patientDetails.get(), this.practiceConfig.practiceConfigCache$()]).pipe(
      switchMap(([record, practice]) => {
        const { token } = this.userContext;
        const portalEmail = JwtHelper.getPortalUserEmail(token) ?? '';
        const isPatient = JwtHelper.getUserPersonaFromType(token) === Persona.Patient;
        const geography$ = this.userContext.forPatient((patientUid) =>
          this.configItems.v1PatientsPatientUidConfigItemsGeographyGet(patientUid, !practice.allowCanadianAddresses),
        );
        this.storage.write(StorageHelper.portalUserEmailKey, portalEmail);
        this.storage.write(StorageHelper.isEmailVerifiedKey, true);
        // The record lacks the sign-in address of somebody who acts for the patient.
        const full = isPatient ? record : withPortalEmail(record, portalEmail);
        return forkJoin([this.syncAccountDataWithStoredPortalEmail(full), geography$]);
      }),
      takeUntil(this.signOut.begun$),
      tap(([record, geography]) => {
        this.storedRecord = record;
        this.uncertainParts.clear();
        this.publish();
        this.geography$.next(geography);
      }),
      map(() => true),
    );
  }

  /** Discards at once what was typed, then loads the record again. */
  deleteChanges(): Observable<true> {
    return defer(() => {
      this.publish();
      return this.load();
    });
  }

  dataChanges(): Observable<PatientDemographics> {
    return this.record$;
  }

  geographyDataChanged(): Observable<GeographyData> {
    return this.geography$;
  }

  /** Emits the part that its section has to save. */
  onSaveTapped(): Observable<MyAccountSaveSectionEnum> {
    return this.saveRequests$;
  }

  triggerSave(part: MyAccountSaveSectionEnum): void {
    this.saveRequests$.next(part);
  }

  /** Emits true when a section is saved; false when saving failed or the section refused it. */
  saveResultChanges(): Subject<boolean> {
    return this.saveResults$;
  }

  /** Emits when each section has to call `saveModified`. */
  onCheckDirty(): Observable<void> {
    return this.dirtyChecks$;
  }

  triggerCheckDirty(): void {
    this.dirtyChecks$.next();
  }

  /** Answers the changed record at once, while a part of it is being sent. */
  save(part: PatientDemographics, target: MyAccountSaveSectionEnum): PatientDemographics {
    const account = withAnswers(this.account, part);
    this.account = account;
    this.send(account, target)
      .pipe(takeUntil(this.signOut.begun$))
      .subscribe({
        next: () => {
          this.setReference(part);
          this.storedRecord = withAnswers(this.storedRecord, part);
          this.uncertainParts.delete(target);
          this.saveResults$.next(true);
        },
        error: (failure: unknown) => {
          tellFailure(failure);
          this.uncertainParts.add(target);
          this.saveResults$.next(false);
        },
      });
    return account;
  }

  /** Keeps a section's current data in `modifiedData`. */
  saveModified(part?: PatientDemographics): void {
    if (part) this.modifiedData = withPart(this.modifiedData, part);
  }

  /**
   * Keeps a section's data right after a load or a save, to compare later changes with: what forms fill in or write in
   * their own way is no change by the patient.
   */
  setReference(part?: PatientDemographics): void {
    this.originalData = { ...this.originalData, ...part };
    this.modifiedData = { ...this.modifiedData, ...part };
  }

  isDirty(): boolean {
    return Object.values(MyAccountSaveSectionEnum).some((part) => this.isPartDirty(part));
  }

  isPartDirty(part: MyAccountSaveSectionEnum): boolean {
    const pickPart = (record: PatientDemographics): PatientDemographics =>
      Object.fromEntries(fieldsOfPart[part].map((name) => [name, record[name]]));
    return this.uncertainParts.has(part) || !hasSameData(pickPart(this.modifiedData), pickPart(this.originalData));
  }

  /**
   * The fields of a part that the patient has changed: the practice may have changed the others meanwhile. All of them
   * after a save that has failed.
   */
  private changesOf(account: PatientDemographics, part: MyAccountSaveSectionEnum): PatientDemographics {
    const isChanged = (name: keyof PatientDemographics) =>
      this.uncertainParts.has(part) || !hasSameData({ [name]: account[name] }, { [name]: this.originalData[name] });
    return Object.fromEntries(fieldsOfPart[part].filter(isChanged).map((name) => [name, account[name]]));
  }

  getMyAccountFormStatus(): Observable<MyAccountFormStatus> {
    return this.formStatus$;
  }

  setMyAccountFormStatus(status: MyAccountFormStatus): void {
    this.myAccountFormStatus = { ...this.myAccountFormStatus, ...status };
    this.formStatus$.next(this.myAccountFormStatus);
  }

  syncAccountDataWithStoredPortalEmail(record: PatientDemographics): Observable<PatientDemographics> {
    return syncEmailsWithStoredPortalEmail(this.storage, record.emails).pipe(
      map((emails) => {
        this.isEmailVerified = this.storage.read(StorageHelper.isEmailVerifiedKey) ?? false;
        return { ...record, emails };
      }),
    );
  }

  /** Empties the forms when the patient leaves the page with unsaved changes. */
  reset(): void {
    this.record$.next({});
    this.geography$.next({});
  }

  private publish(): void {
    this.account = this.storedRecord;
    this.originalData = this.storedRecord;
    this.modifiedData = this.storedRecord;
    this.record$.next(this.storedRecord);
  }

  /** Drops everything at the sign-out. */
  private forget(): void {
    this.storedRecord = {};
    this.uncertainParts.clear();
    this.myAccountFormStatus = {};
    this.isEmailVerified = false;
    this.publish();
    this.geography$.next({});
  }

  private send(account: PatientDemographics, target: MyAccountSaveSectionEnum): Observable<null> {
    const { ContactInformation, MyAccount, PersonalInformation } = UpdatedLocationEnum;
    const record = account as Required<PatientDemographics>; // a section always fills in its own part
    switch (target) {
      case MyAccountSaveSectionEnum.PersonalDetails:
        return this.patientDetails.updatePersonalDetails(record.personalDetails, PersonalInformation);
      case MyAccountSaveSectionEnum.EmailAddresses: {
        // the sign-in address was saved when it was verified
        const others = record.emails.filter(({ type }) => type !== 'Portal');
        return this.patientDetails.updateEmailAddresses(others, ContactInformation);
      }
      case MyAccountSaveSectionEnum.ContactInformation:
        return this.patientDetails.updateContactInformation(this.changesOf(account, target));
      case MyAccountSaveSectionEnum.Insurances:
        return this.patientDetails.updateInsurances(record, MyAccount);
    }
  }
}

function withPortalEmail(record: PatientDemographics, emailAddress: string): PatientDemographics {
  const others = (record.emails ?? []).filter(({ type }) => type !== 'Portal');
  return { ...record, emails: [{ type: 'Portal', emailAddress }, ...others] };
}
