/*
 * Checks how the photo service moves a patient between form, popups, photo pages and server.
 * `open` sets up the real service and album over fake overlays and navigation, while HTTP requests
 * wait until a test answers them. `card` supplies one side of a card whose controls the service
 * writes to. Tests drive the service through its subjects and methods, then look at the form, the
 * navigation calls and the pending requests.
 */
import { HttpHeaders, HttpResponse, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import type { InsurancePhoto } from '../../../api/portal-v2/insurance-photo';
import { Overlays } from '../../../base/feedback/overlays';
import { BrowserBack } from '../../../base/native/browser-back';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { SessionTokens } from '../../../core/session/session-tokens';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import type { InsurancePhotoInfo } from '../insurance-photo-info';
import { InsurancesFormModel } from '../parts/insurances-form-model';
import { InsurancePhotoAlbum } from './insurance-photo-album';
import { InsurancePhotoService } from './insurance-photo-service';

const jpeg = 'data:image/jpeg;base64,AAAA';

function open() {
  // Signs in before anything is injected; this id returns in the upload address that a later test
  // expects.
  fillStorage({ sub: 'maya' });
  // Unless a test sets an answer, `openModal` resolves to undefined, which the service's `confirm`
  // turns into false, so an unanswered question counts as a refusal.
  const overlays = {
    chooseAction: vi.fn<() => Promise<string | undefined>>(),
    closeToasts: vi.fn(),
    openModal: vi.fn<(load: unknown, inputs: { title: string }) => Promise<unknown>>(() => Promise.resolve()),
  };
  const browser = { goBack: vi.fn(() => Promise.resolve()) };
  const navigation = {
    navigateForward: vi.fn<(to: string[]) => Promise<boolean>>(() => Promise.resolve(true)),
  };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideTranslateService(),
      provideHttpClientTesting(),
      { provide: Overlays, useValue: overlays },
      { provide: NavController, useValue: navigation },
      { provide: BrowserBack, useValue: browser },
    ],
  });
  const http = TestBed.inject(HttpTestingController);
  const answerList = (...photos: InsurancePhoto[]) => {
    // No arguments means a null list, not an empty array, so the null answer is covered too.
    const answer = { photos: photos.length > 0 ? photos : null };
    // `expectOne` throws unless exactly one matching request is open, so each call also proves
    // that the list was asked for once.
    http.expectOne(({ url }) => url.endsWith('/insurance-photos')).flush(answer);
  };
  // `match` takes the requests it finds off the open list, so a second call returns only the
  // deletions sent since the first. The id is the last part of the address.
  const deleted = () =>
    http.match(({ method }) => method === 'DELETE').map(({ request }) => request.url.split('/').at(-1));
  const service = TestBed.inject(InsurancePhotoService);
  return {
    service,
    album: TestBed.inject(InsurancePhotoAlbum),
    overlays,
    browser,
    navigation,
    http,
    answerList,
    deleted,
  };
}

/**
 * Both controls belong to the same insurance, so turning the card leads from the front control to
 * the back control of one form.
 */
function card(frontPhoto: string | null = null): InsurancePhotoInfo {
  const insurancesForm = new InsurancesFormModel([{ insuranceName: 'Harbor Mutual', frontPhotoId: frontPhoto }]);
  const { frontPhotoId, backPhotoId } = insurancesForm.array.controls[0]?.controls ?? ({} as never);
  return {
    order: 0,
    side: 'Front',
    control: frontPhotoId,
    otherSide: 'Back',
    otherControl: backPhotoId,
    otherSideUploaded: false,
    insuranceName: 'Harbor Mutual',
    insurancesForm,
  };
}

describe('the camera', () => {
  it('goes on to the side that has no photo, then back to the form', async () => {
    const { service, browser } = open();
    // `closePage` returns early unless the address is that of a photo page, so without this line
    // `goBack` would not be called.
    history.replaceState(null, '', '/onboarding/insurance-photo');
    const front = card();
    const turned = vi.fn();
    service.takeOtherSide$.subscribe(turned);
    service.photoInfo = front;
    // The handler reaches no `await` while the other side is missing, so the turned card can be
    // checked right after this call.
    service.insurancePhotoUploaded$.next('1');
    expect(turned).toHaveBeenCalledOnce();
    expect(service.photoInfo).toMatchObject({ side: 'Back', control: front.otherControl, otherSideUploaded: true });
    // `otherSideUploaded` is now true, so this id lands in the back control and the page closes
    // instead of turning the card again.
    service.insurancePhotoUploaded$.next('2');
    expect([front.control.value, front.otherControl?.value]).toEqual(['1', '2']);
    expect(turned).toHaveBeenCalledOnce();
    await vi.waitFor(() => {
      expect(browser.goBack).toHaveBeenCalledOnce();
    });
  });
});

