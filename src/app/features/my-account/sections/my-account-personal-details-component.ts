import { Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import type { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import {
  EducationLevelEnum,
  EthnicityTypeEnum,
  MaritalStatusEnum,
  PreferredLanguageEnum,
  RaceTypeEnum,
  SexEnum,
} from '../../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { isEmptyObject } from '../../../base/helpers/emptiness';
import { Persona } from '../../../core/token/persona';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { validationPatterns } from '../../../shared/forms/validation-patterns';
import { PersonalDetailsFormModel } from '../../../shared/record/personal-details-form-model';
import { enumOptions, genderIdentityOptions, PronounOptions } from '../../../shared/record/record-options';
import { SelectorComponent } from '../../../shared/record/selector-component';
import { BirthDateFieldComponent } from '../../../shared/widgets/birth-date-field-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { InputMaskDirective } from '../../../shared/widgets/input-mask-directive';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { SelectableTextEditorComponent } from '../../../shared/widgets/selectable-text-editor-component';
import { MyAccountSaveSectionEnum } from '../my-account-service';
import { MyAccountSectionBase } from './my-account-section-base';

@Component({
  selector: 'kpt-personal-details',
  templateUrl: './my-account-personal-details-component.html',
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FormValidatorDirective,
    InputMaskDirective,
    IonInput,
    ReactiveFormsModule,
    SelectableTextEditorComponent,
    SelectComponent,
    SelectorComponent,
    TranslatePipe,
  ],
})
export class MyAccountPersonalDetailsComponent extends MyAccountSectionBase {
  readonly showPronounsAndGenderIdentity = input(false);
  /** Scrolled by the pronouns field, so that its keyboard doesn't cover it. */
  readonly content = input<IonContent>();
  readonly persona = input<Persona>(Persona.Patient);

  protected readonly target = MyAccountSaveSectionEnum.PersonalDetails;
  protected readonly form = new PersonalDetailsFormModel();
  protected readonly maritalStatusData = enumOptions(MaritalStatusEnum, 'MaritalStatusEnum');
  protected readonly raceData = enumOptions(RaceTypeEnum, 'RaceTypeEnum');
  protected readonly ethnicityData = enumOptions(EthnicityTypeEnum, 'EthnicityTypeEnum');
  protected readonly languageData = enumOptions(PreferredLanguageEnum, 'PreferredLanguageEnum');
  protected readonly educationLevelData = enumOptions(EducationLevelEnum, 'EducationLevelEnum');
  protected readonly sexes = enumOptions(SexEnum, 'SexEnum');
  protected readonly genderIdentities = genderIdentityOptions();
  protected readonly pronouns = PronounOptions;
  protected readonly ssnMask = validationPatterns.ssnMask;

  protected initializeFormControls(): void {
    this.form.makeSexRequired();
    this.follow(this.form.formGroup.statusChanges, () => {
      this.myAccount.setMyAccountFormStatus({ isPersonalDetailsFormValid: this.form.formGroup.valid });
    });
  }

  protected isValid(): boolean {
    return this.form.formGroup.valid;
  }

  protected getModel(): PatientDemographics {
    return { personalDetails: this.form.getModel() };
  }

  protected onPatientChanged(record: PatientDemographics): void {
    if (isEmptyObject(record)) return;
    // Blank values for what the record lacks: without them, the form would keep its old ones.
    this.form.update({ ...new PersonalDetailsFormModel().getModel(), ...record.personalDetails });
  }
}
