import {
  calendarOutline,
  cardOutline,
  documentTextOutline,
  folderOutline,
  mailOutline,
  personOutline,
} from 'ionicons/icons';
import { isOpenToLimitedAccess } from '../core/guards/page-access';
import { appRoutePaths } from '../core/routes/app-route-paths';
import type { Role } from '../core/session/user-context-service';
import { menuPages } from './menu-pages';

/** The icons that a row may name. */
export const mainMenuIcons = {
  'calendar-outline': calendarOutline,
  'card-outline': cardOutline,
  'document-text-outline': documentTextOutline,
  'folder-outline': folderOutline,
  'mail-outline': mailOutline,
  'person-outline': personOutline,
};

/** A page that the menu leads to. */
export interface MainMenuItem {
  /** Key in the dictionaries. */
  readonly title: string;
  readonly iconName: keyof typeof mainMenuIcons;
  readonly url: string;
  /** Shown only to people with this role. */
  readonly role?: Role;
}

/** Each list is a card. */
export type MainMenuCards = readonly (readonly MainMenuItem[])[];

export const mainMenuItems: MainMenuCards = [
  [
    { title: 'menu.APPOINTMENTS', iconName: 'calendar-outline', url: appRoutePaths.appointments },
    { title: 'menu.BILLING', iconName: 'card-outline', url: appRoutePaths.billing, role: 'Billing' },
    { title: 'menu.MESSAGES', iconName: 'mail-outline', url: appRoutePaths.messages, role: 'Messaging' },
  ],
  [
    { title: 'menu.CLINICAL_FORMS', iconName: 'document-text-outline', url: appRoutePaths.clinicalForms },
    { title: 'menu.RESOURCES', iconName: 'folder-outline', url: appRoutePaths.resources },
  ],
  [{ title: 'menu.MY_ACCOUNT', iconName: 'person-outline', url: appRoutePaths.myAccount }],
];

/** Whether the route of the page is closed to people with limited access. */
export function requiresFullAccess({ url }: MainMenuItem): boolean {
  return !isOpenToLimitedAccess(menuPages.find(({ path }) => `/app/${path ?? ''}` === url));
}

export function applyAccessLevelFiltering(cards: MainMenuCards, isLimited: boolean): MainMenuCards {
  return isLimited ? cards.map((card) => card.filter((item) => !requiresFullAccess(item))) : cards;
}

export function updateMenuItemAccessibility(cards: MainMenuCards, roles: Record<Role, boolean>): MainMenuCards {
  return cards.map((card) => card.filter(({ role }) => !role || roles[role]));
}
