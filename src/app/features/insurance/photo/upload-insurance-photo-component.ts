import { HttpEventType, HttpResponse } from '@angular/common/http';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  signal,
  ViewEncapsulation,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import { type CropperPosition, ImageCropperComponent } from 'ngx-image-cropper';
import {
  catchError,
  defer,
  EMPTY,
  filter,
  finalize,
  merge,
  type Observable,
  Subject,
  switchMap,
  firstValueFrom,
  tap,
  timer,
} from 'rxjs';
import { LoaderService } from '../../../base/feedback/loader-service';
import { ToastService } from '../../../base/feedback/toast-service';
import { exclusive } from '../../../base/helpers/exclusive';
import { FilePickerService } from '../../../shared/files/file-picker-service';
import { imageMimeTypes } from '../../../shared/files/file-types';
import { HeicConverter } from '../../../shared/files/heic-converter';
import type { ChosenFile, PickedFile } from '../../../shared/files/picked-file';
import { ThrottleClickDirective } from '../../../shared/widgets/throttle-click-directive';
import { cardRatio, cardWidth, drawPart, readPicture, shrinkPicture, toJpeg } from './card-pictures';
import { InsurancePhotoAlbum } from './insurance-photo-album';
import { InsurancePhotoHeaderComponent } from './insurance-photo-header-component';
import { InsurancePhotoService } from './insurance-photo-service';

const acceptedTypes: readonly string[] = Object.values(imageMimeTypes);
const minAcceptedPhotoSizeInByte = 10_240;
const maxAcceptedPhotoSizeInByte = 10_485_760;

