/*
 * Checks what `UserContextService` concludes from the stored token and access level about roles,
 * limited access, guests and account setup. The cases fill the storage through `signedIn`; the
 * last test also changes it under a service that already exists.
 */
import { TestBed } from '@angular/core/testing';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { JwtHelper } from '../token/jwt-helper';
import { AccessLevel } from '../token/persona';
import { UserContextService } from './user-context-service';

function signedIn(claims: Record<string, unknown> | null, level: AccessLevel | null = null) {
  fillStorage(claims, [StorageHelper.accessLevelKey, level]);
  return TestBed.inject(UserContextService);
}

describe('UserContextService', () => {
  // The claim may hold a single role or a list. 'BillingReports' must not count as 'Billing', so a
  // mere search for part of the text would fail here.
  it.each([
    ['Billing', true],
    [['Billing'], true],
    [['Messaging', 'Billing'], true],
    ['Messaging', false],
    ['BillingReports', false],
    [undefined, false],
  ])('finds among the roles %j the one for billing: %s', (roles, expected) => {
    expect(signedIn({ [JwtHelper.rolesKey]: roles }).hasRole('Billing')).toBe(expected);
  });

  // An unknown level must not limit anybody, so null gives the same answer as full access.
  it.each([
    [AccessLevel.FullAccess, false],
    [AccessLevel.Default, false],
    [null, false],
    [AccessLevel.LimitedAccess, true],
    [AccessLevel.NA, true],
  ])('treats the access level %s as limited: %s', (level, expected) => {
    expect(signedIn({}, level).isLimited).toBe(expected);
  });

  it.each([
    [{ scope: 'guest' }, true],
    [{}, false],
    [null, false],
  ])('treats somebody with the token %j as a guest: %s', (claims, expected) => {
    expect(signedIn(claims).isGuest).toBe(expected);
  });

  it('answers for the person of the moment, and takes a token that can’t be read for nobody’s', () => {
    const person = signedIn({ scope: 'guest' });
    // The same service instance must now answer from the new token, so it can't keep what it read
    // before.
    fillStorage({ scope: 'AccountSetupScopeRequirement' });
    expect([person.isGuest, person.isSettingUpAccount]).toEqual([false, true]);
    fillStorage(null, [StorageHelper.tokenKey, 'no token']);
    expect([person.isGuest, person.isSettingUpAccount, person.hasRole('Billing')]).toEqual([false, false, false]);
  });
});
