import { type InsuranceInformation, typedInsuranceFields } from '../../api/portal/insurance';

const enteredFields = [...typedInsuranceFields, 'subscriberRelation', 'frontPhotoId', 'backPhotoId'] as const;
/** What the practice may have filled in where the patient has entered nothing. */
const filledInFields: readonly string[] = ['insuranceGroupNumber', 'subscriberRelation'];

/** Whether the practice's answer holds all that the patient has entered in the saved insurances, and no other ones. */
export function holdsInsurances(
  answer: readonly InsuranceInformation[] | undefined,
  saved: readonly InsuranceInformation[],
): boolean {
  const isHeld = (insurance: InsuranceInformation, at: number) =>
    enteredFields.every(
      (name) =>
        (insurance[name] ?? '') === (answer?.[at]?.[name] ?? '') ||
        (insurance[name] === null && filledInFields.includes(name)),
    );
  return saved.length === answer?.length && saved.every(isHeld);
}
