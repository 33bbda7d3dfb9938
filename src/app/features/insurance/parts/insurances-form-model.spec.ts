/*
 * Checks `InsurancesFormModel` without any component: which fields it judges, what `getModel`
 * saves, and when photos are asked for. The tests patch rows as the form would, and the model
 * reacts through its subscription to each row's changes. Much depends on the list of companies:
 * until `setInsuranceCompanies` is called, no address is shown, and invalid hidden fields are
 * disabled. Disabled fields have no errors and are missing from a row's `value`.
 */
import type { InsuranceCompany, InsuranceInformation } from '../../../api/portal/insurance';
import { ValidationErrorHandler } from '../../../shared/forms/validation-error-handler';
import { InsurancesFormModel } from './insurances-form-model';

const company = (name: string, more: Partial<InsuranceCompany> = {}): InsuranceCompany => ({
  uid: name,
  name,
  inactive: false,
  isDisplayInPortal: true,
  ...more,
});
const harbor: InsuranceInformation = {
  insuranceName: 'Harbor Mutual',
  insuranceMemberId: 'HM 1',
  insuranceState: 'CA',
};
const rowOf = (model: InsurancesFormModel, index = 0) => model.array.at(index);
/**
 * Gives the message the patient would see, or null. A disabled control has no errors, so null can
 * also mean that the field is hidden.
 */
const errorOf = (model: InsurancesFormModel, name: keyof ReturnType<typeof rowOf>['controls']) => {
  const { errors } = rowOf(model).controls[name];
  return errors && new ValidationErrorHandler().getMessage(errors);
};

it('starts with one blank insurance, which is saved when there is no other', () => {
  const model = new InsurancesFormModel();
  // A blank name disables everything but the name and the photos, so only these are saved, plus
  // the number that `getModel` adds.
  expect(model.getModel()).toEqual([{ insuranceName: null, frontPhotoId: null, backPhotoId: null, insuranceOrder: 1 }]);
  expect(model.formGroup.valid).toBe(true);
  model.setRequiredInsuranceInformation(true);
  expect([model.formGroup.valid, errorOf(model, 'insuranceName')]).toEqual([false, 'This field is required']);
  model.setRequiredInsuranceInformation(false);
  expect(model.formGroup.valid).toBe(true);
});

it.each([
  ['insuranceName', 'x'.repeat(41), 'Length must be less than or equal to 40 characters'],
  ['insuranceState', 'C', 'Length must be at least 2 characters'],
  ['insuranceZip', '94105-1234', 'Invalid format'],
  ['insuranceZip', '', null],
  ['insuranceZip4', '123', 'Invalid format'],
  ['insuranceZip4', '12345', null],
  ['insuranceMemberId', 'x'.repeat(21), 'Length must be less than or equal to 20 characters'],
] as const)('judges the %s "%s": %s', (field, value, text) => {
  const model = new InsurancesFormModel([{ ...harbor, [field]: value }]);
  // An empty list is not the same as none: it counts as loaded, so "Harbor Mutual" is unknown and
  // its address is shown. Otherwise the wrong ZIP would be disabled and show no error.
  model.setInsuranceCompanies([]); // shows the address
  expect(errorOf(model, field)).toBe(text);
});

it('asks somebody who pays for a patient what the patient is to them, once there is a company', () => {
  // "None" counts as no answer.
  const model = new InsurancesFormModel([{ ...harbor, subscriberRelation: 'None' }]);
  model.setSubscriberRelationRequirement(true);
  expect(errorOf(model, 'subscriberRelation')).toBe('Relationship to Patient is required');
  expect(model.formGroup.valid).toBe(false);
  // A name of spaces is blank, which disables the relation along with the other fields.
  rowOf(model).controls.insuranceName.setValue(' ');
  expect(model.formGroup.valid).toBe(true);
  rowOf(model).patchValue({ insuranceName: 'Harbor Mutual', subscriberRelation: 'Child' });
  expect(model.formGroup.valid).toBe(true);
});

