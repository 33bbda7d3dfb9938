import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { AppLogger } from '../logging/app-logger';
import { StorageHelper } from '../storage/storage-helper';
import { AuthService } from './auth-service';
import { PendingTaskService } from './pending-task-service';
import { SavedVisit } from './saved-visit';

describe('the start of the app', () => {
  const logOut = vi.fn();
  const navigateRoot = vi.fn();
  const error = vi.fn();

  beforeEach(() => {
    localStorage.clear();
    vi.resetAllMocks();
    logOut.mockResolvedValue(undefined);
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthService, useValue: { logOut } },
        { provide: NavController, useValue: { navigateRoot } },
        { provide: AppLogger, useValue: { error } },
      ],
    });
  });

  afterEach(() => {
    localStorage.clear();
  });

  it.each([
    ['a visit', { activeSession: { sessionId: 's1' } }, { sessionId: 's1' }],
    ['a visit without a session', { activeSession: null }, {}],
  ])('goes back into %s', async (_, stored, queryParams) => {
    await firstValueFrom(TestBed.inject(StorageHelper).store(StorageHelper.telehealthSessionData, stored));
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/app/telehealth', { queryParams });
    expect(logOut).not.toHaveBeenCalled();
  });

  it('does not lead into the visit of somebody else who used this phone', async () => {
    const storage = TestBed.inject(StorageHelper);
    const signIn = (sub: string) =>
      firstValueFrom(storage.store(StorageHelper.tokenKey, `.${btoa(`{"sub":"${sub}"}`)}.`));
    await signIn('maya');
    await firstValueFrom(TestBed.inject(SavedVisit).store({ activeSession: { sessionId: 's1' } }));
    await signIn('tom');
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(navigateRoot).not.toHaveBeenCalled();
    expect(logOut).toHaveBeenCalledOnce();
  });

  it('else signs out, and goes on even if that fails twice', async () => {
    logOut.mockRejectedValue(new Error('full'));
    await firstValueFrom(TestBed.inject(StorageHelper).store(StorageHelper.tokenKey, 'of the last session'));
    await TestBed.inject(PendingTaskService).handlePendingTask();
    expect(logOut.mock.calls).toEqual([[false], [false]]);
    expect(error).toHaveBeenCalledWith('Error handling pending task', new Error('full'));
    expect(navigateRoot).not.toHaveBeenCalled();
  });
});
