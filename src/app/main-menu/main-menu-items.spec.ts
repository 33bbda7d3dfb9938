/*
 * Runs the menu's two filters in a row, first by access level, then by role, and compares the
 * addresses that remain.
 */
import { appRoutePaths } from '../core/routes/app-route-paths';
import type { Role } from '../core/session/user-context-service';
import { applyAccessLevelFiltering, mainMenuItems, updateMenuItemAccessibility } from './main-menu-items';

const { appointments, myAccount, clinicalForms, resources, billing, messages } = appRoutePaths;

// Limited access outweighs roles: the last row has `Messaging` but gets no messages, while billing
// stays.
it.each([
  ['no role', false, [], [appointments, myAccount, clinicalForms, resources]],
  ['a role', false, ['Billing'], [appointments, myAccount, clinicalForms, resources, billing]],
  ['another role', false, ['Messaging'], [appointments, myAccount, clinicalForms, resources, messages]],
  ['limited access', true, ['Billing', 'Messaging'], [appointments, myAccount, billing]],
])('offers with %s what the person may open', (_, isLimited, roles, urls) => {
  const has = (role: Role) => roles.includes(role);
  const cards = applyAccessLevelFiltering(mainMenuItems, isLimited);
  const items = updateMenuItemAccessibility(cards, {
    Billing: has('Billing'),
    Messaging: has('Messaging'),
    Telehealth: has('Telehealth'),
  }).flat();
  // Both lists are sorted, so the order of the menu isn't tested here.
  expect(items.map(({ url }) => url).sort()).toEqual(urls.sort());
});
