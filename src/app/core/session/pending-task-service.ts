import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { SavedVisit } from './saved-visit';
import { SessionLoader } from './session-loader';

/** What the app was in the middle of when it was closed. */
export interface PendingTask {
  taskName: 'telehealth';
  sessionData: { activeSession?: { sessionId?: string } | null };
}

/** At the start: goes back into a visit in progress, or ends the last session. */
@Injectable({ providedIn: 'root' })
export class PendingTaskService {
  private readonly session = inject(SessionLoader);
  private readonly storage = inject(StorageHelper);
  private readonly savedVisit = inject(SavedVisit);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);

  async collectPendingTask(): Promise<PendingTask | null> {
    const sessionData = await firstValueFrom(this.savedVisit.read<PendingTask['sessionData']>());
    if (sessionData) return { taskName: 'telehealth', sessionData };
    await firstValueFrom(this.savedVisit.remove());
    return null;
  }

  /** Never fails: the app starts whatever the device has kept. */
  async handlePendingTask(): Promise<void> {
    try {
      const task = await this.collectPendingTask();
      if (task) this.resumeVisit(task.sessionData.activeSession?.sessionId);
      else await this.endSession();
    } catch (failure) {
      this.logger.error('Error handling pending task', failure);
      await this.endSession().catch((second: unknown) => {
        this.logger.error('Error signing out at the start', second);
      });
    }
  }

  private async endSession(): Promise<void> {
    const token = await firstValueFrom(this.storage.get(StorageHelper.tokenKey));
    if (token !== null) await (await this.session.load()).logOut(false);
  }

  private resumeVisit(sessionId: string | undefined): void {
    // Not awaited: the router waits for the start, of which this is a part.
    void this.navigation.navigateRoot(appRoutePaths.telehealth, { queryParams: sessionId ? { sessionId } : {} });
  }
}
