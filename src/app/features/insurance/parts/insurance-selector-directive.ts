import { computed, Directive, inject, input, output, signal } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import type { InsuranceCompany } from '../../../api/portal/insurance';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { ListOption } from '../../../base/helpers/list-option';
import { pageData } from '../../../shared/pages/page-data';
import { OptionPicker } from '../../../shared/widgets/option-picker';
import { InsuranceCompanyService } from './insurance-company-service';

/** Opens a searchable list of insurance companies. The patient can also type another name. */
@Directive({
  selector: 'button[kptInsuranceSelector]',
  host: { type: 'button', 'aria-haspopup': 'dialog', '(click)': 'open()' },
})
export class InsuranceSelectorDirective {
  /** The company chosen so far. If there is one, the list also offers to choose none. */
  readonly kptInsuranceSelector = input<string | null>(null);
  /** The chosen company, or the name that was typed; an empty text for none. */
  readonly insuranceSelected = output<InsuranceCompany | string>();

  private readonly service = inject(InsuranceCompanyService);
  private readonly picker = inject(OptionPicker);
  private readonly isOpen = signal(false);
  private readonly companies = pageData(this.isOpen, () => this.service.get());
  private readonly options = computed(() =>
    this.companies
      .value()
      ?.filter(({ inactive, isDisplayInPortal }) => !inactive && isDisplayInPortal)
      .map(({ uid, name, address }) => new ListOption(uid, name ?? '', false, address ?? '')),
  );

  protected readonly open = exclusive(async () => {
    this.isOpen.set(true);
    const { role, values } = await this.picker.pickOptions({
      heading: 'insurance.INSURANCE',
      options: [],
      later: { ...this.companies, value: this.options },
      selected: [],
      multiple: false,
      filter: true,
      takesText: true,
      extraButtons: this.kptInsuranceSelector() ? [{ text: 'insurance.NO_COMPANY', role: 'none' }] : [],
    });
    this.isOpen.set(false);
    const choice = String(values[0]);
    if (role === 'set') this.insuranceSelected.emit(await this.load(choice));
    if (role === 'typed') this.insuranceSelected.emit((await this.find(choice)) ?? choice);
    if (role === 'none') this.insuranceSelected.emit('');
  });

  private load(uid: string): Promise<InsuranceCompany> {
    return firstValueFrom(this.service.getInsuranceByUid(uid).pipe(withLoader()));
  }

  /** The company of a typed name: the patient may have typed before the list was loaded. */
  private async find(name: string): Promise<InsuranceCompany | undefined> {
    const list$ = this.service.get().pipe(
      catchError(() => of([])), // without the list, the typed name is enough
      withLoader(),
    );
    return InsuranceCompanyService.getInsuranceByName(this.companies.value() ?? (await firstValueFrom(list$)), name);
  }
}
