import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, combineLatest, type Observable } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import type { GeographyData } from '../../../api/portal/practice-configuration';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { isEmptyObject } from '../../../base/helpers/emptiness';
import { type MyAccountSaveSectionEnum, MyAccountService } from '../my-account-service';

/** A section of "my account": a form for one part of the record. `MyAccountService` fills, compares and saves it. */
@Directive()
export abstract class MyAccountSectionBase implements OnInit {
  protected readonly myAccount = inject(MyAccountService);
  protected readonly destroyRef = inject(DestroyRef);
  /** Whether the form can take the record. */
  readonly initialized$ = new BehaviorSubject(false);

  /** The part of the record that "Save" sends; undefined if it leaves the section out. */
  protected abstract readonly target: MyAccountSaveSectionEnum | undefined;
  protected abstract initializeFormControls(): Promise<void> | void;
  protected abstract isValid(): boolean;
  protected abstract getModel(): PatientDemographics;
  /** Fills the form. When the patient leaves the page with unsaved changes, `record` is empty. */
  protected abstract onPatientChanged(record: PatientDemographics): void;
  protected onGeographyDataChanged?(states: GeographyData): void;

  ngOnInit(): void {
    this.start().catch(tellFailure);
  }

  /** Whether the section may be saved. Some ask the patient first. */
  protected canProceedWithSave(): Promise<boolean> {
    return Promise.resolve(this.isValid());
  }

  private async start(): Promise<void> {
    await this.initializeFormControls();
    this.subscribeServices();
    this.initialized$.next(true);
  }

  private subscribeServices(): void {
    const { myAccount } = this;
    this.follow(combineLatest([myAccount.dataChanges(), this.initialized$]), ([record, isInitialized]) => {
      if (!isInitialized) return;
      this.onPatientChanged(record);
      if (this.target && !isEmptyObject(record)) myAccount.setReference(this.getModel());
    });
    this.follow(myAccount.geographyDataChanged(), (states) => {
      this.onGeographyDataChanged?.(states);
    });
    this.follow(myAccount.onSaveTapped(), (part) => {
      if (part === this.target) void this.save(part);
    });
    this.follow(myAccount.onCheckDirty(), () => {
      this.onCheckDirty();
    });
  }

  private async save(target: MyAccountSaveSectionEnum): Promise<void> {
    const part = this.getModel();
    const mayGoOn = await this.canProceedWithSave().catch((failure: unknown) => {
      tellFailure(failure);
      return false;
    });
    if (mayGoOn) this.onPatientChanged(this.myAccount.save(part, target));
    else this.myAccount.saveResultChanges().next(false);
  }

  protected onCheckDirty(): void {
    if (this.target) this.myAccount.saveModified(this.getModel());
  }

  protected follow<T>(values$: Observable<T>, use: (value: T) => void): void {
    values$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(use);
  }
}
