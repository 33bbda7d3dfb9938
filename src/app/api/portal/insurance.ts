import type { RelationshipToInsuredEnum, UpdatedLocationEnum } from './demographics-enums';

export interface InsuranceInformation {
  /** A company of the practice's list, or a name that the patient typed. */
  insuranceName?: string | null;
  insuranceAddress1?: string | null;
  insuranceAddress2?: string | null;
  insuranceCity?: string | null;
  insuranceState?: string | null;
  insuranceZip?: string | null;
  insuranceZip4?: string | null;
  insuranceGroupNumber?: string | null;
  insuranceMemberId?: string | null;
  insuranceType?: string | null;
  /** 1 primary, 2 secondary, 3 tertiary. */
  insuranceOrder?: number | null;
  frontPhotoId?: string | null;
  backPhotoId?: string | null;
  acceptAssignment?: boolean | null;
  autoBill?: boolean | null;
  medicareAsNonPrimaryPayerType?: string | null;
  /** What the patient is to the person who holds the insurance. */
  subscriberRelation?: RelationshipToInsuredEnum | null;
  subscriberUid?: string | null;
  type?: string | null;
  usesCrossover?: boolean | null;
  updatedLocation?: UpdatedLocationEnum;

  // Added by the insurance form, and sent with what it saves:
  showAddressFields?: boolean | null;
  hasDeclinedInsurance?: boolean | null;
}

/** What a patient types, or takes over from the practice's list of companies. */
export const typedInsuranceFields = ['insuranceName', 'insuranceAddress1', 'insuranceAddress2', 'insuranceCity', 'insuranceState', 'insuranceZip', 'insuranceZip4', 'insuranceGroupNumber', 'insuranceMemberId'] as const;

export const InsuranceCompanyTypeEnum = {
  Commercial: 'Commercial',
  Medicare: 'Medicare',
  Medicaid: 'Medicaid',
  MedicaidMC: 'MedicaidMC',
  Other: 'Other',
} as const;
export type InsuranceCompanyTypeEnum = (typeof InsuranceCompanyTypeEnum)[keyof typeof InsuranceCompanyTypeEnum];

export interface InsuranceCompany {
  uid: string;
  name?: string | null;
  /** The whole address in one line. */
  address?: string | null;
  // Where claims go:
  address1?: string | null;
  address2?: string | null;
  city?: string | null;
  state?: string | null;
  zipCode?: string | null;
  zipPlus4?: string | null;
  type?: InsuranceCompanyTypeEnum | null;
  inactive: boolean;
  /** Whether patients may choose this company. */
  isDisplayInPortal: boolean;
}