describe('the actions for one side of a card', () => {
  // Columns: way of saving, chosen action, photo id, expected popup title, and whether a page
  // opens. Replacing photo '1' is questioned only in the old way. With no photo there is nothing
  // to lose, so row three goes straight to the page.
  it.each([
    ['old', 'take', '1', 'insurancePhoto.CONFIRM_TO_DELETE', false],
    ['new', 'take', '1', undefined, true],
    ['old', 'select', null, undefined, true],
    ['new', 'delete', '1', 'insurancePhoto.DELETE_PHOTO', false],
  ])(
    'by the %s way of saving, "%s" for a side with photo %s asks %s',
    async (logic, action, id, question, isOpened) => {
      const { service, overlays, navigation } = open();
      service.useNewInsurancePhotoSaveLogic = logic === 'new';
      overlays.chooseAction.mockResolvedValue(action);
      const front = card(id);
      await service.showActionSheet(front);
      // Stays undefined when no popup was opened, which is how the table writes "not asked".
      expect(overlays.openModal.mock.calls[0]?.[1].title).toBe(question);
      expect(navigation.navigateForward).toHaveBeenCalledTimes(Number(isOpened));
      // Even 'delete' leaves the id in place, because the popup was never confirmed.
      expect(front.control.value).toBe(id);
      expect(service.showBackdrop$.value).toBe(false);
    },
  );
});

// Both answers make the method return false, so only the navigation count tells a real "no" to
// skipping from a popup that ended without an answer.
it.each([
  ['who wants to add photos', { confirmed: false }, 1],
  ['whose session has ended', undefined, 0],
])('opens the camera for a patient %s', async (_, answer, times) => {
  const { service, overlays, navigation } = open();
  overlays.openModal.mockResolvedValue(answer);
  expect(await service.checkForMissingPhotos({ ...card(), order: 0 })).toBe(false);
  expect(navigation.navigateForward).toHaveBeenCalledTimes(times);
});

describe('the practice’s photos', () => {
  it('are listed once for all who wait, and again after a failure', () => {
    const { service, http, answerList } = open();
    const [first, second] = [vi.fn(), vi.fn()];
    const failed = vi.fn();
    service.getBase64ThumbnailById('1').subscribe({ error: failed });
    service.getBase64ThumbnailById('2').subscribe({ error: failed });
    // One failed request reaches both waiting callers. The failure isn't kept: the next call below
    // asks for the list again.
    http.expectOne(({ url }) => url.endsWith('/insurance-photos')).flush(null, { status: 500, statusText: '' });
    expect(failed).toHaveBeenCalledTimes(2);
    service.getBase64ThumbnailById('1').subscribe(first);
    service.getBase64ThumbnailById('gone').subscribe(second);
    // Photo '1' is listed, so its thumbnail is fetched by file name; 'gone' is not, so its caller
    // gets an empty text.
    answerList({ id: '1', status: 'Drafted', fileName: '1.jpeg' });
    http.expectOne(({ url }) => url.endsWith('/insurance-thumbs/1.jpeg'));
    expect(second).toHaveBeenCalledWith('');
    service.getBase64ThumbnailById('2').subscribe(second);
    // Throws unless asking for '2' sent a new list request, so the earlier list, which lacked that
    // id, was not the last word.
    answerList();
    expect(second).toHaveBeenCalledTimes(2);
  });

  it('belong to the patient who is signed in', () => {
    const { service, album, http } = open();
    service.uploadPhoto(jpeg, card()).subscribe();
    const { request } = http.expectOne(({ url }) => url.endsWith('/maya/insurance-photos/upload'));
    // The data URL is cut at the comma: 'AAAA' is the data, and 'data:image/jpeg;base64' gives
    // 'jpeg', the text between the slash and the semicolon.
    expect(request.body).toEqual({ insuranceImage: { data: 'AAAA', extension: 'jpeg' }, type: 'Front' });
    const headers = new HttpHeaders({ Location: '/v2/patients/maya/insurance-photos/1.jpeg/download' });
    // The id comes from the `Location` header: '1.jpeg' before '/download' gives '1'.
    expect(album.keepUploaded(new HttpResponse({ headers }), jpeg)).toBe('1');
    const shown = vi.fn();
    service.getBase64ThumbnailById('1').subscribe(shown);
    // Nothing was flushed, so the picture comes from what the album kept at upload.
    expect(shown).toHaveBeenCalledWith(jpeg);
    fillStorage({ sub: 'sam' });
    // Ends maya's session. The same id must then no longer show her picture, and the list is
    // requested for sam instead.
    TestBed.inject(SessionTokens).forgotten$.next();
    service.getBase64ThumbnailById('1').subscribe(shown);
    expect(shown).toHaveBeenCalledOnce();
    http.expectOne(({ url }) => url.endsWith('/sam/insurance-photos'));
  });

  it('lose those of this session that no insurance names and no save has named', () => {
    const { service, album, deleted } = open();
    for (const id of ['named', 'saved', 'left', 'too']) {
      const headers = new HttpHeaders({ Location: `/insurance-photos/${id}.jpeg/download` });
      album.keepUploaded(new HttpResponse({ headers }), jpeg);
    }
    const details = TestBed.inject(PatientDetailsService);
    // Naming 'saved' in a save is enough to protect it, though no answer to that save is given
    // here.
    details.updateInsurances({ insurances: [{ backPhotoId: 'saved' }] }, 'MyAccount'); // whether it succeeds or not
    service.cleanUpDraftPhotos([{ frontPhotoId: 'named' }]);
    expect(deleted()).toEqual(['left', 'too']);
    service.cleanUpDraftPhotos([]);
    // With no insurance naming it, 'named' goes as well. 'saved' is still spared, and 'left' and
    // 'too' are not deleted twice.
    expect(deleted()).toEqual(['named']);
  });
});
