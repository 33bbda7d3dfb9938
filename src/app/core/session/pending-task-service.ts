import { inject, Injectable, Injector } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { defer, firstValueFrom, retry, switchMap, timeout } from 'rxjs';
import { whilePassing } from '../../base/helpers/growing-pause';
import { AppSettingsService } from '../config/app-settings-service';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { SavedVisit, type Visit, type VisitAddress } from './saved-visit';
import { SessionLoader } from './session-loader';
import { SessionTokens } from './session-tokens';
import { UserContextService } from './user-context-service';

/** What the app was doing when it was closed. */
export interface PendingTask {
  taskName: 'telehealth';
  sessionData: Visit;
}

/** How long the start waits to hear whether the visit is still running. */
const timeoutMs = 8000;

/** In milliseconds: how long a guest may be in the phone's settings. After that, another person may hold the phone. */
const settingsMs = 5 * 60_000;

/** Returns to a running visit when the app starts, or else ends the last session; a guest may find the lobby again. */
@Injectable({ providedIn: 'root' })
export class PendingTaskService {
  private readonly session = inject(SessionLoader);
  private readonly settings = inject(AppSettingsService);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  private readonly savedVisit = inject(SavedVisit);
  private readonly navigation = inject(NavController);
  private readonly logger = inject(AppLogger);
  private readonly injector = inject(Injector);

  collectPendingTask(): Promise<PendingTask | null> {
    const sessionData = this.savedVisit.read();
    return Promise.resolve(sessionData && { taskName: 'telehealth', sessionData });
  }

  /** Never fails, so that the app starts in any case. */
  async handlePendingTask(): Promise<void> {
    try {
      const task = await this.collectPendingTask();
      const visit = task?.sessionData.activeSession ?? {};
      const isForeign = this.settings.getForeignHost() !== undefined; // that server would get the session by itself
      if (task && !isForeign && (await this.isRunning(visit.sessionId))) this.resumeVisit(visit);
      else await this.endSession();
    } catch (failure) {
      this.logger.error('Error handling pending task', failure);
      await this.endSession().catch((second: unknown) => {
        this.logger.error('Error signing out at the start', second);
      });
    }
  }

  /**
   * Whether the visit is still running. Fails without an answer, which ends the session: another person may hold the
   * phone by now.
   */
  private isRunning(sessionId: string | undefined): Promise<boolean> {
    const isRunning$ = defer(() => import('./running-visits')).pipe(
      switchMap(({ RunningVisits }) => this.injector.get(RunningVisits).has(sessionId)),
      retry({ delay: whilePassing }),
      timeout(timeoutMs),
    );
    return firstValueFrom(isRunning$);
  }

  private async endSession(): Promise<void> {
    const lobby = this.findLobby();
    if (this.tokens.areStored()) await (await this.session.load()).logOut(false);
    this.savedVisit.remove();
    if (lobby) void this.navigation.navigateRoot(appRoutePaths.guestLobby, { queryParams: lobby });
  }

  /**
   * The address of the lobby, for a guest who is back from the phone's settings. An iPhone closes the app when camera or
   * microphone are switched there, and then starts it without the guest's link.
   */
  private findLobby(): { practiceRoute: string; id: string } | null {
    const link = this.storage.read(StorageHelper.guestLinkKey);
    const leftAt = this.storage.read(StorageHelper.leftForSettingsKey) ?? -Infinity;
    if (!link || !this.userContext.isGuest || Date.now() - leftAt > settingsMs) return null;
    return { practiceRoute: link.routeName, id: link.linkId };
  }

  private resumeVisit({ sessionId, linkId, practiceRoute }: VisitAddress): void {
    const queryParams = { sessionId, linkId, practiceRoute };
    // Not awaited, because the router starts only after this. The address is a list, so that missing parameters are
    // left out.
    void this.navigation.navigateRoot([appRoutePaths.telehealth], { queryParams });
  }
}
