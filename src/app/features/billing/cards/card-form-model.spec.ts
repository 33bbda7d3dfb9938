/*
 * Tests the card form without a screen: the tests set controls as a patient would and read back
 * the model, the proposed name or the validity. The cases cover naming a card, choosing whose
 * billing details fill the fields, adapting recorded addresses, locking a card on file and the
 * checks of single fields. The sample people differ in their first names, so that name shows which
 * source filled the form.
 */
import type { PaymentCardDto } from '../../../api/portal/card';
import { emptyGuid } from '../../../base/helpers/guid';
import { BillingInformationSource } from './billing-information-source';
import { CardFormModel } from './card-form-model';

const patient = {
  firstName: 'Maya',
  lastName: 'Doe',
  address: '1 Elm St',
  city: 'Salem',
  state: 'OR',
  zipCode: '97301',
};
const guarantor = { ...patient, firstName: 'Rosa' };
/**
 * Complete and valid, so in the tests of single fields only the field under test decides whether
 * the form is valid.
 */
const onFile: PaymentCardDto = {
  id: 'card-1',
  patientRid: 7,
  label: 'Blue card',
  token: 'token-1',
  expirationDate: '1128',
  last4Digits: '4242',
  billingDetails: { ...patient, firstName: 'Minh', email: null },
  includeInPortal: true,
  selectedForAutoCopayPlan: true,
};
const entered = { token: 'token-2', last4Digits: '1881', expirationDate: '1128' };

