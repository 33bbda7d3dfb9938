import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';
import { JwtHelper } from './jwt-helper';
import { AccessLevel } from './persona';
import { UserContextService } from './user-context-service';

function signedIn(claims: object | null, level: AccessLevel | null = null) {
  const stored = new Map<string, unknown>([[StorageHelper.accessLevelKey.name, level]]);
  if (claims) stored.set(StorageHelper.tokenKey.name, `x.${btoa(JSON.stringify(claims))}.x`);
  const get = ({ name }: StorageKey) => of(stored.get(name) ?? null);
  TestBed.configureTestingModule({ providers: [{ provide: StorageHelper, useValue: { get } }] });
  return TestBed.inject(UserContextService);
}

describe('UserContextService', () => {
  it.each([
    ['Billing', true],
    [['Billing'], true],
    [['Messaging', 'Billing'], true],
    ['Messaging', false],
    ['BillingReports', false],
    [undefined, false],
  ])('finds among the roles %j the one for billing: %s', async (roles, expected) => {
    expect(await firstValueFrom(signedIn({ [JwtHelper.rolesKey]: roles }).hasRole('Billing'))).toBe(expected);
  });

  it.each([
    [AccessLevel.FullAccess, false],
    [AccessLevel.Default, false],
    [null, false],
    [AccessLevel.LimitedAccess, true],
    [AccessLevel.NA, true],
  ])('treats the access level %s as limited: %s', async (level, expected) => {
    expect(await firstValueFrom(signedIn({}, level).isLimited())).toBe(expected);
  });

  it.each([
    [{ scope: 'guest' }, true],
    [{}, false],
    [null, false],
  ])('treats somebody with the token %j as a guest: %s', async (claims, expected) => {
    expect(await firstValueFrom(signedIn(claims).isGuest())).toBe(expected);
  });
});
