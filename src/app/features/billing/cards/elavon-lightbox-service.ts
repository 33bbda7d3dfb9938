import { inject, Injectable } from '@angular/core';
import { catchError, finalize, forkJoin, map, Observable, retry, switchMap, take, tap, timeout } from 'rxjs';
import { Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { EnvironmentToken } from '../../../core/config/environment';
import { AppLogger } from '../../../core/logging/app-logger';
import { ThrottledRequestCache } from '../../../core/requests/throttled-request-cache';
import { ForeignForm } from '../../../core/session/foreign-form';
import { CardApiService } from './card-api-service';
import type { CardTokenResult } from './card-token-result';
import { loadCheckoutScript } from './checkout-script';

interface Approval {
  readonly ssl_token: string;
  readonly ssl_card_number?: string;
  readonly ssl_exp_date: string;
}

interface Callbacks {
  readonly onReady: () => void;
  readonly onError: (error: unknown) => void;
  readonly onCancelled: () => void;
  readonly onDeclined: (response: unknown) => void;
  readonly onApproval: (response: Approval) => void;
}

interface Frame {
  readonly frame: HTMLElement | null;
  /** CSS that overrides the processor's own. */
  readonly style: string;
}

/** Defined by the processor's script. */
declare const PayWithConverge: {
  open: (fields: Readonly<Record<string, string>>, callbacks: Callbacks, frame?: Frame) => void;
};

const framedStyle = 'body { background: #f4f3ef; } .card { margin-top: 0; box-shadow: none; }';

/** Opens the card processor's own form over the page. */
@Injectable({ providedIn: 'root' })
export class ElavonLightboxService {
  private readonly api = inject(CardApiService);
  private readonly logger = inject(AppLogger);
  private readonly foreignForm = inject(ForeignForm);
  private readonly environment = inject(EnvironmentToken);
  private readonly overlays = inject(Overlays);
  private readonly script = new ThrottledRequestCache(() => this.loadUrlAndExternalLibrary(), Infinity);

  /**
   * Emits the card, and never completes. Fails with `{ reason: 'cancelled' }`, `{ reason: 'declined', response }` or
   * the processor's own error, after the form has shown the patient what went wrong.
   */
  getCardToken(
    onReady: () => void,
    firstName: string | null,
    lastName: string | null,
    addToken = false,
  ): Observable<CardTokenResult> {
    const begin = () => {
      focusForm();
      onReady();
    };
    return this.open(getFields(firstName, lastName, addToken), begin).pipe(
      finalize(() => {
        this.overlays.giveBackFocus();
      }),
    );
  }

  /** Like `getCardToken`, but inside the page's element "id_payment". @uncalled */
  getCardTokenIOS(
    onReady: () => void,
    onCancel: () => void,
    firstName: string | null,
    lastName: string | null,
    addToken = false,
  ): Observable<CardTokenResult> {
    const frame = { frame: document.getElementById('id_payment'), style: framedStyle };
    return this.open(getFields(firstName, lastName, addToken), onReady, onCancel, frame);
  }

  /** Gets a token that opens the form once. */
  getTransactionToken(): Observable<string> {
    return this.api.elavonCredentialsGetTokenForPaymentCardTokenization();
  }

  /** Loads the processor's script once; after a failure the next call tries again. */
  getPayWithConvergeJs(): Observable<unknown> {
    return this.script.get();
  }

  loadUrlAndExternalLibrary(): Observable<unknown> {
    return this.api.elavonPayWithConvergeJsUrl().pipe(
      take(1),
      switchMap((address) => this.loadExternalLibrary(address)),
    );
  }

  loadExternalLibrary(address: string): Observable<unknown> {
    return loadCheckoutScript(address).pipe(
      timeout(this.environment.DEFAULT_TIMEOUT_MS), // a request that hangs would block all later tries
      retry(3),
      catchError((failure: unknown) => {
        this.logger.error('Could not fetch Elavon "PayWithConverge.js" module', failure);
        throw failure;
      }),
    );
  }

  private open(
    fields: Readonly<Record<string, string>>,
    onReady: () => void,
    onCancel?: () => void,
    frame?: Frame,
  ): Observable<CardTokenResult> {
    return forkJoin([this.getTransactionToken(), this.getPayWithConvergeJs().pipe(take(1))]).pipe(
      tap({ error: tellFailure }), // later failures are shown by the form itself
      switchMap(([transactionToken]) => {
        const allFields = { ssl_txn_auth_token: transactionToken, ...fields };
        this.foreignForm.isOpen$.next(true);
        const onClosed = () => {
          this.foreignForm.isOpen$.next(false);
        };
        return openLightbox(allFields, onReady, onClosed, onCancel, frame);
      }),
      map(({ ssl_token, ssl_card_number, ssl_exp_date }) => ({
        token: ssl_token,
        last4Digits: ssl_card_number?.slice(-4),
        expirationDate: ssl_exp_date,
      })),
    );
  }
}

/**
 * Gives the keyboard to the form, which lies over the middle of the page. Focuses the window inside its frame: if the
 * frame itself were focused, Ionic would move the focus back into the modal below.
 */
function focusForm(): void {
  const frame = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
  if (frame instanceof HTMLIFrameElement) frame.contentWindow?.focus();
}

function getFields(firstName: string | null, lastName: string | null, addToken: boolean) {
  return {
    ssl_add_token: addToken ? 'Y' : 'N',
    ssl_first_name: encodeURIComponent(firstName ?? ''),
    ssl_last_name: encodeURIComponent(lastName ?? ''),
    ssl_transaction_type: 'ccgettoken',
    ssl_bin_lookup: 'N',
  };
}

function openLightbox(
  fields: Readonly<Record<string, string>>,
  onReady: () => void,
  onClosed: () => void,
  onCancel?: () => void,
  frame?: Frame,
): Observable<Approval> {
  return new Observable((reader) => {
    const callbacks: Callbacks = {
      onReady,
      onError: (error) => {
        onClosed();
        reader.error(error);
      },
      onCancelled: () => {
        onClosed();
        reader.error({ reason: 'cancelled' });
        onCancel?.();
      },
      onDeclined: (response) => {
        onClosed();
        reader.error({ reason: 'declined', response });
      },
      onApproval: (response) => {
        reader.next(response); // before `onClosed`: the card must be there when the form closes
        onClosed();
      },
    };
    if (frame) PayWithConverge.open(fields, callbacks, frame);
    else PayWithConverge.open(fields, callbacks);
  });
}