describe('CardFormModel', () => {
  // The date stands at 15 March 2025, which keeps the expiry cases stable. Only `Date` is faked;
  // timers run as usual.
  beforeEach(() => {
    vi.useFakeTimers({ now: new Date(2025, 2, 15), toFake: ['Date'] });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  // Before the entry, the empty token alone keeps the form from being valid. The name then joins
  // the patient's last name and the card's last digits.
  it('is complete once a new card was entered, and proposes a name for it', () => {
    const form = new CardFormModel({ id: emptyGuid }, patient, guarantor, true);
    expect(form.isValid()).toBe(false);
    form.setCardDetails(entered);
    expect(form.isValid()).toBe(true);
    expect(form.getModel()).toMatchObject({ ...entered, label: 'Doe - 1881', billingDetails: patient });
    expect(form.getModel().billingDetails).not.toHaveProperty('source');
  });

  // Null and "New Card" count as no name and are replaced. An empty text means a deleted name and
  // stays, as does a name of the patient's own.
  it.each([
    [null, 'Doe - 1881'],
    ['New Card', 'Doe - 1881'],
    ['', ''],
    ['Mine', 'Mine'],
  ])('makes of the name %j after the entry %j', (label, expected) => {
    const form = new CardFormModel({}, patient, null, true);
    form.controls.label.setValue(label);
    form.setCardDetails(entered);
    expect(form.controls.label.value).toBe(expected);
  });

  // The ending " - 1881" takes 7 of the 30 characters and leaves 23. The first name loses its 24th
  // letter. The second is cut just after a blank, which is trimmed, so 22 characters remain.
  it.each([
    ['Wolfeschlegelsteinhausen', 'Wolfeschlegelsteinhause - 1881'],
    ['Villanueva y los Reyes Soto', 'Villanueva y los Reyes - 1881'],
  ])('cuts the last name %s in the name of a card: %s', (lastName, expected) => {
    const form = new CardFormModel({}, { ...patient, lastName }, null, true);
    form.setCardDetails(entered);
    expect(form.controls.label).toMatchObject({ value: expected, valid: true });
  });

  // A proposed name follows the new card, also in a form built from the first one's model. "Mine -
  // 1881" ends like a proposal but was typed, so it stays while that form is open.
  it.each([
    [null, 'open', 'Roe - 1111'],
    [null, 'opened again', 'Roe - 1111'],
    ['Mine - 1881', 'open', 'Mine - 1881'],
    ['Mine', 'opened again', 'Mine'],
    ['', 'open', ''],
  ])(
    'with %j typed as the name, another card entered in the form that is %s is called %j',
    (typed, state, expected) => {
      const first = new CardFormModel({}, patient, null, true);
      first.setCardDetails(entered);
      // `setValue` from code leaves a control pristine, and the form takes a pristine name with
      // the right ending for its own proposal.
      if (typed !== null) {
        first.controls.label.setValue(typed);
        first.controls.label.markAsDirty(); // as typing does
      }
      const form = state === 'open' ? first : new CardFormModel(first.getModel(), patient, null, true);
      form.controls.billingDetails.lastName.setValue('Roe');
      form.setCardDetails({ ...entered, last4Digits: '1111' });
      expect(form.controls.label.value).toBe(expected);
    },
  );

  it('treats a preferred name of blanks as none', () => {
    const form = new CardFormModel(onFile, null, null, true, true);
    form.controls.billingDetails.preferredName.setValue('  ');
    expect(form.getModel().billingDetails).toMatchObject({ ...onFile.billingDetails, preferredName: '' });
  });

  // The steps build on each other. The guarantor is chosen before any details exist, so the name
  // is null until they arrive. In the end, new guarantor details leave "Maya" in place, because
  // the patient is the chosen source by then.
  it('fills the billing details from where the patient wants them', () => {
    const form = new CardFormModel(onFile, patient, null, true, true);
    const { source, firstName } = form.controls.billingDetails;
    const nameFrom = (choice: BillingInformationSource) => {
      source.setValue(choice);
      return firstName.value;
    };
    expect(firstName.value).toBe('Minh');
    expect(nameFrom(BillingInformationSource.new)).toBe('');
    expect(nameFrom(BillingInformationSource.guarantor)).toBeNull();
    form.updateBillingDetails(guarantor, BillingInformationSource.guarantor);
    expect(firstName.value).toBe('Rosa');
    expect(nameFrom(BillingInformationSource.patient)).toBe('Maya');
    form.updateBillingDetails(onFile.billingDetails, BillingInformationSource.guarantor);
    expect(firstName.value).toBe('Maya');
  });

  it.each([
    ['zipCode', 'K1A0B1', 'K1A 0B1'],
    ['zipCode', 'k1a-0b1', 'k1a 0b1'],
    ['zipCode', '97301-1234', '97301'],
    ['zipCode', '97301 1234', '97301'],
    ['zipCode', '97301 ', '97301'],
    ['city', 'Cañon City', 'Canon City'],
    ['city', 'St. Mary’s', "St. Mary's"],
    ['city', 'Salem,OR', 'Salem OR'],
    ['city', 'Đà Lạt', 'Da Lat'],
    ['address', '12–14 Elm & Oak, #4', '12-14 Elm Oak, #4'],
    ['address', '12½ Đặng Văn đê', '12 1/2 Dang Van de'],
  ] as const)('writes the %s %s on record as the field takes it', (name, onRecord, shown) => {
    const form = new CardFormModel({}, { ...patient, [name]: onRecord }, null, true);
    expect(form.controls.billingDetails[name]).toMatchObject({ value: shown, valid: true });
  });

  // `getModel` returns the whole card even while the form is disabled. Locking the form again
  // brings back "Minh" in place of the unsaved "Ann".
  it('keeps a card on file closed until it may be changed, and takes changes back', () => {
    const form = new CardFormModel(onFile, patient, guarantor, false);
    expect(form.formGroup.disabled).toBe(true);
    expect(form.getModel()).toMatchObject(onFile);
    form.toggleSavedCardEdits(true);
    expect(form.isValid()).toBe(true);
    form.controls.billingDetails.firstName.setValue('Ann');
    form.toggleSavedCardEdits(false);
    expect(form.formGroup.disabled).toBe(true);
    expect(form.firstName).toBe('Minh');
  });

  // "0325" passes on 15 March 2025 because a card lasts to the end of its month, while "0225" has
  // run out. An empty city is fine, an empty address or zip code isn't.
  it.each([
    ['expirationDate', ['0325', '0330', '1299'], ['0225', '325', 'ab25', '']],
    ['billingDetails.zipCode', ['12345', 'K1A 0B1', 'k1a 0b1'], ['K1A0B1', '1234', '12345-6789', '']],
    ['billingDetails.address', ["O'Hara St. #4, 1/2 B-C"], ['Elm & Oak', '']],
    ['billingDetails.city', ["Coeur d'Alene", 'St. Louis-Park', ''], ['Salem (OR)']],
  ])('checks %s', (path, good, bad) => {
    const form = new CardFormModel(onFile, null, null, true, true);
    const passes = (value: string) => {
      form.formGroup.get(path)?.setValue(value);
      return form.isValid();
    };
    // Comparing lists instead of booleans makes a failed test name the values that went wrong.
    expect(good.filter((value) => !passes(value))).toEqual([]);
    expect(bad.filter(passes)).toEqual([]);
  });
});
