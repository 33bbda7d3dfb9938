/*
 * Edits the patient's insurances, held as rows of the `InsurancesFormModel` that comes in as an
 * input. Handlers ask the patient what they must first, then change the row or the model, so a
 * refusal leaves the form as it was. The model listens to each row and adapts its other fields to
 * the company's name, which is why nothing here shows or hides the address. Changes made from code
 * mark the form dirty by hand.
 */
import { Component, computed, effect, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addOutline, informationCircleOutline, trashOutline } from 'ionicons/icons';
import { RelationshipToInsuredEnum } from '../../../api/portal/demographics-enums';
import type { InsuranceCompany, InsuranceInformation } from '../../../api/portal/insurance';
import { exclusive } from '../../../base/helpers/exclusive';
import { ListOption } from '../../../base/helpers/list-option';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { patchFormValues } from '../../../shared/forms/patch-form';
import { rowsOf } from '../../../shared/forms/row-list-form-model';
import { FieldComponent, TellsAtOnce } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import type { CardSide } from '../insurance-photo-info';
import { InsurancePhotoService } from '../photo/insurance-photo-service';
import { InsuranceChecks } from './insurance-checks';
import { InsurancePhotoButtonComponent } from './insurance-photo-button-component';
import { InsuranceSelectorDirective } from './insurance-selector-directive';
import { type InsuranceRow, InsurancesFormModel } from './insurances-form-model';

/**
 * Tested twice: in `allowAdd`, and in `addMoreInsurance` just before a row is added. The model's
 * own `add` has no such test, though it starts with three photo flags, one for each row.
 */
const maxInsurance = 3;
const { Child, Other, LifePartner, Spouse, Employee, Unknown } = RelationshipToInsuredEnum;

@Component({
  selector: 'kpt-insurance-form',
  templateUrl: './insurance-form-component.html',
  providers: [{ provide: TellsAtOnce, useValue: true }],
  imports: [
    FieldComponent,
    FormValidatorDirective,
    InsurancePhotoButtonComponent,
    InsuranceSelectorDirective,
    IonButton,
    IonIcon,
    IonInput,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
})
export class InsuranceFormComponent {
  readonly insurancesForm = input.required<InsurancesFormModel>();
  readonly stateData = input<readonly ListOption[]>([]);
  readonly isGuarantor = input(false);

  private readonly photos = inject(InsurancePhotoService);
  private readonly checks = inject(InsuranceChecks);
  private readonly translate = inject(TranslateService);

  protected readonly rows = rowsOf(this.insurancesForm);
  protected readonly allowDeleted = computed(() => this.rows().length > 1);
  /**
   * A blank row has to be filled before another can be added: with "Harbor Mutual" and a blank row
   * there is room for a third, yet this is false. A nameless row with a photo counts as filled.
   */
  protected readonly allowAdd = computed(
    () =>
      this.rows().length < maxInsurance &&
      !this.rows().some(({ value }) => InsurancesFormModel.isInsuranceEmpty(value)),
  );
  protected readonly showBackdrop = toSignal(this.photos.showBackdrop$, { initialValue: false });
  protected readonly cardSides: readonly { side: CardSide; control: 'frontPhotoId' | 'backPhotoId'; name: string }[] = [
    { side: 'Front', control: 'frontPhotoId', name: 'insurancePhoto.FRONT_OF_CARD' },
    { side: 'Back', control: 'backPhotoId', name: 'insurancePhoto.BACK_OF_CARD' },
  ];
  /** The text says what the holder is to the patient, the value the reverse: `Child` is shown as "Parent". */
  protected readonly SubscriberRelationOptions = [Child, Other, LifePartner, Spouse, Employee, Unknown].map(
    (value) => new ListOption(value, this.translate.instant(`insurance.RELATION.${value}`) as string),
  );
  protected readonly icons = { addOutline, informationCircleOutline, trashOutline };

  constructor() {
    // Runs again for a new model, too, which starts without the requirement. The setter returns at
    // once when nothing changes, so a repeated run costs nothing.
    effect(() => {
      this.insurancesForm().setSubscriberRelationRequirement(this.isGuarantor());
    });
  }

  protected readonly insuranceSelected = exclusive(
    async (item: InsuranceCompany | string, row: FormGroup<InsuranceRow>) => {
      const { insuranceName, frontPhotoId, backPhotoId } = row.getRawValue();
      const chosen =
        typeof item === 'string' ? this.convertTypedName(item, insuranceName) : convertToInsuranceInformation(item);
      // Choosing the same company again asks nothing and leaves the row as it is. Null and an
      // empty text count as the same, but case matters: "harbor mutual" replaces "Harbor Mutual".
      if (chosen.insuranceName?.trim() === (insuranceName ?? '').trim()) return;
      const hasPhotos = !!frontPhotoId || !!backPhotoId;
      // Photos are at stake only if the row had a name. Those added to a nameless row stay when it
      // gets its first name, because the patch then has no photo fields.
      if (insuranceName && hasPhotos && !(await this.photos.confirmAwareOfDeletePhotos())) return;
      patchFormValues(row, insuranceName ? this.photos.clearInsurancePhotos(chosen) : chosen);
      // Patching from code doesn't make a control dirty.
      row.markAsDirty();
    },
  );

  protected readonly addMoreInsurance = exclusive(async () => {
    const form = this.insurancesForm();
    // The limit comes first, so that nobody is asked about photos when there is no room anyway.
    // The empty record makes the model flag the new row for the question about missing photos.
    if (form.array.length < maxInsurance && (await this.checks.canProceedWithoutPhotos(form))) form.add({});
  });

  /**
   * `order` is the index in the array, from 0, unlike the saved `insuranceOrder`, which starts at
   * 1.
   */
  protected readonly removeInsurance = exclusive(async (order: number) => {
    const form = this.insurancesForm();
    const { frontPhotoId, backPhotoId } = form.array.at(order).getRawValue();
    if (!(await this.photos.confirmToDeleteInsurance())) return;
    if ((frontPhotoId || backPhotoId) && !(await this.photos.confirmAwareOfDeletePhotos())) return;
    form.remove(order);
    // The removed row takes its own dirty state with it, so the array has to carry the change.
    form.array.markAsDirty();
    // Has to follow the removal: the model passed on must no longer contain the removed insurance.
    this.photos.cleanUpDraftPhotos(form.getModel());
  });

  /** An insurance with the typed name. Clears an address that came with the company before. */
  private convertTypedName(insuranceName: string, before: string | null): InsuranceInformation {
    // After a listed company, the new record has blanks for the whole address, which overwrite the
    // old one. Otherwise it has only the name, and an address the patient typed stays in the row.
    return this.insurancesForm().isOnList(before)
      ? convertToInsuranceInformation({ name: insuranceName })
      : { insuranceName };
  }

  protected showPhotoActions(order: number, side: CardSide): void {
    void this.photos.showActionSheet(this.insurancesForm().getPhotoInfo(order, side));
  }
}

/** An insurance with the company's name and its address for claims. */
function convertToInsuranceInformation(company: Partial<InsuranceCompany>): InsuranceInformation {
  // Each missing part becomes a blank instead of being left out, so that a patch also clears what
  // the former company had there. A blank state is null, as in the rows of the model.
  return {
    insuranceName: company.name ?? '',
    insuranceAddress1: company.address1 ?? '',
    insuranceAddress2: company.address2 ?? '',
    insuranceCity: company.city ?? '',
    insuranceState: company.state || null,
    insuranceZip: company.zipCode ?? '',
    insuranceZip4: company.zipPlus4 ?? '',
  };
}
