import { JwtHelper } from '../core/session/jwt-helper';
import { AccessLevel } from '../core/session/persona';
import { applyAccessLevelFiltering, mainMenuItems, updateMenuItemAccessibility } from './main-menu-items';

const always = ['/app/pages/appointments', '/app/pages/my-account'];
const own = ['/app/pages/clinical-forms', '/app/pages/resources'];
const billing = '/app/pages/billing';
const messages = '/app/pages/messages';

it.each([
  ['no role', AccessLevel.FullAccess, undefined, [...always, ...own]],
  ['one role', AccessLevel.FullAccess, 'Billing', [...always, ...own, billing]],
  ['a list of one role', AccessLevel.FullAccess, ['Messaging'], [...always, ...own, messages]],
  ['a role that only begins alike', AccessLevel.FullAccess, 'BillingReports', [...always, ...own]],
  ['limited access', AccessLevel.LimitedAccess, ['Billing', 'Messaging'], [...always, billing]],
])('offers with %s what the person may open', (_, accessLevel, role, urls) => {
  const cards = applyAccessLevelFiltering(mainMenuItems, accessLevel);
  const items = updateMenuItemAccessibility(cards, { [JwtHelper.rolesKey]: role }).flat();
  expect(items.map(({ url }) => url).sort()).toEqual(urls.sort());
});