/** Lets the patient pick a picture of one side of an insurance card, crop it and send it. */
@Component({
  selector: 'kpt-upload-insurance-photo',
  host: { class: 'ion-page' },
  templateUrl: './upload-insurance-photo-component.html',
  styleUrls: ['./card-picture.css', './upload-insurance-photo-component.css'],
  encapsulation: ViewEncapsulation.None, // the styles also reach the inside of the cropper
  imports: [
    ImageCropperComponent,
    InsurancePhotoHeaderComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonProgressBar,
    IonSkeletonText,
    ThrottleClickDirective,
    TranslatePipe,
  ],
})
export class UploadInsurancePhotoComponent {
  private readonly service = inject(InsurancePhotoService);
  private readonly album = inject(InsurancePhotoAlbum);
  private readonly picker = inject(FilePickerService);
  private readonly heicConverter = inject(HeicConverter);
  private readonly toasts = inject(ToastService);
  private readonly loader = inject(LoaderService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly photoInfo = signal(this.service.photoInfo);
  /** As data URLs: the picture from the phone, and the card cut out of it. */
  protected readonly pickedPictureSrc = signal('');
  protected readonly croppedImage = signal('');
  /** What the cropper shows and turns: a small copy, since a phone works for seconds on the whole picture. */
  protected readonly pictureToCrop = signal<File | undefined>(undefined);
  /** The picture that the card is cut out of. */
  private wholePicture: ImageBitmap | undefined;
  /** In quarter turns. */
  protected readonly canvasRotation = signal(0);
  protected readonly cardRatio = cardRatio;

  /** The part chosen in the cropper, in screen pixels. */
  protected readonly frame = signal<CropperPosition | undefined>(undefined);
  private readonly cropperReady$ = new Subject<void>();

  private readonly uploadProgress = signal(0);
  private readonly progressMaxValue = signal(0);
  /** Rises by at most 6 % a second: browsers count bytes as sent that still wait in a buffer. */
  protected readonly progressValue = computed(() => Math.min(this.uploadProgress(), this.progressMaxValue()));

  constructor() {
    // Frees 50 MB, which a cheap phone needs for the other side of the card.
    this.destroyRef.onDestroy(() => this.wholePicture?.close());
  }

  ionViewDidEnter(): void {
    void this.start();
  }

  /** Starts over: lets the patient pick a picture. */
  protected readonly start = exclusive(async () => {
    this.pickedPictureSrc.set('');
    this.croppedImage.set('');
    this.wholePicture?.close();
    this.pictureToCrop.set(undefined);
    this.canvasRotation.set(0);
    const file = this.photoInfo() && (await this.pick());
    if (this.destroyRef.destroyed) return;
    if (file) this.pickedPictureSrc.set(this.heicConverter.toDataUrl(file));
    else await this.close();
  });

  protected readonly next = exclusive(() =>
    this.underOverlay(async () => {
      this.wholePicture = await readPicture(this.pickedPictureSrc());
      this.pictureToCrop.set(await shrinkPicture(this.wholePicture));
      await this.cropperIsDrawn();
    }).pipe(
      catchError((failure: unknown) => {
        void this.service.tellFailure('Photo compress', 'insurancePhoto.COMPRESS_FAILED', failure);
        return EMPTY;
      }),
    ),
  );

  protected readonly rotate = exclusive(() =>
    this.underOverlay(() => {
      this.canvasRotation.update((turns) => turns - 1);
      return this.cropperIsDrawn();
    }),
  );

  protected readonly nextToConfirm = exclusive(() =>
    this.underOverlay(() => {
      this.croppedImage.set(this.cropCard());
    }),
  );

  /** After a failure the patient can try again. After a success, taps do nothing until the page is gone. */
  protected readonly confirm = exclusive(() => {
    const [photo, photoInfo] = [this.croppedImage(), this.photoInfo()];
    if (!photoInfo) return EMPTY;
    this.progressMaxValue.set(0);
    this.uploadProgress.set(0);
    const upload$ = this.service.uploadPhoto(photo, photoInfo).pipe(
      tap((event) => {
        if (event.type !== HttpEventType.UploadProgress) return;
        this.uploadProgress.set((0.9 * event.loaded) / (event.total ?? Infinity));
      }),
      filter((event) => event instanceof HttpResponse),
      tap((response) => {
        const id = this.album.keepUploaded(response, photo);
        this.progressMaxValue.set(1);
        this.uploadProgress.set(1);
        this.service.insurancePhotoFromDeviceUploaded$.next(id);
      }),
    );
    const rising$ = timer(0, 1000).pipe(
      tap(() => {
        this.progressMaxValue.update((value) => Math.min(1, value + 0.06));
      }),
    );
    return merge(upload$, rising$).pipe(
      catchError((failure: unknown) => {
        void this.service.tellFailure('Upload photo', 'insurancePhoto.FAILURE', failure);
        return EMPTY;
      }),
      takeUntilDestroyed(this.destroyRef),
    );
  });

  protected cropperIsReady(): void {
    const afterDrawing = () => {
      // Adds a role to the cropper's frame: without one, screen readers don't read out its name.
      this.element.querySelector('.ngx-ic-cropper')?.setAttribute('role', 'group');
      this.cropperReady$.next();
    };
    afterNextRender(afterDrawing, { injector: this.injector });
  }

  protected async loadImageFailed(failure?: unknown): Promise<void> {
    void this.service.tellFailure('Pick photo', 'Load image failed', failure);
    await this.close();
  }

  protected close(): Promise<void> {
    return this.service.closePage();
  }

  /** Answers undefined if the patient picked no picture, or one that can't be used. */
  private async pick(): Promise<PickedFile | undefined> {
    try {
      const isAndroid = Capacitor.getPlatform() === 'android';
      const file = await (isAndroid ? this.picker.pickFile(acceptedTypes) : this.picker.pickPhoto());
      const problem = file && findProblem(file);
      if (!file || problem) {
        if (problem) await this.toasts.error(problem);
        return undefined;
      }
      return await this.heicConverter.convertPickedFile(await file.read());
    } catch (failure) {
      void this.service.tellFailure('Pick photo', 'Load image failed', failure);
      return undefined;
    }
  }

  /** Shows a loader before it starts `work`, which keeps a slow phone busy. */
  private underOverlay(work: () => void | Promise<void>): Observable<void> {
    return defer(() => this.loader.present()).pipe(
      switchMap(() => frameIsPainted()),
      switchMap(async () => work()),
      finalize(() => void this.loader.dismiss()),
      takeUntilDestroyed(this.destroyRef),
    );
  }

  /** Cuts the card out of the whole picture. The cropper's own `crop` takes seconds on a slow phone. */
  private cropCard(): string {
    const shown = this.element.querySelector<HTMLImageElement>('.ngx-ic-source-image');
    const frame = this.frame();
    if (!shown || !frame || !this.wholePicture) throw new Error('There is no picture to crop');
    const turns = this.canvasRotation();
    const { width: across, height: down } = this.wholePicture;
    const scale = (turns % 2 ? down : across) / shown.width;
    const width = (frame.x2 - frame.x1) * scale;
    const height = (frame.y2 - frame.y1) * scale;
    const part = { x: frame.x1 * scale, y: frame.y1 * scale, width, height };
    return toJpeg(drawPart(this.wholePicture, part, Math.min(width, cardWidth), turns));
  }

  private cropperIsDrawn(): Promise<void> {
    return firstValueFrom(this.cropperReady$);
  }
}

/** Resolves once the next frame is painted, which happens between these two callbacks. */
function frameIsPainted(): Promise<void> {
  return new Promise((done) => {
    requestAnimationFrame(() => setTimeout(done));
  });
}

function findProblem({ mimeType, size }: ChosenFile): string | undefined {
  if (!acceptedTypes.includes(mimeType)) return 'insurancePhoto.PHOTO_TYPE_NOT_SUPPORTED';
  if (size >= maxAcceptedPhotoSizeInByte) return 'insurancePhoto.PHOTO_SIZE_ACCEPTABLE.Max';
  return size <= minAcceptedPhotoSizeInByte ? 'insurancePhoto.PHOTO_SIZE_ACCEPTABLE.Min' : undefined;
}
