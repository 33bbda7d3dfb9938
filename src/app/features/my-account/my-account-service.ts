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
import { JwtHelper } from '../../core/session/jwt-helper';
import { PatientDetailsService } from '../../core/session/patient-details-service';
import { Persona } from '../../core/session/persona';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { SignOut } from '../../core/session/sign-out';
import { UserContextService } from '../../core/session/user-context-service';
import { StorageHelper } from '../../core/storage/storage-helper';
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

/** Which sections can be saved as they are; missing until a section has said so. */
export interface MyAccountFormStatus {
  readonly isPersonalDetailsFormValid?: boolean;
  readonly isContactInformationFormValid?: boolean;
  readonly isInsurancesFormValid?: boolean;
  readonly isEmailAddressesFormValid?: boolean;
}

/**
 * The patient's record while it is being edited. The screen asks for a save or for changes, the sections answer with
 * what their forms hold. Requests reach the sections at once: after `triggerCheckDirty`, `isDirty` knows everything.
 */
@Injectable({ providedIn: 'root' })
export class MyAccountService {
  private readonly configItems = inject(PortalConfigItemsApi);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);

  /** The record with everything that was saved, or tried to be. */
  account: PatientDemographics = {};
  /** What the sections held when the last load had filled them, with what was saved since. */
  originalData: PatientDemographics = {};
  /** The same with what the sections hold now. */
  modifiedData: PatientDemographics = {};
  isEmailVerified = false;
  myAccountFormStatus: MyAccountFormStatus = {};
  /** What the practice has, as far as this phone knows: shown again to who discards changes without a connection. */
  private storedRecord: PatientDemographics = {};
  /** Parts whose last save has failed: some of it may have reached the practice all the same. */
  private readonly uncertainParts = new Set<MyAccountSaveSectionEnum>();

  private readonly record$ = new BehaviorSubject<PatientDemographics>({});
  private readonly geography$ = new BehaviorSubject<GeographyData>({});
  private readonly saveRequests$ = new Subject<MyAccountSaveSectionEnum>();
  private readonly saveResults$ = new Subject<boolean>();
  private readonly dirtyChecks$ = new Subject<void>();
  private readonly formStatus$ = new Subject<MyAccountFormStatus>();

  /** A new address to sign in with, which the practice has by then. */
  readonly verifiedEmail$ = inject(PortalEmailService).emailVerified$.pipe(
    filter(Boolean),
    switchMap(() => this.storage.get(StorageHelper.portalUserEmailKey)),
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

  /** Answers once, when the sections have got the record. */
  load(): Observable<true> {
    return forkJoin({
      record: this.patientDetails.get(),
      practice: this.practiceConfig.practiceConfigCache$(),
      token: this.storage.get(StorageHelper.tokenKey),
    }).pipe(
      switchMap(({ record, practice, token }) => {
        const portalEmail = JwtHelper.getPortalUserEmail(token) ?? '';
        const isPatient = JwtHelper.getUserPersonaFromType(token) === Persona.Patient;
        const geography$ = this.userContext.forPatient((patientUid) =>
          this.configItems.v1PatientsPatientUidConfigItemsGeographyGet(patientUid, !practice.allowCanadianAddresses),
        );
        return forkJoin([
          this.storage.store(StorageHelper.portalUserEmailKey, portalEmail),
          this.storage.store(StorageHelper.isEmailVerifiedKey, true),
        ]).pipe(
          // Who acts for a patient signs in with an address that the patient's record doesn't hold.
          map(() => (isPatient ? record : withPortalEmail(record, portalEmail))),
          switchMap((full) => forkJoin([this.syncAccountDataWithStoredPortalEmail(full), geography$])),
        );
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

  /** Forgets at once what was typed, and asks the practice for the record; without a connection it is the last one. */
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

  /** The part whose section is to save it. */
  onSaveTapped(): Observable<MyAccountSaveSectionEnum> {
    return this.saveRequests$;
  }

  triggerSave(part: MyAccountSaveSectionEnum): void {
    this.saveRequests$.next(part);
  }

  /** True once a section is saved; false when that failed, or when the section itself refused. */
  saveResultChanges(): Subject<boolean> {
    return this.saveResults$;
  }

  /** Each section says what it holds. */
  onCheckDirty(): Observable<void> {
    return this.dirtyChecks$;
  }

  triggerCheckDirty(): void {
    this.dirtyChecks$.next();
  }

  /** Answers the record as it will be, and sends the part meanwhile. */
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

  /** What a section holds now. */
  saveModified(part?: PatientDemographics): void {
    if (part) this.modifiedData = withPart(this.modifiedData, part);
  }

  /**
   * What a section holds right after it was saved or filled with a loaded record. Forms give missing fields a value and
   * write others in their own way: none of that is a change of the patient's.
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

  getMyAccountFormStatus(): Observable<MyAccountFormStatus> {
    return this.formStatus$;
  }

  setMyAccountFormStatus(status: MyAccountFormStatus): void {
    this.myAccountFormStatus = { ...this.myAccountFormStatus, ...status };
    this.formStatus$.next(this.myAccountFormStatus);
  }

  syncAccountDataWithStoredPortalEmail(record: PatientDemographics): Observable<PatientDemographics> {
    return forkJoin({
      emails: syncEmailsWithStoredPortalEmail(this.storage, record.emails),
      isEmailVerified: this.storage.get(StorageHelper.isEmailVerifiedKey),
    }).pipe(
      map(({ emails, isEmailVerified }) => {
        this.isEmailVerified = isEmailVerified ?? false;
        return { ...record, emails };
      }),
    );
  }

  /** For a page that is left with changes that nobody wanted to keep. */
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

  /** The next patient on this phone may be somebody else. */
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
    const record = account as Required<PatientDemographics>; // a section always names its own part
    switch (target) {
      case MyAccountSaveSectionEnum.PersonalDetails:
        return this.patientDetails.updatePersonalDetails(record.personalDetails, PersonalInformation);
      case MyAccountSaveSectionEnum.EmailAddresses: {
        const others = record.emails.filter(({ type }) => type !== 'Portal'); // verifying has saved that one
        return this.patientDetails.updateEmailAddresses(others, ContactInformation);
      }
      case MyAccountSaveSectionEnum.ContactInformation:
        return this.patientDetails.updateContactInformation(record);
      case MyAccountSaveSectionEnum.Insurances:
        return this.patientDetails.updateInsurances(record, MyAccount);
    }
  }
}

function withPortalEmail(record: PatientDemographics, emailAddress: string): PatientDemographics {
  const others = (record.emails ?? []).filter(({ type }) => type !== 'Portal');
  return { ...record, emails: [{ type: 'Portal', emailAddress }, ...others] };
}
