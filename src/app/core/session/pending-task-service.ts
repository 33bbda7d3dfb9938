import { inject, Injectable, Injector } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { defer, firstValueFrom, type Observable, retry, switchMap, throwError, timeout } from 'rxjs';
import { isPassing } from '../../base/errors/errors';
import { growingPause } from '../../base/helpers/growing-pause';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { SavedVisit } from './saved-visit';
import { SessionLoader } from './session-loader';

/** What the app was in the middle of when it was closed. */
export interface PendingTask {
  taskName: 'telehealth';
  sessionData: { activeSession?: VisitAddress | null };
}

/** What the address of a visit says; the last two are a guest's way back to the lobby. */
interface VisitAddress {
  sessionId?: string;
  linkId?: string;
  practiceRoute?: string;
}

/** For the answer whether a visit still runs: nothing is on screen meanwhile. */
const patienceMs = 8000;

/** At the start: goes back into a visit that still runs, or ends the last session. */
@Injectable({ providedIn: 'root' })
export class PendingTaskService {
  private readonly session = inject(SessionLoader);
  private readonly storage = inject(StorageHelper);
  private readonly savedVisit = inject(SavedVisit);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);
  private readonly injector = inject(Injector);

  async collectPendingTask(): Promise<PendingTask | null> {
    const sessionData = await firstValueFrom(this.savedVisit.read<PendingTask['sessionData']>());
    return sessionData && { taskName: 'telehealth', sessionData };
  }

  /** Never fails: the app starts whatever the device has kept. */
  async handlePendingTask(): Promise<void> {
    try {
      const task = await this.collectPendingTask();
      const visit = task?.sessionData.activeSession ?? {};
      if (task && (await this.isRunning(visit.sessionId))) this.resumeVisit(visit);
      else await this.endSession();
    } catch (failure) {
      this.logger.error('Error handling pending task', failure);
      await this.endSession().catch((second: unknown) => {
        this.logger.error('Error signing out at the start', second);
      });
    }
  }

  /** Days may have passed, and somebody else may hold the phone: without an answer nobody stays signed in. */
  private isRunning(sessionId: string | undefined): Promise<boolean> {
    const isRunning$ = defer(() => import('./running-visits')).pipe(
      switchMap(({ RunningVisits }) => this.injector.get(RunningVisits).has(sessionId)),
      retry({ delay: whilePassing }),
      timeout(patienceMs),
    );
    return firstValueFrom(isRunning$);
  }

  private async endSession(): Promise<void> {
    const token = await firstValueFrom(this.storage.get(StorageHelper.tokenKey));
    if (token !== null) await (await this.session.load()).logOut(false);
    await firstValueFrom(this.savedVisit.remove());
  }

  private resumeVisit({ sessionId, linkId, practiceRoute }: VisitAddress): void {
    const queryParams = { sessionId, linkId, practiceRoute };
    // Not awaited: the router waits for the start, of which this is a part. Given a list, it leaves out what is missing.
    void this.navigation.navigateRoot([appRoutePaths.telehealth], { queryParams });
  }
}

function whilePassing(failure: unknown, attempt: number): Observable<unknown> {
  return isPassing(failure) ? growingPause(failure, attempt) : throwError(() => failure);
}
