/*
 * Describes the sections of the account page: their ids, icons, titles and the part of the record
 * that each one saves. The page filters this list by the person's access and finds the heading of
 * the open section by its position in the result, so the order here must match the order on the
 * screen. "Save" takes the open section first and the others in this order.
 */
import { callOutline, mailOutline, personOutline, settingsOutline, shieldCheckmarkOutline } from 'ionicons/icons';
import { MyAccountSaveSectionEnum } from './my-account-service';

export const MyAccountSectionIdEnum = {
  PersonalDetails: 'personal-detail',
  EmailAddress: 'email-address',
  ContactInfo: 'contact-info',
  Insurance: 'insurance',
} as const;
type MyAccountSectionId = (typeof MyAccountSectionIdEnum)[keyof typeof MyAccountSectionIdEnum] | 'account-settings';

/** The pictures for `iconName`. */
export const myAccountIcons = {
  'call-outline': callOutline,
  'mail-outline': mailOutline,
  'person-outline': personOutline,
  'settings-outline': settingsOutline,
  'shield-checkmark-outline': shieldCheckmarkOutline,
};

export interface MyAccountSection {
  readonly id: MyAccountSectionId;
  readonly iconName: keyof typeof myAccountIcons;
  /** The last part of the title's dictionary key. */
  readonly titleKey: string;
  /** The part of the record that "Save" sends, if any. */
  readonly part?: MyAccountSaveSectionEnum;
  /**
   * Leave it out instead of writing `false`: the page looks at the person's access only if this is
   * missing, so `false` would hide the section from everybody.
   */
  readonly allowForLimitedAccess?: boolean;
}

const { PersonalDetails, EmailAddress, ContactInfo, Insurance } = MyAccountSectionIdEnum;

/**
 * The account settings have no `part`: "Save" skips them, and the button stays off while they are
 * open.
 */
export const myAccountSections: readonly MyAccountSection[] = [
  {
    id: PersonalDetails,
    iconName: 'person-outline',
    titleKey: 'PERSONAL_DETAILS',
    part: MyAccountSaveSectionEnum.PersonalDetails,
  },
  {
    id: EmailAddress,
    iconName: 'mail-outline',
    titleKey: 'EMAIL_ADDRESSES',
    part: MyAccountSaveSectionEnum.EmailAddresses,
  },
  {
    id: ContactInfo,
    iconName: 'call-outline',
    titleKey: 'CONTACT_INFORMATION',
    part: MyAccountSaveSectionEnum.ContactInformation,
  },
  {
    id: Insurance,
    iconName: 'shield-checkmark-outline',
    titleKey: 'INSURANCE',
    part: MyAccountSaveSectionEnum.Insurances,
    allowForLimitedAccess: true,
  },
  {
    id: 'account-settings',
    iconName: 'settings-outline',
    titleKey: 'ACCOUNT_SETTINGS',
    allowForLimitedAccess: true,
  },
];
