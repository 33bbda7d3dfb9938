import type { InsuranceCompany } from '../../src/app/api/portal/insurance.ts';

const company = (
  name: string,
  street: string,
  city: string,
  more: Partial<InsuranceCompany> = {},
): InsuranceCompany => ({
  uid: name.toLowerCase().replaceAll(' ', '-'),
  name,
  address: `${street}, ${city}`,
  address1: street,
  city,
  state: 'CA',
  zipCode: '94105',
  type: 'Commercial',
  inactive: false,
  isDisplayInPortal: true,
  ...more,
});

export const newInsuranceCompanies = (): InsuranceCompany[] => [
  company('Pacific Harbor Employees Trust', 'PO Box 77', 'Long Beach'),
  company('Harbor Mutual', '900 Bay Street', 'San Francisco'),
  company('Harbor Health Plan', 'PO Box 1180', 'Oakland'),
  company('Golden State Care', '12 Mission Road', 'Fresno', { type: 'MedicaidMC' }),
  company('Old Oak Insurance', '4 Elm Street', 'Sacramento', { inactive: true }),
  company('Valley Care Partners', 'PO Box 9', 'Bakersfield', { type: 'MedicaidMC', inactive: true }),
  company('Staff Benefits', '1 Harbor Lane', 'San Francisco', { isDisplayInPortal: false }),
];
