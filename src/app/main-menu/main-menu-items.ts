import { appRoutePaths } from '../core/routes/app-route-paths';
import { type Claims, JwtHelper } from '../core/session/jwt-helper';
import { AccessLevel } from '../core/session/persona';

/** A page that the menu leads to. */
export interface MainMenuItem {
  /** A text's key. */
  readonly title: string;
  readonly iconName: string;
  readonly url: string;
  /** Not for those who only pay or accompany a patient. */
  readonly requiresFullAccess?: true;
  /** Only for who has this role. */
  readonly role?: 'Billing' | 'Messaging';
  /** The page doesn't exist yet. */
  readonly disable?: true;
}

/** Each list is a card. */
export type MainMenuCards = readonly (readonly MainMenuItem[])[];

export const mainMenuItems: MainMenuCards = [
  [
    { title: 'menu.APPOINTMENTS', iconName: 'calendar-outline', url: appRoutePaths.appointments },
    { title: 'menu.BILLING', iconName: 'card-outline', url: '/app/pages/billing', role: 'Billing', disable: true },
    {
      title: 'menu.MESSAGES',
      iconName: 'mail-outline',
      url: '/app/pages/messages',
      requiresFullAccess: true,
      role: 'Messaging',
      disable: true,
    },
  ],
  [
    {
      title: 'menu.CLINICAL_FORMS',
      iconName: 'document-text-outline',
      url: '/app/pages/clinical-forms',
      requiresFullAccess: true,
      disable: true,
    },
    {
      title: 'menu.RESOURCES',
      iconName: 'folder-outline',
      url: '/app/pages/resources',
      requiresFullAccess: true,
    },
  ],
  [{ title: 'menu.MY_ACCOUNT', iconName: 'person-outline', url: '/app/pages/my-account', disable: true }],
];

export function hasRole(claims: Claims, role: string): boolean {
  return [claims[JwtHelper.rolesKey]].flat().includes(role); // the claim is one role or a list of them
}

export function applyAccessLevelFiltering(cards: MainMenuCards, accessLevel: AccessLevel | null): MainMenuCards {
  if (accessLevel !== AccessLevel.LimitedAccess) return cards;
  return cards.map((card) => card.filter((item) => !item.requiresFullAccess));
}

export function updateMenuItemAccessibility(cards: MainMenuCards, claims: Claims): MainMenuCards {
  return cards.map((card) => card.filter(({ role }) => !role || hasRole(claims, role)));
}
