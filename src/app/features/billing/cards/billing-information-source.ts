import type { BillingDetailsDto } from '../../../api/portal/billing';

/** Whose billing details fill the form of a card. Not sent to any service. */
export const BillingInformationSource = { patient: 0, new: 1, guarantor: 2, creditCard: 3 } as const;
export type BillingInformationSource = (typeof BillingInformationSource)[keyof typeof BillingInformationSource];

export const emptyBillingDetails: BillingDetailsDto = {
  preferredName: '',
  firstName: '',
  lastName: '',
  address: '',
  address2: '',
  city: '',
  state: '',
  zipCode: '',
};

export interface BillingInformationSourceOption {
  /** A key of the dictionary. */
  readonly label: string;
  readonly value: BillingInformationSource;
  disabled: boolean;
}

/** A new list for each caller, which may change `disabled`. */
export function billingInformationSourceOptions(): BillingInformationSourceOption[] {
  const { patient, guarantor, new: blank, creditCard } = BillingInformationSource;
  return [
    { label: 'billing.PRIMARY_ADDRESS', value: patient, disabled: false },
    { label: 'billing.GUARANTOR_ADDRESS', value: guarantor, disabled: true },
    { label: 'billing.TYPE_NEW', value: blank, disabled: false },
    { label: 'billing.CARD_MANAGER_ENTRY', value: creditCard, disabled: true },
  ];
}

export function isGuarantorOption({ value }: Pick<BillingInformationSourceOption, 'value'>): boolean {
  return value === BillingInformationSource.guarantor;
}

export function isCreditCardOption({ value }: Pick<BillingInformationSourceOption, 'value'>): boolean {
  return value === BillingInformationSource.creditCard;
}
