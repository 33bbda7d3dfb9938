/*
 * Tests the state of an open form and the service that sends its answers, with the real services
 * on a fake HTTP backend. The first group opens forms for different people and checks what the
 * signals hold. The second answers each request by hand and checks the order, bodies, addresses
 * and headers. Both groups build their data with the two helpers below.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { ESignatureForm, ESignatureSigner } from '../../../api/forms/e-signature-form';
import { emptyGuid } from '../../../base/helpers/guid';
import { ESignatureFormService } from './e-signature-form-service';
import { ESignatureService } from './e-signature-service';
import { ESignatureSignerService } from './e-signature-signer-service';

/**
 * By default a pending signer with order 0 who is known as patient `p`; a test passes just the
 * fields that differ.
 */
const signer = (more: Partial<ESignatureSigner> = {}): ESignatureSigner => ({
  id: 's1',
  order: 0,
  status: 'Pending',
  patientUid: 'p',
  ...more,
});
/**
 * Three components in two documents. The signature without a key can't be matched to anything, so
 * `here` is the one place to sign.
 */
const form = (signers: ESignatureForm['signers'], status: ESignatureForm['status'] = 'Pending'): ESignatureForm => ({
  id: 'f',
  status,
  signers,
  template: {
    refName: 'TreatmentPlanStatement',
    documents: [
      { components: [{ componentKey: 'name', type: 'Text' }, { type: 'Signature' }] },
      { components: [{ componentKey: 'here', type: 'Signature' }] },
    ],
  },
});

let sent: HttpTestingController;
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  sent = TestBed.inject(HttpTestingController);
});
afterEach(() => {
  // Fails a test if a request went out that it didn't expect.
  sent.verify();
});

describe('the form that is filled in', () => {
  it('knows its signer’s answers and places to sign, however often it is opened', () => {
    const current = TestBed.inject(ESignatureFormService);
    const { signer: currentSigner } = TestBed.inject(ESignatureSignerService);
    const answers = { id: 'r', responseValues: { components: [{ componentKey: 'name', componentValue: 'Maya' }] } };
    // The first signer also has the patient uid `p` but is known by the guardian id `g`. So `p`
    // has to find the second one, `s1`.
    const opened = form([signer({ id: 's0', guardianId: 'g' }), signer({ signerResponses: [answers] })]);
    current.initialize('p', opened);
    // The same object on purpose: the second opening must not add another signature for `here`.
    current.initialize('p', opened);
    expect(current.template().map(({ componentValue }) => componentValue)).toEqual(['Maya', undefined, undefined]);
    expect(currentSigner()?.signerSignatures).toEqual([{ id: emptyGuid, signerId: 's1', componentKey: 'here' }]);
    expect([current.isCanFillForm(), current.isViewOnly(), current.isTreatmentPlanTemplate()]).toEqual([
      true,
      false,
      true,
    ]);

    // A response can hold null in place of its list of answers, which has to read as no answers.
    current.initialize('p', form([signer({ signerResponses: [{ responseValues: { components: null } }] })]));
    expect(current.template().some(({ componentValue }) => componentValue)).toBe(false);

    // Somebody who isn't a signer still gets all three components, but neither a signer nor a
    // response may remain from the opening before. The completed status alone makes the form
    // view-only and downloadable.
    current.initialize('somebody else', form(opened.signers, 'Completed'));
    expect([currentSigner(), current.signerResponseValue()]).toEqual([undefined, undefined]);
    expect(current.template()).toHaveLength(3);
    expect([current.isCanFillForm(), current.isViewOnly(), current.isDownloadable()]).toEqual([false, true, true]);

    // Opened again so that `clear` has a form, a signer and a response to remove.
    current.initialize('p', opened);
    current.clear();
    expect([current.form(), currentSigner(), current.signerResponseValue()]).toEqual([undefined, undefined, undefined]);
    expect(current.template()).toEqual([]);
  });

  // The last row leaves the signer without any id, which gives the empty guid.
  it.each<[string, Partial<ESignatureSigner>]>([
    ['g', { guardianId: 'g' }],
    ['p', {}],
    [emptyGuid, { patientUid: null }],
  ])('is signed by %s', (person, ids) => {
    expect(TestBed.inject(ESignatureFormService).getPracticeUserId(signer(ids))).toBe(person);
  });
});

describe('ESignatureService', () => {
  it('saves answers one after another, and finalizes under the id that they got', () => {
    const service = TestBed.inject(ESignatureService);
    TestBed.inject(ESignatureFormService).initialize('p', form([signer()]));
    service.initialize();
    const done = vi.fn();
    const answers = [{ componentKey: 'name', componentValue: 'Maya', type: 'Text' }];
    service.saveResponse(answers, 'f', 's1').subscribe(done);
    // Called while the first save is still unanswered. The second save must wait: `expectOne` in
    // `save` would fail if two matching requests were open at once.
    service.finalizeForm('f', 's1', { isFinal: true }, answers).subscribe(done);
    const save = () =>
      sent.expectOne(({ method, url }) => method === 'POST' && url.endsWith('/forms/f/signers/s1/responses'));
    const first = save();
    // The first save has no id to send yet, and the `type` of the answer is left out.
    expect(first.request.body).toEqual({
      id: undefined,
      responseValues: { singerId: 's1', components: [{ componentKey: 'name', componentValue: 'Maya' }] },
    });
    first.flush('r1');
    // This save belongs to the finalizing call, which stores the answers once more before its PUT
    // goes out.
    save().flush('r2');
    sent
      .expectOne(({ method, url }) => method === 'PUT' && url.endsWith('/forms/f/signers/s1/finalize'))
      .flush('final');
    // Each caller gets the result of its own call; the `r2` of the save in between reaches
    // neither.
    expect(done.mock.calls).toEqual([['r1'], ['final']]);

    const refused = vi.fn();
    service.finalizeForm('f', 's1', {}, []).subscribe({ error: refused });
    const third = save();
    // The id from the latest save, `r2`, goes along with the next one.
    expect(third.request.body).toMatchObject({ id: 'r2' });
    // A refused save ends the finalizing with an error. A PUT sent in spite of it would fail the
    // check after the test.
    third.flush(null, { status: 409, statusText: 'Conflict' });
    expect(refused).toHaveBeenCalledOnce();
    service.cleanup();
  });

  it('reads a patient’s forms by their states, and a form in three ways', () => {
    const service = TestBed.inject(ESignatureService);
    service.getPatientForms('p', 'Pending', 'Completed').subscribe();
    const { urlWithParams } = sent.expectOne(() => true).request;
    // Several states repeat the same parameter and aren't joined into one value.
    expect(urlWithParams.split('?')[1]).toBe('PatientUid=p&Status=Pending&Status=Completed');
    for (const type of ['application/json', 'application/pdf', 'text/html'] as const) {
      service.getFormById('f', 'p', 's1', type).subscribe();
      // The address is the same for all three types; the `Accept` header alone tells them apart.
      expect(sent.expectOne(({ url }) => url.endsWith('/v2/forms/f')).request.headers.get('Accept')).toBe(type);
    }
    const found = vi.fn();
    service.getSignerById('s1', 'f').subscribe(found);
    // The answer is a whole form, from which the service has to pick the signer `s1`.
    sent.expectOne(() => true).flush(form([signer()]));
    expect(found).toHaveBeenCalledExactlyOnceWith(signer());
  });
});
