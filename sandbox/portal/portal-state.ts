import type { ClientLogRecord } from '../../src/app/api/portal/client-log-record.ts';
import type { FeatureToggle } from '../../src/app/api/portal/feature-flags.ts';
import type { FeedbackCreateRequest, FeedbackUpdateRequest } from '../../src/app/api/portal/feedback.ts';
import type { PatientDemographics } from '../../src/app/api/portal/patient-demographics.ts';
import type { CompatibilityInfo } from '../../src/app/api/portal/version-document.ts';
import type { InsurancePhotoUpload } from '../../src/app/api/portal-v2/insurance-photo.ts';
import { type Account, firstTerms, newPatients, newPractices, newUsers, type PortalUser } from '../people.ts';
import { newBilling } from './billing-accounts.ts';
import { newChartDocuments, newClinicalForms } from './clinical-form-list.ts';
import { newDocuments } from './document-list.ts';
import { cardsOfFullRecord } from './full-record.ts';
import { newInsuranceCompanies } from './insurance-companies.ts';

/** A patient's feedback, which the app sends in two steps. */
export type Feedback = FeedbackCreateRequest & Partial<FeedbackUpdateRequest>;

/** A photo of one side of an insurance card. */
export interface CardPhoto {
  readonly id: string;
  readonly patientUid: string;
  readonly side: InsurancePhotoUpload['type'];
  readonly extension: string;
  readonly picture: Buffer;
}

/** An email that the practice would have sent; the sandbox's own page shows it. */
export interface Mail {
  readonly to: string;
  readonly subject: string;
  readonly text: string;
  /** The same link for the app on a phone and in a browser. */
  readonly links?: { readonly phone: string; readonly browser: string };
}

/** What goes wrong with a payment. In all cases but "refused" the money is taken. */
export type PaymentTrouble = 'refused' | 'no answer' | 'error 500' | 'no receipt';

export function newPortalState() {
  const users = newUsers();
  const versions: CompatibilityInfo = {
    ios: { latest: '1.1.0', minimumSupported: '1.0.0' },
    android: { latest: '1.1.0', minimumSupported: '1.0.0' },
    minimumBrowserOSVersion: { minimumSupported: '15.0', browser: 'Safari' },
  };
  return {
    users,
    practices: newPractices(),
    patients: newPatients(users),
    billing: newBilling(),
    /** Concerns every payment from now on. */
    paymentTrouble: null as PaymentTrouble | null,
    /** Each opens the card processor's form once. */
    transactionTokens: new Set<string>(),
    /** The web portal's pages don't tell the app that they have opened. */
    arePortalPagesSilent: false,
    documents: newDocuments(),
    insuranceCompanies: newInsuranceCompanies(),
    cardPhotos: [...cardsOfFullRecord] as CardPhoto[],
    /** Saving this part of anybody's record answers 500. */
    failingPart: null as keyof PatientDemographics | null,
    clinicalForms: newClinicalForms(),
    chartDocuments: newChartDocuments(),
    /** Patients who are signed in on the older web portal, by the key of their session there. */
    portalSessions: new Map<string, string>(),
    feedback: [] as Feedback[],
    /** Whether patients may give feedback; a feature flag must allow it, too. */
    wantsFeedback: true,
    versions,
    mails: [] as Mail[],
    logs: [] as ClientLogRecord[],
    termsUid: firstTerms,
    /** Keys of mailed sign-in links that nobody has used yet. */
    linkKeys: new Map<string, PortalUser>(),
    /** Keys of mailed links to a new password, until one is used. */
    resetKeys: new Map<string, PortalUser>(),
    /** How many wrong access codes a device has tried, by device id. */
    wrongCodes: new Map<string, number>(),
    emailCodes: [] as { email: string; code: string; expires: number }[],
    featureFlags: {
      PRCopayFeatureFlag: { autoCopay: { enableForEveryone: true, clientRids: [] } },
    } as Record<string, Record<string, FeatureToggle>>,
    refreshTokens: new Map<string, { user: PortalUser; account: Account }>(),
    /** Access tokens from before this moment are refused (milliseconds since 1970). */
    tokensValidFrom: 0,
  };
}
