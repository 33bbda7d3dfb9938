import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { AuthService } from '../session/auth-service';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { addressWithoutKeys } from './pendo-agent';
import { ProductAnalyticsComponent } from './product-analytics-component';

function open(enabled: boolean) {
  const told: unknown[] = [];
  window.pendo = {
    initialize: (options) => {
      told.push(options);
    },
  };
  const loggedInStatus$ = new BehaviorSubject<boolean | null>(null);
  fillStorage();
  TestBed.configureTestingModule({
    providers: [
      { provide: AuthService, useValue: { loggedInStatus$ } },
      { provide: ConfigService, useValue: { config: { pendoConfig: { enabled } } } },
    ],
  });
  TestBed.createComponent(ProductAnalyticsComponent).detectChanges();
  const signIn = (claims: Record<string, unknown> | null, rid?: number) => {
    fillStorage(claims, ...(claims ? [[StorageHelper.UserRidKey, rid] as const] : []));
    loggedInStatus$.next(true);
  };
  return { told, signIn };
}

afterEach(() => {
  delete window.pendo;
});

it('tells who uses the app, once for each, and no words', () => {
  const { told, signIn } = open(true);
  signIn(null);
  signIn({ ClientCustomClaim: 7 }, 1);
  signIn({ ClientCustomClaim: 7, exp: 1 }, 1); // the same patient with a renewed token
  signIn({ ClientCustomClaim: 'garbage' }, 1);
  signIn({ ClientCustomClaim: 8 }, 2);
  const people = [
    ['', ''],
    [1, 7],
    [2, 8],
  ];
  expect(told).toEqual(
    people.map(([visitor, account]) => ({
      visitor: { id: visitor, userType: 'ZUNA' },
      account: { id: account },
      location: addressWithoutKeys,
      excludeAllText: true,
    })),
  );
});

it('tells nothing where that is switched off', () => {
  const { told, signIn } = open(false);
  signIn({ ClientCustomClaim: 7 }, 1);
  expect(told).toEqual([]);
});

it.each([
  ['/reset-password/harbor-lane/key', '/reset-password'],
  ['/login/authorize?key=key', '/login/authorize'],
  ['/account-setup/access-code/key', '/account-setup/access-code'],
  ['/app/pages/appointments', '/app/pages/appointments'],
])('reports %s as %s', (address, reported) => {
  const url = new URL(address, location.origin);
  for (const transform of addressWithoutKeys.transforms) {
    url[transform.attr] = transform.action === 'Clear' ? '' : transform.data(url.pathname);
  }
  expect(url.href).toBe(location.origin + reported);
});
