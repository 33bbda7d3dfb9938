import { Component, DestroyRef, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, startWith } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { AuthService } from '../session/auth-service';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { addressWithoutKeys, pendoAgent } from './pendo-agent';

/** Tells the product analytics the numbers of the signed-in user and of their practice. */
@Component({ selector: 'kpt-pendo', template: '' })
export class ProductAnalyticsComponent implements OnInit {
  private readonly auth = inject(AuthService);
  private readonly config = inject(ConfigService);
  private readonly storage = inject(StorageHelper);
  private readonly destroyRef = inject(DestroyRef);
  private initialized = false;
  private visitorId: unknown;
  private clientId: unknown;

  ngOnInit(): void {
    this.auth.loggedInStatus$
      .pipe(
        filter((isSignedIn) => isSignedIn === true),
        startWith(true),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        try {
          this.identify();
        } catch {
          return; // a failure here must not disturb anybody
        }
      });
  }

  private identify(): void {
    if (!this.config.config.pendoConfig.enabled) return;
    const token = this.storage.read(StorageHelper.tokenKey);
    const isSignedIn = !!token?.trim();
    const visitorId = isSignedIn ? this.storage.read(StorageHelper.UserRidKey) : '';
    const clientId = isSignedIn ? JwtHelper.getClientId(token) : '';
    if (this.initialized && visitorId === this.visitorId && clientId === this.clientId) return;
    this.initialized = true;
    this.visitorId = visitorId;
    this.clientId = clientId;
    pendoAgent().initialize({
      visitor: { id: visitorId, userType: 'ZUNA' },
      account: { id: clientId },
      location: addressWithoutKeys,
      excludeAllText: true,
    });
  }
}
