import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, forkJoin, take } from 'rxjs';
import { whenCodeIsInReach } from '../../base/helpers/code-in-reach';
import { wait } from '../../base/helpers/wait';
import { LanguageService } from '../language/language-service';
import { AppLogger } from '../logging/app-logger';

const pause = 3000;

/** Loads what will be needed later, once the first screen is there. A failure is only logged. */
@Injectable({ providedIn: 'root' })
export class LoadAhead {
  private readonly logger = inject(AppLogger);
  private readonly firstScreenIsShown = firstValueFrom(
    forkJoin([
      toObservable(inject(LanguageService).hasTexts).pipe(filter(Boolean), take(1)),
      inject(Router).events.pipe(
        filter((event) => event instanceof NavigationEnd),
        take(1),
      ),
    ]),
  );
  private readonly firstScreenIsOver = this.firstScreenIsShown.then(() => wait(pause));

  /** Loads what most people open next, as soon as the first screen is shown. */
  async next<T>(load: () => Promise<T>): Promise<T | undefined> {
    await this.firstScreenIsShown;
    return this.attempt(load);
  }

  /** Loads everything else, three seconds later. */
  async rest<T>(load: () => Promise<T>): Promise<T | undefined> {
    await this.firstScreenIsOver;
    return this.attempt(load);
  }

  private async attempt<T>(load: () => Promise<T>): Promise<T | undefined> {
    await whenCodeIsInReach();
    try {
      return await load();
    } catch (failure) {
      this.logger.warn('Something could not be loaded ahead', failure);
      return undefined;
    }
  }
}
