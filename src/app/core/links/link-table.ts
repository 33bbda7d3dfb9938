/*
 * Decides from the path of a link which page opens and what has to end first. DeepLinkService
 * picks the first mapper whose pattern fits and awaits its handler. Plain links return true and
 * leave the navigation to the service; the others end the visit or session, navigate themselves
 * and return false. A refusal to leave the page also comes back as false, before anything has
 * ended.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { firstValueFrom } from 'rxjs';
import { EnvironmentToken } from '../config/environment';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths } from '../routes/app-route-paths';
import { ExistingConnections } from '../session/existing-connections';
import { SavedVisit } from '../session/saved-visit';
import { SessionLoader } from '../session/session-loader';
import { TappedLinks } from './tapped-links';

/** One kind of link. `handler` returns whether `mapTo` is still to be opened. */
export interface PathMapper {
  readonly pathRegex: RegExp;
  /**
   * When set, openPage first waits for a sign-in under way, except for the access code page.
   * Mappers without it don't wait and must navigate in their handler.
   */
  readonly mapTo?: string;
  readonly handler: (path: string) => Promise<boolean>;
}

/**
 * Needs a segment before telehealth: '/zuna/acme/telehealth/9' fits, '/zuna/telehealth' doesn't.
 * DeepLinkService tests it too; without a g flag it keeps no position between tests.
 */
export const linkToVisit = /^\/zuna(\/\S+)\/telehealth(\S+)?$/im;

/** What each kind of link opens, and what ends before that: the visit, or the whole session. */
@Injectable({ providedIn: 'root' })
export class LinkTable {
  private readonly session = inject(SessionLoader);
  private readonly connections = inject(ExistingConnections);
  private readonly savedVisit = inject(SavedVisit);
  private readonly tappedLinks = inject(TappedLinks);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly logger = inject(AppLogger);
  private readonly environment = inject(EnvironmentToken);

  /**
   * Must be tried before pathMappers, whose broad last pattern also fits these paths and would
   * lead them to the sign-in.
   */
  readonly testingOnlyMappers: readonly PathMapper[] = [
    leadsTo(appRoutePaths.selectAccount, /^\/zuna\/login\/select-account$/im),
    leadsTo(appRoutePaths.expiredLink, /^\/zuna\/login\/expired-link$/im),
  ];

  /** The first one that fits is used. */
  readonly pathMappers: readonly PathMapper[] = [
    {
      pathRegex: /^\/zuna\/login\/authorize\?key=.+$/im,
      handler: async (path) => {
        if (!(await this.endSession())) return false;
        const key = queryParam(path, 'key');
        // An array, because Ionic hands arrays to router.navigate, which applies 'merge'; a string
        // is parsed as a finished address.
        return this.open([appRoutePaths.authorize], { queryParams: { key }, queryParamsHandling: 'merge' });
      },
    },
    leadsTo(appRoutePaths.accessCode, /^\/zuna(\/\S+)?\/account-setup$/im),
    {
      pathRegex: /^\/zuna(\/\S+)?\/account-setup\/activate-account\?code=(\d+)$/im,
      handler: async (path) => {
        if (!(await this.endSession())) return false;
        // The pattern admits digits only, so the code needs no encoding.
        return this.open(`${appRoutePaths.activateAccount}?code=${queryParam(path, 'code') ?? ''}`);
      },
    },
    leadsTo(appRoutePaths.appointments, /^\/zuna(\/\S+)?\/appointment$/im),
    leadsTo(appRoutePaths.appointments, /^\/zuna(\/\S+)?\/login\?.*returnUrl=(%2F)?appointment.*$/im),
    leadsTo(appRoutePaths.billing, /^\/zuna(\/\S+)?\/billing$/im),
    leadsTo(appRoutePaths.billing, /^\/zuna(\/\S+)?\/login\?.*returnUrl=(%2F)?billing.*$/im),
    leadsTo(appRoutePaths.messages, /^\/zuna(\/\S+)?\/message$/im),
    leadsTo(appRoutePaths.clinicalForms, /^\/zuna(\/\S+)?\/clinical-form$/im),
    leadsTo(appRoutePaths.dashboard, /^\/zuna(\/\S+)?\/home$/im),
    {
      pathRegex: /^\/zuna(\/\S+)\/lobby(\?id=\S+)$/im,
      handler: async (path) => {
        if (!(await this.forgetVisit())) return false;
        // For '/zuna/acme/lobby?id=7' segment 2 is 'acme' and id is '7'; segment 0 is the empty
        // text before the first slash.
        const queryParams = { practiceRoute: pathSegment(path, 2), id: queryParam(path, 'id') };
        return this.open(appRoutePaths.guestLobby, { queryParams });
      },
    },
    {
      pathRegex: linkToVisit,
      // Ignores the path: after the sign-in, returnUrl names the telehealth page, whichever visit
      // the link meant.
      handler: async () => {
        if (!(await this.endSession())) return false;
        return this.open(appRoutePaths.login, { queryParams: { returnUrl: appRoutePaths.telehealth } });
      },
    },
    {
      pathRegex: /^\/zuna(\/\S+)\/reset-password(\/\S+)$/im,
      handler: async (path) => {
        if (this.tappedLinks.isBackInVisit() && !(await this.endSession())) return false; // it was for the visit only
        const canReset = this.environment.featureFlags.enableResetPassword;
        // As array entries the decoded pieces are encoded again, so a slash within the key doesn't
        // split it.
        return this.open(
          canReset ? [appRoutePaths.resetPassword, pathSegment(path, 2), pathSegment(path, 4)] : appRoutePaths.login,
        );
      },
    },
    leadsTo(appRoutePaths.login, /^\/zuna(\/\S+)?$/im),
  ];

