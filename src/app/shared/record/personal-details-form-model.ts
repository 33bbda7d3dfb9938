import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import { type PreferredLanguageEnum, RaceTypeEnum } from '../../api/portal/demographics-enums';
import type { PatientRace, PersonalDetails } from '../../api/portal/patient-demographics';
import { formatApiDate } from '../../base/helpers/date-formats';
import { type DateValue, isAfter, readDate } from '../../base/helpers/date-helpers';
import { birthDateValidators, earliestBirthDate } from '../forms/birth-date-validators';
import {
  digitMinValidator,
  isMissing,
  predicateValidator,
  requiredValidator,
  unlessOnRecord,
} from '../forms/control-validators';
import { patchFormValues } from '../forms/patch-form';
import { textControl } from '../forms/text-control';

const { maxLength } = Validators;

const isDeclinedAndMore = (races: readonly RaceTypeEnum[]) =>
  races.length > 1 && races.includes(RaceTypeEnum.DeclinedToSpecify);

/** The patient's personal details. Screens that show only some still check and save all. */
export class PersonalDetailsFormModel {
  readonly controls;
  readonly formGroup;
  /** The last record's list of races; undefined until there is a record. */
  raceList: PatientRace[] | undefined;
  private record: PersonalDetails;

  constructor(details: PersonalDetails = {}) {
    this.record = details;
    this.controls = {
      firstName: textControl(details.firstName, requiredValidator, maxLength(20)),
      lastName: textControl(details.lastName, requiredValidator, maxLength(30)),
      middleInitial: textControl(details.middleInitial, maxLength(1)),
      suffix: textControl(details.suffix, maxLength(10)),
      preferredName: textControl(details.preferredName, maxLength(20)),
      ssn: textControl(details.ssn, digitMinValidator(9)),
      birthDate: new FormControl<DateValue>(this.toValidDate(details.birthDate), birthDateValidators()),
      preferredLanguage: new FormControl<PreferredLanguageEnum | null>(details.preferredLanguage ?? null),
      races: new FormControl(checkedRaces(details), {
        nonNullable: true,
        validators: predicateValidator(
          isDeclinedAndMore,
          'The option Declined to specify is not valid to be selected with other choices',
          'Exclude',
        ),
      }),
      ethnicity: new FormControl(details.ethnicity),
      educationLevel: new FormControl(details.educationLevel),
      maritalStatus: new FormControl(details.maritalStatus),
      sex: textControl(details.sex),
      genderIdentity: textControl(details.genderIdentity, this.typedAtMost(50, 'genderIdentity')),
      pronouns: textControl(details.pronouns, this.typedAtMost(12, 'pronouns')),
    };
    this.formGroup = new FormGroup(this.controls);
  }

  /** `record` is what the practice has, in case the form shows newer answers. */
  update(details: PersonalDetails | null | undefined, record = details): void {
    if (!details) return;
    this.record = { ...this.record, ...record };
    const birthDate = this.toValidDate(details.birthDate);
    patchFormValues(this.formGroup, { ...details, birthDate, races: checkedRaces(details) });
    this.raceList = details.races ?? [];
  }

  getModel(): PersonalDetails {
    const { birthDate, races: _, ...texts } = this.formGroup.getRawValue();
    const races = this.getRaces();
    const preferredName = isMissing(texts.preferredName) ? '' : texts.preferredName;
    return {
      ...(texts as PersonalDetails),
      preferredName,
      ...(races && { races }),
      birthDate: formatApiDate(birthDate),
    };
  }

  makeSexRequired(): void {
    this.controls.sex.setValidators(requiredValidator);
    this.controls.sex.updateValueAndValidity();
  }

  /** Limits only what is typed: nobody could shorten a record's text in a hidden field. */
  private typedAtMost(length: number, name: 'genderIdentity' | 'pronouns'): ValidatorFn {
    return unlessOnRecord((text) => text === this.record[name], maxLength(length));
  }

  /** The record's list with what is chosen now. Adds chosen races that the list lacks. */
  getRaces(): PatientRace[] | undefined {
    const { value } = this.controls.races;
    const listed = this.raceList?.map((race) => ({ ...race, isChecked: value.includes(race.raceType) }));
    const added = value.filter((chosen) => !listed?.some(({ raceType }) => raceType === chosen));
    return listed && [...listed, ...added.map((raceType) => ({ raceType, isChecked: true }))];
  }

  /** The day of a text like "1990-04-12T00:00:00". The first day of 1900 and those before it stand for "not known". */
  toValidDate(text: string | null | undefined): Date | null {
    const date = readDate(text?.slice(0, 10));
    return isAfter(date, earliestBirthDate) ? date : null;
  }
}

function checkedRaces({ races }: PersonalDetails): RaceTypeEnum[] {
  return (races ?? []).filter(({ isChecked }) => isChecked).map(({ raceType }) => raceType);
}
