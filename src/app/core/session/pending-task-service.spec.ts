import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { NEVER, type Observable, of, throwError } from 'rxjs';
import { ForbiddenError, NoConnectionError } from '../../base/errors/errors';
import { AppSettingsService } from '../config/app-settings-service';
import { AppLogger } from '../logging/app-logger';
import { fillStorage, tokenOf } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { AuthService } from './auth-service';
import { PendingTaskService } from './pending-task-service';
import { RunningVisits } from './running-visits';
import { SavedVisit } from './saved-visit';

describe('the start of the app', () => {
  const logOut = vi.fn();
  const navigateRoot = vi.fn();
  const has = vi.fn<(sessionId?: string) => Observable<boolean>>();
  const error = vi.fn();
  let storage: StorageHelper;

  beforeEach(() => {
    storage = fillStorage();
    vi.resetAllMocks();
    logOut.mockResolvedValue(undefined);
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthService, useValue: { logOut } },
        { provide: RunningVisits, useValue: { has } },
        { provide: NavController, useValue: { navigateRoot } },
        { provide: AppLogger, useValue: { error } },
      ],
    });
  });

  const visit = { activeSession: { sessionId: 's1' } };

  it.each([
    ['a visit', visit, { sessionId: 's1' }],
    ['a visit without a session', { activeSession: null }, {}],
    [
      'a guest’s visit',
      { activeSession: { sessionId: 's1', linkId: 'l1', practiceRoute: 'harbor-lane', guestName: 'Kim' } },
      { sessionId: 's1', linkId: 'l1', practiceRoute: 'harbor-lane' },
    ],
  ])('goes back into %s that still runs', async (_, stored, queryParams) => {
    has.mockReturnValue(of(true));
    storage.write(StorageHelper.telehealthSessionData, stored);
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith(['/app/telehealth'], { queryParams });
    expect(logOut).not.toHaveBeenCalled();
  });

  it('gives no foreign server the session of a visit', async () => {
    storage.write(StorageHelper.tokenKey, tokenOf({ sub: 'maya' }));
    TestBed.inject(SavedVisit).store(visit);
    TestBed.inject(AppSettingsService).appSettings = { API_BASE_PATH: 'https://other.test' };
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(has).not.toHaveBeenCalled();
    expect(logOut).toHaveBeenCalledExactlyOnceWith(false);
  });

  it.each([
    ['is over', () => of(false), 1],
    ['can’t be asked about without a connection', () => throwError(() => new NoConnectionError()), 4],
    ['can’t be asked about at a busy practice', () => throwError(() => new HttpErrorResponse({ status: 429 })), 4],
    ['is refused', () => throwError(() => new ForbiddenError()), 1],
    ['nobody answers for', () => NEVER, 1],
  ])('signs out when the visit %s', async (_, answer, questions) => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    has.mockImplementation(answer);
    storage.write(StorageHelper.tokenKey, tokenOf({ sub: 'maya' }));
    TestBed.inject(SavedVisit).store(visit);
    const start = TestBed.inject(PendingTaskService).handlePendingTask();
    await vi.waitFor(() => {
      expect(has).toHaveBeenCalledExactlyOnceWith('s1');
    });
    await vi.advanceTimersByTimeAsync(8000);
    await start;
    vi.useRealTimers();
    expect(has).toHaveBeenCalledTimes(questions);
    expect(logOut).toHaveBeenCalledExactlyOnceWith(false);
    expect(navigateRoot).not.toHaveBeenCalled();
    expect(storage.read(StorageHelper.telehealthSessionData)).toBeNull();
  });

  it('does not lead into the visit of somebody else who used this phone', async () => {
    storage.write(StorageHelper.tokenKey, tokenOf({ sub: 'maya' }));
    TestBed.inject(SavedVisit).store(visit);
    storage.write(StorageHelper.tokenKey, tokenOf({ sub: 'tom' }));
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(navigateRoot).not.toHaveBeenCalled();
    expect(logOut).toHaveBeenCalledOnce();
  });

  it.each([
    ['leads a guest who is back from the settings in time to the lobby', 'guest', 4, 1],
    ['leads no guest there who comes later', 'guest', 6, 0],
    ['leads nobody else there', 'maya', 4, 0],
  ])('%s', async (_, scope, minutes, times) => {
    fillStorage(
      { scope },
      [StorageHelper.guestLinkKey, { linkId: 'l1', routeName: 'harbor-lane', guestId: 'kim' }],
      [StorageHelper.leftForSettingsKey, Date.now() - minutes * 60_000],
    );
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(logOut).toHaveBeenCalledExactlyOnceWith(false);
    const lobby = ['/guest-access/lobby', { queryParams: { practiceRoute: 'harbor-lane', id: 'l1' } }];
    expect(navigateRoot.mock.calls).toEqual(Array.from({ length: times }, () => lobby));
  });

  it('otherwise signs out, and goes on even if that fails twice', async () => {
    logOut.mockRejectedValue(new Error('full'));
    storage.write(StorageHelper.tokenKey, 'of the last session');
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(logOut.mock.calls).toEqual([[false], [false]]);
    expect(error).toHaveBeenCalledWith('Error handling pending task', new Error('full'));
    expect(navigateRoot).not.toHaveBeenCalled();
  });
});