  /**
   * Used when no pattern fits, such as for '/portal/home' or an empty path.
   */
  readonly defaultPathMapper: PathMapper = {
    pathRegex: /^/,
    mapTo: appRoutePaths.login,
    handler: () => {
      this.logger.info('No route matches with deeplink URL. Redirecting to /login.');
      return Promise.resolve(true);
    },
  };

  /**
   * The fixed false keeps openPage from navigating a second time. The navigation isn't awaited,
   * because at the app's start the router runs only later.
   */
  private open(...target: Parameters<NavController['navigateRoot']>): Promise<false> {
    void this.navigation.navigateRoot(...target);
    return Promise.resolve(false);
  }

  /** Signs out; false if the patient chooses to stay on the page. */
  private async endSession(): Promise<boolean> {
    if (!(await this.forgetVisit())) return false;
    // If this rejects, the handler does too, and processDeepLink falls back to the sign-in page.
    await firstValueFrom(this.session.use((auth) => auth.logOut$(false)));
    return true;
  }

  /**
   * Asks before it ends anything, so a patient who stays keeps connections and visit.
   */
  private async forgetVisit(): Promise<boolean> {
    if (!(await this.leavePage())) return false;
    await this.connections.clear();
    this.savedVisit.remove();
    return true;
  }

  /** Leaves the page on screen, whose guard may ask the patient first. */
  private async leavePage(): Promise<boolean> {
    // Before the first navigation there is no page whose guard could ask.
    if (!this.router.navigated) return true;
    return this.navigation.navigateRoot(appRoutePaths.leaving, { skipLocationChange: true });
  }
}

function leadsTo(mapTo: string, pathRegex: RegExp): PathMapper {
  return { pathRegex, mapTo, handler: () => Promise.resolve(true) };
}

/** Null when the path has none of this name. */
export function queryParam(path: string, name: string): string | null {
  // Without a question mark the piece is undefined, which gives an empty set and so null. Values
  // come decoded: '%2B' becomes a plus, but a bare plus becomes a space.
  return new URLSearchParams(path.split('?')[1]).get(name);
}

/** A piece of the path, counted from 0. Decoded, because the router encodes it again. */
function pathSegment(path: string, at: number): string {
  // Splits first and decodes afterwards, so '%2F' in a piece doesn't shift the count.
  return decodeURIComponent(path.split('/')[at] ?? '');
}
