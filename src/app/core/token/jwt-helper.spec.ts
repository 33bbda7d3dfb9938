import { MissingTokenError } from '../../base/errors/errors';
import { JwtHelper } from './jwt-helper';

const tokenOf = (claims: object) => `header.${btoa(JSON.stringify(claims))}.signature`;
const role = (type?: string, accessLevel?: string) =>
  tokenOf({
    [JwtHelper.associatedPatientRoleIdKey]: 'r1',
    [JwtHelper.userTypeKey]: type,
    [JwtHelper.accessLevelKey]: accessLevel,
  });

describe('JwtHelper', () => {
  it('reads names in any script from either kind of base 64', () => {
    const bytes = new TextEncoder().encode('{"name":"Zoë ~~~ Nguyễn???"}');
    const payload = btoa(String.fromCharCode(...bytes));
    const urlSafe = payload.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
    expect(urlSafe).toMatch(/[-_]/);
    for (const text of [payload, urlSafe]) {
      expect(JwtHelper.getPreferredName(`.${text}.`)).toBe('Zoë ~~~ Nguyễn???');
    }
  });

  it('tells a missing token from a broken one', () => {
    expect(() => JwtHelper.getPatientUid('')).toThrow(MissingTokenError);
    expect(() => JwtHelper.getPatientUid('no token')).toThrow(SyntaxError);
  });

  it('reads numbers that come as texts, and refuses what isn’t one', () => {
    expect(JwtHelper.getExp(tokenOf({ exp: '60' }))).toEqual(new Date(60_000));
    expect(() => JwtHelper.getExp(tokenOf({ exp: 'soon' }))).toThrow('Invalid input');
    expect(() => JwtHelper.getClientId(tokenOf({}))).toThrow('Invalid input');
    expect(JwtHelper.getPatientRid(tokenOf({}))).toBeUndefined();
  });

  it.each([
    ['a patient', tokenOf({ [JwtHelper.userTypeKey]: '2' }), 'patient', 'FullAccess'],
    ['a patient with limited access', tokenOf({ [JwtHelper.accessLevelKey]: '1' }), 'patient', 'LimitedAccess'],
    ['a patient with a role', role('0'), 'patient', 'FullAccess'],
    ['a guardian', role('1', '2'), 'guardian', 'FullAccess'],
    ['a guardian by the role alone', role(), 'guardian', 'FullAccess'],
    ['a guardian with limited access', role('1', '1'), 'guardianLimited', 'LimitedAccess'],
    ['a guardian without access', role('1', '0'), 'guardian', 'N/A'],
    ['a guarantor', role('2'), 'guarantor', 'LimitedAccess'],
    ['a guarantor with full access', role('2', '2'), 'guarantor', 'FullAccess'],
  ])('knows %s', (_, token, persona, accessLevel) => {
    expect(JwtHelper.getUserPersonaFromType(token)).toBe(persona);
    expect(JwtHelper.getAccessLevel(token)).toBe(accessLevel);
    expect(JwtHelper.isGuardian(token)).toBe(persona.startsWith('guardian'));
    expect(JwtHelper.isGuarantor(token)).toBe(persona === 'guarantor');
  });

  it.each([
    ['Telehealth', true],
    [['Billing', 'Telehealth'], true],
    [['Billing'], false],
    [undefined, false],
  ])('finds video visits among the roles %o: %s', (roles, expected) => {
    expect(JwtHelper.hasTelehealth(tokenOf({ [JwtHelper.rolesKey]: roles }))).toBe(expected);
  });
});
