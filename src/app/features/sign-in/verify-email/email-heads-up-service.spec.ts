/*
 * Checks when EmailHeadsUpService lets the person pass, when it prompts and what it remembers,
 * with the portal account, the modal and the idle service replaced. Each test first sets what
 * `portalAccount` says about the address and, if a prompt is due, how `openModal` answers. It then
 * subscribes through `showHeadsUpIfNeeded()`. The `idle` object is shared by all the tests, which
 * read from it whether the service puts `forceIdle` back.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of } from 'rxjs';
import { PortalV2PortalAccountApi } from '../../../api/portal-v2/portal-v2-portal-account-api';
import { Overlays } from '../../../base/feedback/overlays';
import { IdleService } from '../../../core/idle/idle-service';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailHeadsUpService } from './email-heads-up-service';

describe('EmailHeadsUpService', () => {
  const idle = { forceIdle: false };
  const openModal = vi.fn();
  const portalAccount = vi.fn();
  let service: EmailHeadsUpService;

  beforeEach(() => {
    // Forgets the calls but not the implementations, so a test that depends on an answer sets its
    // own.
    vi.clearAllMocks();
    // The stored address differs from the one in the patient record below, so a test can tell
    // which of the two reaches the prompt.
    fillStorage({ sub: 'p1' }, [StorageHelper.portalUserEmailKey, 'eva@example.com']);
    TestBed.configureTestingModule({
      providers: [
        { provide: IdleService, useValue: idle },
        { provide: Overlays, useValue: { openModal } },
        { provide: PortalV2PortalAccountApi, useValue: { v2PatientsPatientUidPortalAccountGet: portalAccount } },
        {
          provide: PatientDetailsService,
          useValue: { get: () => of({ emails: [{ type: 'Portal', emailAddress: 'record@example.com' }] }) },
        },
      ],
    });
    service = TestBed.inject(EmailHeadsUpService);
  });

  it('lets a verified address pass, and asks the practice again only after a reset', async () => {
    portalAccount.mockReturnValue(of({ isEmailVerified: true }));
    for (let i = 0; i < 2; i++) expect(await firstValueFrom(service.showHeadsUpIfNeeded())).toBe(true);
    expect(portalAccount).toHaveBeenCalledTimes(1);
    service.reset();
    await firstValueFrom(service.showHeadsUpIfNeeded());
    expect(portalAccount).toHaveBeenCalledTimes(2);
    expect(openModal).not.toHaveBeenCalled();
  });

  // `undefined` is a prompt that closes without an answer. It counts as a no, since only a strict
  // `true` lets the person pass.
  it.each([
    [true, true],
    [false, false],
    [undefined, false],
  ])('takes the answer of the prompt, and asks again only if it was no: %s', async (answer, expected) => {
    portalAccount.mockReturnValue(of({ isEmailVerified: false }));
    openModal.mockImplementation(() => {
      // Checked while the modal opens: the flag has to be set before `openModal` is called, not
      // after the answer.
      expect(idle.forceIdle).toBe(true);
      return Promise.resolve(answer);
    });
    expect(await firstValueFrom(service.showHeadsUpIfNeeded())).toBe(expected);
    expect(idle.forceIdle).toBe(false);
    expect(openModal.mock.lastCall?.[1]).toMatchObject({
      emails: [{ type: 'Portal', emailAddress: 'eva@example.com' }],
    });
    // The second call works from the remembered answer: after a yes the count of prompts stays at
    // 1, after a no it rises to 2.
    await firstValueFrom(service.showHeadsUpIfNeeded());
    expect(openModal).toHaveBeenCalledTimes(expected ? 1 : 2);
  });

  it('doesn’t propose the patient’s address to somebody who acts for them', async () => {
    // No portal address is stored here, and the record's only entry is of type Portal, which is
    // filtered out for a guardian. That leaves an empty list.
    fillStorage({ sub: 'p1' }, [StorageHelper.personaKey, 'guardian']);
    portalAccount.mockReturnValue(of({ isEmailVerified: false }));
    openModal.mockResolvedValue(true);
    await firstValueFrom(service.showHeadsUpIfNeeded());
    expect(openModal.mock.lastCall?.[1]).toMatchObject({ emails: [] });
  });

  it('closes the prompt when nobody waits for it any more', () => {
    portalAccount.mockReturnValue(of({ isEmailVerified: false }));
    // Never settles, so only the unsubscribing can end the prompt.
    openModal.mockReturnValue(new Promise(() => undefined));
    service.showHeadsUpIfNeeded().subscribe().unsubscribe();
    const closed = vi.fn();
    // Subscribes after the end on purpose: `over$` replays its signal to a component that comes
    // late.
    (openModal.mock.lastCall?.[1] as { over$: Observable<void> }).over$.subscribe(closed);
    expect(closed).toHaveBeenCalled();
    expect(idle.forceIdle).toBe(false);
  });

  it('fails when nobody is signed in', async () => {
    fillStorage();
    await expect(firstValueFrom(service.showHeadsUpIfNeeded())).rejects.toThrow('Patient UID not found');
  });
});
