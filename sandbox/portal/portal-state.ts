import type { InsurancePhotoUpload } from '../../src/app/api/portal-v2/insurance-photo.ts';
import type { ClientLogRecord } from '../../src/app/api/portal/client-log-record.ts';
import type { FeedbackCreateRequest, FeedbackUpdateRequest } from '../../src/app/api/portal/feedback.ts';
import type { FeatureToggle } from '../../src/app/api/portal/feature-flags.ts';
import type { PatientDemographics } from '../../src/app/api/portal/patient-demographics.ts';
import type { CompatibilityInfo } from '../../src/app/api/portal/version-document.ts';
import { type Account, firstTerms, newPatients, newPractices, newUsers, type PortalUser } from '../people.ts';
import { newBilling } from './billing-accounts.ts';
import { newChartDocuments, newClinicalForms } from './clinical-form-list.ts';
import { newDocuments } from './document-list.ts';
import { cardsOfFullRecord } from './full-record.ts';
import { newInsuranceCompanies } from './insurance-companies.ts';

/** What a patient has told; only the type is certain. */
export type Feedback = FeedbackCreateRequest & Partial<FeedbackUpdateRequest>;

/** One side of an insurance card. The practice keeps it once an insurance names it. */
export interface CardPhoto {
  readonly id: string;
  readonly patientUid: string;
  readonly side: InsurancePhotoUpload['type'];
  readonly extension: string;
  readonly picture: Buffer;
}

/** A message that the practice would have sent; the sandbox's own page shows it. */
export interface Mail {
  readonly to: string;
  readonly subject: string;
  readonly text: string;
  /** A link as the phone gets it, and as the browser opens it. */
  readonly links?: { readonly phone: string; readonly browser: string };
}

/** The card is refused; or the money is taken, and then something fails: the line, the service, or the receipt. */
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
    /** What goes wrong with every payment from now on. */
    paymentTrouble: null as PaymentTrouble | null,
    /** Each opens the card processor's form once. */
    transactionTokens: new Set<string>(),
    /** The web portal's pages don't tell that they have opened. */
    arePortalPagesSilent: false,
    documents: newDocuments(),
    insuranceCompanies: newInsuranceCompanies(),
    cardPhotos: [...cardsOfFullRecord] as CardPhoto[],
    /** Saving this part of anybody's record answers 500. */
    failingPart: null as keyof PatientDemographics | null,
    clinicalForms: newClinicalForms(),
    /** What the practice shares of a patient's chart. */
    chartDocuments: newChartDocuments(),
    /** Patients who are signed in on the older web portal, by the key of their session there. */
    portalSessions: new Map<string, string>(),
    feedback: [] as Feedback[],
    /** Asked only while the flags for it are on. */
    wantsFeedback: true,
    versions,
    mails: [] as Mail[],
    logs: [] as ClientLogRecord[],
    termsUid: firstTerms,
    /** Keys of mailed sign-in links that nobody has used yet. */
    linkKeys: new Map<string, PortalUser>(),
    /** Keys of mailed links to a new password, until one is used. */
    resetKeys: new Map<string, PortalUser>(),
    /** How often a device has tried an access code that nobody has. */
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
