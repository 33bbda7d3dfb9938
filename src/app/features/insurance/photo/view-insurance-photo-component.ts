import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslatePipe } from '@ngx-translate/core';
import { withLoader } from '../../../base/feedback/with-loader';
import { InsurancePhotoAlbum } from './insurance-photo-album';
import { InsurancePhotoHeaderComponent } from './insurance-photo-header-component';
import { InsurancePhotoService } from './insurance-photo-service';

@Component({
  selector: 'kpt-view-insurance-photo',
  host: { class: 'ion-page' },
  imports: [InsurancePhotoHeaderComponent, IonButton, IonContent, IonFooter, TranslatePipe],
  template: `
    <kpt-insurance-photo-header photoAction="insurancePhoto.VIEW_PHOTO" />
    <ion-content>
      <div class="blank full">
        <h1>{{ (isFront ? 'insurancePhoto.FRONT_OF_CARD' : 'insurancePhoto.BACK_OF_CARD') | translate }}</h1>
        @if (photoSrc(); as picture) {
          <div class="picture"><img [src]="picture" alt="" /></div>
        }
      </div>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" (click)="close()">{{ 'app.DONE' | translate }}</ion-button>
    </ion-footer>
  `,
  styleUrl: './card-picture.css',
})
export class ViewInsurancePhotoComponent {
  private readonly service = inject(InsurancePhotoService);
  private readonly album = inject(InsurancePhotoAlbum);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly isFront = this.service.photoInfo?.side === 'Front';
  protected readonly photoSrc = signal('');

  ionViewWillEnter(): void {
    const id = this.service.photoInfo?.control.value;
    if (!id) {
      void this.close(); // without a form: the app was opened on this page
      return;
    }
    this.album
      .getBase64PhotoById(id)
      .pipe(withLoader('Loading...'), takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (picture) => {
          if (picture) this.photoSrc.set(picture);
          else void this.fail(new Error('The practice no longer has the photo'));
        },
        error: (failure: unknown) => void this.fail(failure),
      });
  }

  protected close(): Promise<void> {
    return this.service.closePage();
  }

  private async fail(failure: unknown): Promise<void> {
    void this.service.tellFailure('Load photo', 'insurancePhoto.LOAD_PHOTO_FAILED', failure);
    await this.close();
  }
}
