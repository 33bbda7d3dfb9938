import type { HttpEvent } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, type Observable, Subject, tap } from 'rxjs';
import type { InsuranceInformation } from '../../../api/portal/insurance';
import { type MenuAction, Overlays } from '../../../base/feedback/overlays';
import { ToastService } from '../../../base/feedback/toast-service';
import { exclusive } from '../../../base/helpers/exclusive';
import { isInsurancePhotoUrl } from '../../../base/helpers/route-url-helpers';
import { BrowserBack } from '../../../base/native/browser-back';
import { CompatibilityChecker } from '../../../core/device/compatibility-checker';
import { AppLogger } from '../../../core/logging/app-logger';
import { MobilePatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { isMissingPart } from '../../../core/window/restart-offer';
import { CameraAccess } from '../../../shared/permissions/camera-access';
import type { DeviceAccess } from '../../../shared/permissions/device-access';
import { PermissionKind } from '../../../shared/permissions/permission-kind';
import { PermissionsService } from '../../../shared/permissions/permissions-service';
import { PhotosAccess } from '../../../shared/permissions/photos-access';
import type { InsurancePhotoInfo } from '../insurance-photo-info';
import { type Confirmation, insuranceConfirmations, type InsuranceConfirmation } from './insurance-confirmations';
import { InsurancePhotoAlbum } from './insurance-photo-album';

type PhotoAction = 'take' | 'view' | 'select' | 'delete';

const waysToAPhoto: readonly MenuAction<PhotoAction>[] = [
  { text: 'insurancePhoto.TAKE_PHOTO', value: 'take' },
  { text: 'insurancePhoto.UPLOAD_PHOTO', value: 'select' },
];
const photoActionSheets = {
  withoutPhoto: waysToAPhoto,
  withPhoto: [
    { text: 'app.VIEW', value: 'view' },
    ...waysToAPhoto,
    { text: 'app.DELETE', value: 'delete', isDestructive: true },
  ] satisfies MenuAction<PhotoAction>[],
};

/** Opens the photo pages for one side of a card, and puts the new photo into the form. */
@Injectable({ providedIn: 'root' })
export class InsurancePhotoService {
  private readonly album = inject(InsurancePhotoAlbum);
  private readonly overlays = inject(Overlays);
  private readonly navigation = inject(NavController);
  private readonly browser = inject(BrowserBack);
  private readonly router = inject(Router);
  private readonly flags = inject(MobilePatientPortalFeatureFlagService);
  private readonly permissions = inject(PermissionsService);
  private readonly camera = inject(CameraAccess);
  private readonly photos = inject(PhotosAccess);
  private readonly device = inject(CompatibilityChecker);
  private readonly logger = inject(AppLogger);
  private readonly toasts = inject(ToastService);

  private readonly chosenSide = new UntilSignOut<InsurancePhotoInfo | undefined>(() => undefined);
  /** Whether the practice has the new way of saving photos; set by `loadFeatureFlag`. */
  useNewInsurancePhotoSaveLogic = false;
  /** Blocks the form while the patient does something with its photos. */
  readonly showBackdrop$ = new BehaviorSubject(false);
  /** Tells the camera page to go on with the other side of the card. */
  readonly takeOtherSide$ = new Subject<void>();
  /** The id of a photo that the camera page has sent. */
  readonly insurancePhotoUploaded$ = new Subject<string>();
  /** The id of a photo that the upload page has sent. */
  readonly insurancePhotoFromDeviceUploaded$ = new Subject<string>();

  constructor() {
    this.insurancePhotoUploaded$.subscribe((id) => void this.followCameraPhoto(id));
    this.insurancePhotoFromDeviceUploaded$.subscribe((id) => void this.followDevicePhoto(id));
  }

  /** The first part of the address: "onboarding" or "app". */
  get location(): string {
    return this.router.url.split(/[/?#]/)[1] ?? '';
  }

  /** The side that is being photographed; the photo pages read it. */
  get photoInfo(): InsurancePhotoInfo | undefined {
    return this.chosenSide.value;
  }
  set photoInfo(info: InsurancePhotoInfo | undefined) {
    this.chosenSide.next(info);
  }

  loadFeatureFlag(): Observable<boolean> {
    return this.flags.isUseNewInsurancePhotosSaveLogicEnabled().pipe(
      tap((isOn) => {
        this.useNewInsurancePhotoSaveLogic = isOn;
      }),
    );
  }

  /** Offers what can be done with one side of a card, and does it. */
  readonly showActionSheet = exclusive(async (photoInfo: InsurancePhotoInfo) => {
    this.showBackdrop$.next(true);
    this.photoInfo = photoInfo;
    try {
      const { withPhoto, withoutPhoto } = photoActionSheets;
      const header = photoInfo.side === 'Front' ? 'insurancePhoto.FRONT_OF_CARD' : 'insurancePhoto.BACK_OF_CARD';
      const action = await this.overlays.chooseAction(photoInfo.control.value ? withPhoto : withoutPhoto, header);
      if (action) await this.handleActions(action);
    } finally {
      this.hideBackdrop();
    }
  });

  async handleActions(action: PhotoAction): Promise<void> {
    if (action === 'take') await this.checkForReplacingPhoto(() => this.takePhoto());
    if (action === 'select') await this.checkForReplacingPhoto(() => this.selectPhoto());
    if (action === 'view') await this.viewPhoto();
    if (action === 'delete') await this.deletePhoto();
  }

  async takePhoto(): Promise<void> {
    if (await this.isAllowed(this.camera, PermissionKind.Camera)) await this.openPage();
  }

  async selectPhoto(): Promise<void> {
    if (await this.isAllowed(this.photos, PermissionKind.Photos)) await this.openPage('upload');
  }

  async viewPhoto(): Promise<void> {
    await this.openPage('view');
  }

  /** Removes the photo from the form only: until that is saved, the insurance keeps it. */
  async deletePhoto(): Promise<void> {
    if (await this.confirmToDeletePhoto()) this.setPhoto('');
  }

  async checkForReplacingPhoto(replace: () => Promise<void>): Promise<void> {
    if (!this.photoInfo?.control.value || (await this.confirmAwareOfDeletePhotos())) await replace();
  }

  uploadPhoto(dataUrl: string, { side }: InsurancePhotoInfo): Observable<HttpEvent<unknown>> {
    void this.overlays.closeToasts(); // toasts of an earlier try would cover the next page
    const [type = '', data = ''] = dataUrl.split(',');
    const extension = type.slice(type.indexOf('/') + 1).split(';')[0] ?? '';
    return this.album.upload({ insuranceImage: { data, extension }, type: side });
  }

  /** Answers true if the patient goes on without photos. Opens the camera if they want to add them. */
  async checkForMissingPhotos(missing: InsurancePhotoInfo): Promise<boolean> {
    const { skipMissingPhotos } = insuranceConfirmations;
    const title = skipMissingPhotos.title + String(missing.order);
    const isSkipped = await this.showConfirmationPopup({ ...skipMissingPhotos, title });
    if (isSkipped === false) {
      this.photoInfo = missing;
      await this.takePhoto();
    }
    return isSkipped ?? false;
  }

  skipUploadingPhoto(): Promise<boolean | undefined> {
    const { skipOtherSide } = insuranceConfirmations;
    return this.showConfirmationPopup({ ...skipOtherSide, title: skipOtherSide.title + (this.photoInfo?.side ?? '') });
  }

  confirmInsurancePhotoUpdate(): Promise<boolean> {
    return this.confirm(insuranceConfirmations.updatePhoto);
  }

  confirmToDeleteInsurance(): Promise<boolean> {
    return this.confirm(insuranceConfirmations.deleteInsurance);
  }

  /** Warns that the old way of saving deletes the photos of a changed insurance. */
  confirmAwareOfDeletePhotos(): Promise<boolean> {
    return this.confirm(insuranceConfirmations.losePhotos);
  }

  confirmToDeletePhoto(): Promise<boolean> {
    return this.confirm(insuranceConfirmations.deletePhoto);
  }

  /** Answers undefined if the session ends first: that is no "no". */
  async showConfirmationPopup(confirmation: Confirmation): Promise<boolean | undefined> {
    const answer = await this.overlays.openModal<{ confirmed: boolean }>(
      () => import('./confirmation-popup-component').then((file) => file.ConfirmationPopupComponent),
      { ...confirmation },
      { cssClass: 'confirmation-modal', backdropDismiss: false, keyboardClose: false },
    );
    return answer?.confirmed;
  }

  /** Removes photos that the old way of saving loses when an insurance gets another company. */
  clearInsurancePhotos<T extends InsuranceInformation>(insurance: T): T {
    return this.useNewInsurancePhotoSaveLogic ? insurance : { ...insurance, frontPhotoId: '', backPhotoId: '' };
  }

  /** Deletes the photos of this session that belong to none of these insurances and aren't saved, in the background. */
  cleanUpDraftPhotos(insurances: readonly InsuranceInformation[]): void {
    const ids = insurances.flatMap(({ frontPhotoId, backPhotoId }) => [frontPhotoId, backPhotoId]);
    this.album.deleteDraftsExcept(ids).subscribe();
  }

  /** A data URL, or an empty text if the practice no longer has the photo. */
  getBase64ThumbnailById(id: string): Observable<string> {
    return this.album.getBase64ThumbnailById(id);
  }

  /** In lower case, for the log; an empty text in a browser. */
  async getDeviceModel(): Promise<string> {
    return (await this.device.deviceModel().catch(() => '')).toLowerCase();
  }

  /** Logs what failed and on which phone, and tells the patient. */
  async tellFailure(what: string, text: string, failure: unknown): Promise<void> {
    if (isMissingPart(failure)) throw failure;
    this.logger.error(`${what} failed on device ${await this.getDeviceModel()}.`, failure);
    await this.toasts.error(text);
  }

  hideBackdrop(): void {
    this.showBackdrop$.next(false);
  }

  /** Goes back to the form, or to the start of `location` if the app was opened on a photo page. */
  async closePage(): Promise<void> {
    if (!isInsurancePhotoUrl({ url: location.pathname })) return; // the patient has gone back already
    if (this.photoInfo) await this.browser.goBack();
    else await this.navigation.navigateBack(['/', this.location], { replaceUrl: true });
  }

  private async followCameraPhoto(id: string): Promise<void> {
    if (this.keepPhoto(id)?.otherSideUploaded) {
      await this.closePage();
      return;
    }
    this.turnCard();
    this.takeOtherSide$.next();
  }

  private async followDevicePhoto(id: string): Promise<void> {
    const isCardComplete = this.keepPhoto(id)?.otherSideUploaded;
    await this.closePage();
    this.hideBackdrop();
    if (isCardComplete) return;
    this.turnCard();
    if ((await this.skipUploadingPhoto()) === false) await this.selectPhoto();
  }

  private keepPhoto(id: string): InsurancePhotoInfo | undefined {
    this.setPhoto(id);
    this.cleanUpDraftPhotos(this.photoInfo?.insurancesForm.getModel() ?? []);
    return this.photoInfo;
  }

  private setPhoto(id: string): void {
    this.photoInfo?.control.setValue(id);
    this.photoInfo?.control.markAsDirty();
  }

  /** Sets `photoInfo` to the other side of the card. */
  private turnCard(): void {
    if (!this.photoInfo?.otherControl || !this.photoInfo.otherSide) return;
    const { order, insuranceName, insurancesForm, otherSide: side, otherControl: control } = this.photoInfo;
    this.photoInfo = { order, insuranceName, insurancesForm, side, control, otherSideUploaded: true };
  }

  private async confirm({ onlyInNewLogic, ...confirmation }: InsuranceConfirmation): Promise<boolean> {
    const isAsked = onlyInNewLogic === undefined || onlyInNewLogic === this.useNewInsurancePhotoSaveLogic;
    return !isAsked || ((await this.showConfirmationPopup(confirmation)) ?? false);
  }

  private isAllowed(access: DeviceAccess, kind: PermissionKind): Promise<boolean> {
    return this.permissions.requestPermission(
      () => access.isGranted(),
      () => access.request(),
      () => Promise.resolve(true),
      kind,
      true,
    );
  }

  private openPage(...page: ('upload' | 'view')[]): Promise<boolean> {
    return this.navigation.navigateForward(['/', this.location, 'insurance-photo', ...page]);
  }
}
