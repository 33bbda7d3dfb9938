import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of } from 'rxjs';
import { ConfigService } from '../config/config-service';
import { AuthService } from '../session/auth-service';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';
import { addressWithoutKeys } from './pendo-agent';
import { ProductAnalyticsComponent } from './product-analytics-component';

const token = (claims: object) => `x.${btoa(JSON.stringify(claims))}.x`;

function open(enabled: boolean) {
  const told: unknown[] = [];
  window.pendo = {
    initialize: (options) => {
      told.push(options);
    },
  };
  const loggedInStatus$ = new BehaviorSubject<boolean | null>(null);
  const stored: Record<string, unknown> = {};
  TestBed.configureTestingModule({
    providers: [
      { provide: AuthService, useValue: { loggedInStatus$ } },
      { provide: ConfigService, useValue: { config: { pendoConfig: { enabled } } } },
      { provide: StorageHelper, useValue: { get: ({ name }: StorageKey) => of(stored[name] ?? null) } },
    ],
  });
  TestBed.createComponent(ProductAnalyticsComponent).detectChanges();
  const signIn = async (values: object) => {
    Object.assign(stored, values);
    loggedInStatus$.next(true);
    await new Promise((done) => setTimeout(done));
  };
  return { told, signIn };
}

afterEach(() => {
  delete window.pendo;
});

it('tells who uses the app, once for each, and no words', async () => {
  const { told, signIn } = open(true);
  await signIn({});
  await signIn({ token: token({ ClientCustomClaim: 7 }), 'user-rid': 1 });
  await signIn({ token: token({ ClientCustomClaim: 7, exp: 1 }) }); // the same patient with a renewed token
  await signIn({ token: 'garbage' });
  await signIn({ token: token({ ClientCustomClaim: 8 }), 'user-rid': 2 });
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

it('tells nothing where that is switched off', async () => {
  const { told, signIn } = open(false);
  await signIn({ token: token({ ClientCustomClaim: 7 }), 'user-rid': 1 });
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
