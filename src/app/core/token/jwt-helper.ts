import { MissingTokenError } from '../../base/errors/errors';
import { AccessLevel, Persona, UserType } from './persona';

export type Claims = Readonly<Record<string, unknown>>;

/** Reads who is signed in from the access token. The server checks the signature. */
export class JwtHelper {
  static readonly rolesKey = 'http://schemas.microsoft.com/ws/2008/06/identity/claims/role';
  static readonly patientUidKey = 'sub';
  /** @uncalled */
  static readonly globalPortalUserUidKey = 'GlobalPortalUserUidCustomClaim';
  static readonly clientIdKey = 'ClientCustomClaim';
  static readonly patientRidKey = 'ptnrid';
  static readonly preferredNameKey = 'name';
  /** @uncalled */
  static readonly emailKey = 'email';
  static readonly portalUserEmailKey = 'PortalUserEmailCustomClaim';
  static readonly expirationTimeKey = 'exp';
  static readonly firstNameKey = 'given_name';
  static readonly lastNameKey = 'family_name';
  static readonly userIdKey = 'PortalUserCustomClaim';
  static readonly scopeKey = 'scope';
  static readonly associatedPatientRoleIdKey = 'AssociatedPatientRoleIdCustomClaim';
  static readonly userTypeKey = 'UserPatientTypeCustomClaim';
  static readonly accessLevelKey = 'AccessLevelCustomClaim';

  static decodeToken(token: string | null | undefined): Claims {
    if (!token) throw new MissingTokenError();
    const payload = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
    const bytes = Uint8Array.from(atob(payload), (character) => character.charCodeAt(0));
    return JSON.parse(new TextDecoder().decode(bytes)) as Claims;
  }

  static getExp(token: string | null): Date {
    return new Date(toNumber(JwtHelper.claim(token, JwtHelper.expirationTimeKey)) * 1000);
  }

  static getClientId(token: string | null): number {
    return toNumber(JwtHelper.claim(token, JwtHelper.clientIdKey));
  }

  /** Undefined for tokens that belong to no patient. */
  static getPatientRid(token: string | null): number | undefined {
    const rid = JwtHelper.claim(token, JwtHelper.patientRidKey);
    return rid ? toNumber(rid) : undefined;
  }

  static getUserId(token: string | null): number {
    return toNumber(JwtHelper.claim(token, JwtHelper.userIdKey));
  }

  static getPatientUid(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.patientUidKey);
  }

  /** @uncalled */
  static getGlobalPortalUserUid(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.globalPortalUserUidKey);
  }

  /** @uncalled */
  static getAssociatedPatientRoleId(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.associatedPatientRoleIdKey);
  }

  static getPreferredName(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.preferredNameKey);
  }

  static getFirstName(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.firstNameKey);
  }

  static getLastName(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.lastNameKey);
  }

  /** @uncalled */
  static getEmail(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.emailKey);
  }

  static getPortalUserEmail(token: string | null): string | undefined {
    return JwtHelper.text(token, JwtHelper.portalUserEmailKey);
  }

  static hasRole(claims: Claims, role: string): boolean {
    return [claims[JwtHelper.rolesKey]].flat().includes(role); // the claim is one role or a list
  }

  /** @uncalled */
  static hasTelehealth(token: string | null): boolean {
    const roles = JwtHelper.claim(token, JwtHelper.rolesKey) as string | string[] | undefined;
    return roles?.includes('Telehealth') ?? false;
  }

  static isGuest(token: string | null): boolean {
    return JwtHelper.claim(token, JwtHelper.scopeKey) === 'guest';
  }

  static isAccountSetupScope(token: string | null): boolean {
    return JwtHelper.claim(token, JwtHelper.scopeKey) === 'AccountSetupScopeRequirement';
  }

  static getUserTypeFromTokenObj(claims: Claims): UserType {
    if (!claims[JwtHelper.associatedPatientRoleIdKey] || claims[JwtHelper.userTypeKey] === '0') return UserType.Patient;
    return claims[JwtHelper.userTypeKey] === '2' ? UserType.Guarantor : UserType.Guardian;
  }

  static getUserType(token: string | null): UserType {
    return JwtHelper.getUserTypeFromTokenObj(JwtHelper.decodeToken(token));
  }

  static isGuarantor(token: string | null): boolean {
    return JwtHelper.getUserType(token) === UserType.Guarantor;
  }

  static isGuardian(token: string | null): boolean {
    return JwtHelper.getUserType(token) === UserType.Guardian;
  }

  static getAccessLevel(token: string | null): AccessLevel {
    const levels: Record<string, AccessLevel> = {
      '0': AccessLevel.NA,
      '1': AccessLevel.LimitedAccess,
      '2': AccessLevel.FullAccess,
    };
    const claim = JwtHelper.claim(token, JwtHelper.accessLevelKey);
    const level = typeof claim === 'string' ? levels[claim] : undefined;
    return level ?? (JwtHelper.isGuarantor(token) ? AccessLevel.LimitedAccess : AccessLevel.FullAccess);
  }

  static getUserPersonaFromType(token: string | null): Persona {
    const type = JwtHelper.getUserType(token);
    if (type === UserType.Guarantor) return Persona.Guarantor;
    if (type === UserType.Patient) return Persona.Patient;
    return JwtHelper.getAccessLevel(token) === AccessLevel.LimitedAccess ? Persona.GuardianLimited : Persona.Guardian;
  }

  private static claim(token: string | null, name: string): unknown {
    return JwtHelper.decodeToken(token)[name];
  }

  private static text(token: string | null, name: string): string | undefined {
    return JwtHelper.claim(token, name) as string | undefined;
  }
}

function toNumber(claim: unknown): number {
  const number = typeof claim === 'number' || typeof claim === 'string' ? Number(claim) : NaN;
  if (Number.isNaN(number)) throw new Error('Invalid input');
  return number;
}
