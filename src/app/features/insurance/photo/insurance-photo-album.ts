import type { HttpEvent, HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, EMPTY, finalize, map, merge, type Observable, of, share, switchMap, tap } from 'rxjs';
import type { InsurancePhoto, InsurancePhotoUpload } from '../../../api/portal-v2/insurance-photo';
import { PortalV2InsurancePhotosApi } from '../../../api/portal-v2/portal-v2-insurance-photos-api';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { UntilSignOut } from '../../../core/session/until-sign-out';
import { UserContextService } from '../../../core/session/user-context-service';
import { PortalFileClient } from '../../../shared/documents/portal-file-client';
import { readBlobAsDataUrl } from '../../../shared/documents/read-blob-as-data-url';

/** What the app has of one patient's photos. Pictures are data URLs, by the id of their photo. */
class PatientPhotos {
  readonly localBase64Photos = new Map<string, string>();
  readonly localBase64Thumbnails = new Map<string, string>();
  photoData: readonly InsurancePhoto[] = [];
  /** The running request for the list, which all callers share. */
  request: Observable<readonly InsurancePhoto[]> | undefined;
}

/** The photos of insurance cards that the practice has. */
@Injectable({ providedIn: 'root' })
export class InsurancePhotoAlbum {
  private readonly api = inject(PortalV2InsurancePhotosApi);
  private readonly files = inject(PortalFileClient);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly userContext = inject(UserContextService);
  private readonly photos = new UntilSignOut(() => new PatientPhotos());

  upload(photo: InsurancePhotoUpload): Observable<HttpEvent<unknown>> {
    return this.userContext.forPatient((patientUid) =>
      this.api.v2PatientsPatientUidInsurancePhotosUploadPost(photo, patientUid, 'events', true),
    );
  }

  /** Keeps the picture that was sent, and returns the id of its photo. */
  keepUploaded({ headers }: HttpResponse<unknown>, dataUrl: string): string {
    const [name] = headers.get('Location')?.split('/').slice(-2) ?? [];
    const id = name?.split('.')[0];
    if (!id) throw new Error('The practice didn’t say where the photo is');
    this.photos.value.localBase64Photos.set(id, dataUrl);
    this.patientDetails.draftPhotoIds.next([...this.patientDetails.draftPhotoIds.value, id]);
    return id;
  }

  /** Answers undefined if the practice no longer has the photo. */
  getPhotoById(id: string): Observable<InsurancePhoto | undefined> {
    const find = (list: readonly InsurancePhoto[]) => list.find((photo) => photo.id === id);
    return this.forPatient((patientUid, photos) => {
      const known = find(photos.photoData);
      return known ? of(known) : this.loadList(patientUid, photos).pipe(map(find));
    });
  }

  /** Answers an empty text if the practice no longer has the photo. */
  getBase64ThumbnailById(id: string): Observable<string> {
    return this.forPatient((_, { localBase64Photos, localBase64Thumbnails }) => {
      const known = localBase64Photos.get(id);
      return known ? of(known) : this.getPicture(id, 'insurance-thumbs', localBase64Thumbnails);
    });
  }

  /** Answers an empty text if the practice no longer has the photo. */
  getBase64PhotoById(id: string): Observable<string> {
    return this.forPatient((_, { localBase64Photos }) => this.getPicture(id, 'insurance-photos', localBase64Photos));
  }

  /**
   * Deletes the drafts of this session that aren't among `ids`. Drafts of other sessions stay: another tab may be about
   * to save them, and for a while a late practice calls saved photos drafts, too.
   */
  deleteDraftsExcept(ids: readonly unknown[]): Observable<unknown> {
    const { draftPhotoIds } = this.patientDetails;
    const unused = draftPhotoIds.value.filter((id) => !ids.includes(id));
    draftPhotoIds.next(draftPhotoIds.value.filter((id) => ids.includes(id)));
    return this.userContext.forPatient((patientUid) => merge(...unused.map((id) => this.deletePhoto(id, patientUid))));
  }

  /** Never fails: a draft that stays does no harm. */
  private deletePhoto(id: string, patientUid: string): Observable<unknown> {
    return this.api.v2PatientsPatientUidInsurancePhotosPhotoIdDelete(patientUid, id).pipe(catchError(() => EMPTY));
  }

  private getPicture(id: string, folder: string, known: Map<string, string>): Observable<string> {
    const picture = known.get(id);
    if (picture) return of(picture);
    return this.getPhotoById(id).pipe(
      switchMap((photo) => (photo ? this.download(folder, photo.fileName) : of(''))),
      tap((dataUrl) => {
        if (dataUrl) known.set(id, dataUrl);
      }),
    );
  }

  private download(folder: string, fileName: string): Observable<string> {
    return this.userContext.forPatient((patientUid) =>
      this.files
        .get(['v2', 'patients', patientUid, folder, fileName])
        .pipe(switchMap(({ body }) => readBlobAsDataUrl(body ?? new Blob()))),
    );
  }

  private loadList(patientUid: string, photos: PatientPhotos): Observable<readonly InsurancePhoto[]> {
    photos.request ??= this.api.v2PatientsPatientUidInsurancePhotosGet(patientUid).pipe(
      map((answer) => answer.photos ?? []),
      tap((list) => {
        photos.photoData = list;
      }),
      finalize(() => {
        photos.request = undefined;
      }),
      share(),
    );
    return photos.request;
  }

  /** Passes the photos on as they are now: a late answer mustn't come among those of the next patient. */
  private forPatient<T>(use: (patientUid: string, photos: PatientPhotos) => Observable<T>): Observable<T> {
    return this.userContext.forPatient((patientUid) => use(patientUid, this.photos.value));
  }
}