it('lets nobody be held up by what isn’t shown', () => {
  const model = new InsurancesFormModel([{ insuranceName: 'Lakeside Fund', insuranceZip: '123' }]);
  const heard: string[] = [];
  model.formGroup.statusChanges.subscribe((status) => heard.push(status));
  // The ZIP is too short, but no list is loaded yet, so the address is hidden and the ZIP
  // disabled.
  expect(model.formGroup.valid).toBe(true);
  model.setInsuranceCompanies([company('Harbor Mutual')]);
  model.setInsuranceCompanies([company('Lakeside Fund')]);
  // One status for each list: the first lacks the company and shows the wrong ZIP, the second has
  // it and hides the ZIP again. The updates of single rows emit nothing, or there would be more.
  expect(heard).toEqual(['INVALID', 'VALID']);
  model.setInsuranceCompanies([company('Harbor Mutual')]);
  model.setSubscriberRelationRequirement(true);
  expect([errorOf(model, 'insuranceZip'), model.formGroup.valid]).toEqual(['Invalid format', false]);
  // Whoever pays without insurance is held up neither by the ZIP nor by the missing relation: both
  // are invalid, so both are disabled.
  rowOf(model).patchValue({ insuranceName: 'Self pay' });
  expect(model.formGroup.valid).toBe(true);
  expect(model.getModel()[0]).not.toHaveProperty('insuranceZip');
  expect(model.getModel()).toMatchObject([{ insuranceName: 'Self pay', hasDeclinedInsurance: true }]);

  rowOf(model).patchValue({ insuranceName: 'Harbor Mutual', insuranceZip: '94105-1234', subscriberRelation: 'Child' });
  expect(model.formGroup.valid).toBe(true);
  // Disabling doesn't last. Each change of the row enables the fields first, so the wrong ZIP,
  // still in its control, counts again as soon as the address is shown.
  rowOf(model).patchValue({ insuranceName: 'Lakeside Fund' });
  expect(errorOf(model, 'insuranceZip')).toBe('Invalid format');
  // Only invalid hidden fields are disabled; a valid ZIP is saved although nobody sees it.
  rowOf(model).patchValue({ insuranceName: 'Harbor Mutual', insuranceZip: '94105' });
  expect(model.getModel()).toMatchObject([{ insuranceZip: '94105' }]);
});

it('knows which companies need an address, and who pays without one', () => {
  const viewOf = (insuranceName: string) => {
    rowOf(model).patchValue({ insuranceName });
    // The raw value is needed because a blank name disables these two controls as well.
    const { showAddressFields, hasDeclinedInsurance } = rowOf(model).getRawValue();
    return [showAddressFields, hasDeclinedInsurance];
  };
  const model = new InsurancesFormModel([{ insuranceName: 'Old Oak' }]);
  expect(viewOf('Old Oak')).toEqual([false, false]);
  model.setInsuranceCompanies([company('Old Oak', { inactive: true }), company('Harbor Mutual')]);
  // An inactive company counts as unknown. The row was adapted when the list arrived, without an
  // edit.
  expect(rowOf(model).value.showAddressFields).toBe(true);
  expect(viewOf('harbor mutual')).toEqual([false, false]);
  expect(viewOf('')).toEqual([false, false]);
  // All white space is dropped and case ignored, which gives "selfpay". The hyphen in the next
  // line stays, so that name is just an unknown company.
  expect(viewOf(' SELF  pay')).toEqual([true, true]);
  expect(viewOf('self-pay')).toEqual([true, false]);
});

