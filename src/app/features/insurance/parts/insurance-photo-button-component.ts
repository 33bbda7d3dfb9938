/*
 * Draws a button whose content depends on `photoId`: with an id it loads a thumbnail through
 * `InsurancePhotoService`, without one it invites the patient to add a photo. While the thumbnail
 * is loading or after a failure, the name of the side stands in for it. Clicks aren't handled
 * here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { cameraOutline } from 'ionicons/icons';
import { tap } from 'rxjs';
import { AppLogger } from '../../../core/logging/app-logger';
import { InsurancePhotoService } from '../photo/insurance-photo-service';

/** A button for one side of an insurance card. Shows the photo, or offers to add one. */
@Component({
  selector: 'kpt-insurance-photo-button',
  imports: [IonIcon, TranslatePipe],
  template: `
    <button type="button" class="photo" [attr.aria-label]="label()">
      @if (photoId()) {
        @if (photoSrc.hasValue() && photoSrc.value()) {
          <img alt="" [src]="photoSrc.value()" />
        } @else {
          {{ name() }}
        }
        <ion-icon [icon]="icons.cameraOutline" aria-hidden="true" />
      } @else {
        {{ name() }}
        <span class="mark">
          <ion-icon [icon]="icons.cameraOutline" aria-hidden="true" />
          {{ 'insurancePhoto.ADD_PHOTO' | translate }}
        </span>
      }
    </button>
  `,
  styleUrl: './insurance-photo-button-component.css',
})
export class InsurancePhotoButtonComponent {
  /** Which insurance the card belongs to. */
  readonly insurance = input.required<string>();
  /** The side of the card, in words. */
  readonly name = input.required<string>();
  /**
   * Null and an empty text both mean that there is no photo.
   */
  readonly photoId = input<string | null>(null);

  private readonly photos = inject(InsurancePhotoService);
  private readonly logger = inject(AppLogger);
  private readonly translate = inject(TranslateService);
  /**
   * Replaces the button's content for screen readers. The image has an empty `alt`, so only this
   * text says whose card it is, which side, and whether there is a photo.
   */
  protected readonly label = computed(() => {
    const key = this.photoId() ? 'insurance.CARD_WITH_PHOTO' : 'insurance.CARD_WITHOUT_PHOTO';
    return this.translate.instant(key, { insurance: this.insurance(), side: this.name() }) as string;
  });
  protected readonly photoSrc = rxResource({
    // With undefined the resource stays idle and requests nothing, so an empty id must not get
    // through as it is.
    params: () => this.photoId() || undefined,
    stream: ({ params }) =>
      this.photos.getBase64ThumbnailById(params).pipe(
        tap({
          // Only logs. The error still reaches the resource, whose `hasValue()` is then false, and
          // the template falls back to the name.
          error: (failure: unknown) => {
            this.logger.error('Error loading the photo of an insurance card', failure);
          },
        }),
      ),
  });
  protected readonly icons = { cameraOutline };
}
