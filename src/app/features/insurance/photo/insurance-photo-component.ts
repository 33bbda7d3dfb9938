import { HttpResponse } from '@angular/common/http';
import {
  afterRenderEffect,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, EMPTY, filter, map, merge, switchMap, take } from 'rxjs';
import { focusTitleOfEachStep } from '../../../base/feedback/focus-keeper';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { CardCamera } from './card-camera';
import { InsurancePhotoAlbum } from './insurance-photo-album';
import { InsurancePhotoHeaderComponent } from './insurance-photo-header-component';
import { InsurancePhotoService } from './insurance-photo-service';

/** Photographs one side of an insurance card, then the other if that has no photo yet. */
@Component({
  selector: 'kpt-insurance-photo',
  host: { class: 'ion-page' },
  templateUrl: './insurance-photo-component.html',
  styleUrls: ['./card-picture.css', './insurance-photo-component.css'],
  encapsulation: ViewEncapsulation.None, // the styles also reach `body` and the camera's own element
  imports: [InsurancePhotoHeaderComponent, IonButton, IonContent, IonFooter, TranslatePipe],
})
export class InsurancePhotoComponent {
  private readonly service = inject(InsurancePhotoService);
  private readonly album = inject(InsurancePhotoAlbum);
  private readonly camera = inject(CardCamera);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly photoInfo = signal(this.service.photoInfo);
  protected readonly cameraReady = signal(false);
  /** The picture to confirm; while there is none, the camera is on. */
  protected readonly croppedImage = signal('');
  private readonly isOnScreen = signal(false);
  private readonly area = viewChild<ElementRef<HTMLElement>>('area');

  constructor() {
    focusTitleOfEachStep(this.croppedImage);
    // Keeps the camera on while its area is on the screen.
    afterRenderEffect((onCleanup) => {
      const area = this.area()?.nativeElement;
      if (!area || !this.isOnScreen()) return;
      void this.start(area);
      onCleanup(() => void this.camera.stop());
    });
    this.service.takeOtherSide$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.photoInfo.set(this.service.photoInfo);
      this.retake();
    });
  }

  ionViewDidEnter(): void {
    if (this.photoInfo()) this.isOnScreen.set(true);
    else void this.back(); // without a form: the app was opened on this page
  }

  ionViewWillLeave(): void {
    this.isOnScreen.set(false);
    this.area()?.nativeElement.classList.remove('live'); // not as a binding: a page that leaves is drawn no more
  }

  protected readonly capture = exclusive(async () => {
    try {
      this.croppedImage.set(await this.camera.takePicture());
    } catch (failure) {
      await this.service.tellFailure('Camera captures', 'insurancePhoto.PICTURE_FAILED', failure);
    }
  });

  protected readonly confirm = exclusive(() => {
    const [photo, photoInfo] = [this.croppedImage(), this.photoInfo()];
    if (!photoInfo) return EMPTY;
    return this.service.uploadPhoto(photo, photoInfo).pipe(
      filter((event) => event instanceof HttpResponse),
      map((response) => this.album.keepUploaded(response, photo)),
      catchError((failure: unknown) => {
        void this.service.tellFailure('Upload photo', 'insurancePhoto.FAILURE', failure);
        return EMPTY;
      }),
      // Keeps `confirm` running, so that taps do nothing, until the other side is due for a photo or the page is gone.
      switchMap((id) =>
        merge(
          this.service.takeOtherSide$.pipe(take(1)),
          defer(() => {
            this.service.insurancePhotoUploaded$.next(id);
            return EMPTY;
          }),
        ),
      ),
      withLoader(),
      takeUntilDestroyed(this.destroyRef),
    );
  });

  protected retake(): void {
    this.croppedImage.set('');
  }

  protected back(): Promise<void> {
    return this.service.closePage();
  }

  private async start(area: HTMLElement): Promise<void> {
    this.cameraReady.set(false);
    try {
      await this.camera.start(area);
      area.classList.toggle('live', this.isOnScreen());
      this.cameraReady.set(true);
    } catch (failure) {
      await this.service.tellFailure('Camera starts', 'insurancePhoto.CAMERA_FAILED', failure);
    }
  }
}