describe('what is saved', () => {
  it('leaves blank insurances out and numbers the others', () => {
    const model = new InsurancesFormModel([harbor, {}, { insuranceName: 'Old Oak', insuranceOrder: 7 }]);
    expect(model.getModel().map(({ insuranceName, insuranceOrder }) => [insuranceName, insuranceOrder])).toEqual([
      ['Harbor Mutual', 1],
      ['Old Oak', 2],
    ]);
    // A blank state is left out instead of being saved as null.
    expect(model.getModel()[1]).not.toHaveProperty('insuranceState');
    model.remove(1);
    // An index past the end is ignored, so the two filled rows remain.
    model.remove(5);
    expect(model.getModel()).toHaveLength(2);
  });

  it('has the hidden address as it came, as long as the company stays', () => {
    // The state is longer than two letters and the ZIP has more than five digits, so both are
    // invalid and get disabled once the list hides the address. `getInsurance` puts them back
    // because they still equal the record.
    const address = { insuranceCity: 'Reno', insuranceState: 'Nevada', insuranceZip: '89501-1234' };
    const model = new InsurancesFormModel([{ ...harbor, ...address }]);
    model.setInsuranceCompanies([company('Harbor Mutual'), company('Bay Health')]);
    rowOf(model).patchValue({ insuranceMemberId: 'HM 2' });
    expect(model.getModel()).toMatchObject([{ insuranceMemberId: 'HM 2', ...address }]);
    // With another name the record no longer applies: the disabled ZIP and state are dropped and
    // not passed on to the new company.
    rowOf(model).patchValue({ insuranceName: 'Bay Health', insuranceCity: 'Oakland' });
    expect(model.getModel()[0]).not.toHaveProperty('insuranceZip');
    expect(model.getModel()[0]).not.toHaveProperty('insuranceState');
    // Back at the first company, the state still equals the record and returns. The ZIP was
    // changed to another invalid one, so it is neither valid nor the record's and is left out.
    rowOf(model).patchValue({ insuranceName: 'Harbor Mutual', insuranceCity: 'Elko', insuranceZip: '89801-1' });
    expect(model.getModel()).toMatchObject([{ insuranceCity: 'Elko', insuranceState: 'Nevada' }]);
    expect(model.getModel()[0]).not.toHaveProperty('insuranceZip');
  });

  it('has an insurance that has lost its company’s name as it came', () => {
    const nameless = { insuranceName: null, insuranceMemberId: 'OO 2', insuranceGroupNumber: '7' };
    // The second record is kept for its member ID, although its fields are disabled without a
    // name. The third has neither name, member ID nor group number, so it counts as blank and
    // isn't saved.
    const model = new InsurancesFormModel([harbor, nameless, { acceptAssignment: true, insuranceState: 'CA' }]);
    rowOf(model).patchValue({ insuranceMemberId: 'HM 2' });
    expect(model.getModel()).toMatchObject([{ insuranceMemberId: 'HM 2' }, nameless]);
    rowOf(model, 1).patchValue({ insuranceName: 'Old Oak' });
    expect(model.getModel()).toMatchObject([{}, { ...nameless, insuranceName: 'Old Oak' }]);
  });

  it('keeps what was typed where a saved record says nothing', () => {
    const model = new InsurancesFormModel([{ ...harbor, frontPhotoId: 'a', subscriberUid: 's' }, harbor]);
    // An empty list becomes one empty record, so the second row goes. In the first, only the
    // photos and `subscriberUid` are reset; fields the record doesn't mention keep their values.
    model.update([]);
    expect(model.getModel()).toMatchObject([{ ...harbor, frontPhotoId: null, subscriberUid: null }]);
  });

  it('gives no insurance the state of the one that stood in its place', () => {
    const model = new InsurancesFormModel([harbor, { insuranceName: 'Old Oak' }]);
    rowOf(model).patchValue({ insuranceName: '' });
    // "Old Oak" moves up into the first row, where "CA" is still in the disabled control. The
    // saved record has no state, so `update` has to set null for it, or the state would come back
    // with the new name.
    model.update(model.getModel());
    expect(model.getModel()).toMatchObject([{ insuranceName: 'Old Oak' }]);
    expect(model.getModel()[0]).not.toHaveProperty('insuranceState');
  });
});

describe('photos of the cards', () => {
  it('are asked for after an edit, the front first, unless there is no card', () => {
    const model = new InsurancesFormModel([harbor, {}, { insuranceName: 'Old Oak' }]);
    const missing = () =>
      model
        .getListMissingPhotoDetails()
        .map(({ order, side, otherSideUploaded }) => ({ order, side, otherSideUploaded }));
    expect(missing()).toEqual([]);
    // Any edit flags its row for the question. `order` is the index in the array, so the blank row
    // in between counts.
    rowOf(model, 2).patchValue({ insuranceMemberId: '1' });
    expect(missing()).toEqual([{ order: 2, side: 'Front', otherSideUploaded: false }]);
    rowOf(model, 2).patchValue({ frontPhotoId: 'front' });
    expect(missing()).toEqual([{ order: 2, side: 'Back', otherSideUploaded: true }]);

    const [job] = model.getListMissingPhotoDetails();
    expect([job?.control, job?.otherControl]).toEqual([
      rowOf(model, 2).controls.backPhotoId,
      rowOf(model, 2).controls.frontPhotoId,
    ]);
    // The flags move along with the rows: the one at index 2 is now at index 1.
    model.remove(1);
    expect(missing()).toMatchObject([{ order: 1 }]);
    model.shouldCheckForMissingPhotos[1] = false;
    expect(missing()).toEqual([]);
    // An edit would normally set the flag again, but not for somebody who pays without insurance
    // and has no card.
    rowOf(model, 1).patchValue({ insuranceName: 'Self pay' });
    expect(missing()).toEqual([]);
  });

  // Replaced means that the same side had a photo before and has a different one now. In the last
  // case the member ID differs from "HM 1" as well, so it is no longer only the photo.
  it.each([
    ['a replaced one', { frontPhotoId: 'new' }, true],
    ['an added one', { backPhotoId: 'new' }, false],
    ['a deleted one', { frontPhotoId: '' }, false],
    ['a replaced one and another number', { frontPhotoId: 'new', insuranceMemberId: '2' }, false],
  ])('%s alone is changed: %s → %s', (_, change, isPhotoOnly) => {
    const model = new InsurancesFormModel([{ ...harbor, frontPhotoId: 'old' }]);
    rowOf(model).patchValue(change);
    expect(model.hasInsuranceUpdatePhotoOnly()).toBe(isPhotoOnly);
  });
});
