import type { PracticeConfigurationDto } from '../../src/app/api/portal/practice-configuration.ts';
import { closeConnections, endLonelyMeetings, limits, setReachable } from '../meeting/meeting.ts';
import { writeToEverybody } from '../messaging/mailboxes.ts';
import { dropConnections } from '../notifications/hub.ts';
import { startOver, state } from '../state.ts';

/** Turns on a feature flag of video visits. */
const inVisits = (feature: string) => () => {
  const flags = (state.featureFlags['TelehealthFeatureFlag'] ??= {});
  flags[feature] = { enableForEveryone: true, clientRids: [] };
};

/** Changes settings of all practices. */
const inPractices = (settings: Partial<PracticeConfigurationDto>) => () => {
  for (const practice of Object.values(state.practices)) Object.assign(practice, settings);
};

/** Makes all further changes of this part of a record fail. */
const failToSave = (part: typeof state.failingPart) => () => {
  state.failingPart = part;
};

/** The buttons that change the whole practice, by the heading above them. */
export const switches: Readonly<Record<string, Readonly<Record<string, () => void>>>> = {
  'The day': {
    'Start a fresh day': startOver,
    'New terms of use': () => {
      state.termsUid = `terms-${String(Date.now())}`;
    },
    'Expire all access tokens': () => {
      state.tokensValidFrom = Date.now();
    },
  },

  'What goes wrong': {
    'Maintenance on': () => {
      state.maintenance = { message: 'We are putting in new servers.', windowStart: '10:00 PM', windowEnd: '11:00 PM' };
    },
    'Maintenance off': () => {
      state.maintenance = null;
    },
    'Answer 500 to the next call': () => {
      state.failNext = { status: 500, times: 1 };
    },
    'Answer 503 to the next call': () => {
      state.failNext = { status: 503, times: 1 };
    },
    'Let copies hear of each change only after two and four seconds': () => {
      state.areCopiesLate = true;
    },
    'Let copies hear of each change at once': () => {
      state.areCopiesLate = false;
    },
    'Drop the connection to the hub': dropConnections,
    'Break everybody’s connection to their video visit': () => {
      setReachable(false);
    },
    'Mend everybody’s connection to their video visit': () => {
      setReachable(true);
    },
    'Close everybody’s connection to their video visit for a moment': () => {
      closeConnections(1001);
    },
    'End the video visits in which somebody has been alone for long': endLonelyMeetings,
    'Let nobody else into a video visit, nor switch on a camera': () => {
      Object.assign(limits, { people: 0, cameras: 0 });
    },
    'Let the web portal’s pages keep silent': () => {
      state.arePortalPagesSilent = true;
    },
  },

  'A patient’s record': {
    'Fail to save names and birth dates': failToSave('personalDetails'),
    'Fail to save email addresses': failToSave('emails'),
    'Fail to save addresses': failToSave('addresses'),
    'Fail to save emergency contacts': failToSave('emergencyContact'),
    'Fail to save phone numbers': failToSave('telecoms'),
    'Fail to save the preferred way to reach them': failToSave('preferences'),
    'Fail to save insurances': failToSave('insurances'),
    'Save everything again': failToSave(null),
  },

  Messages: {
    'Write to everybody': writeToEverybody,
    'Send the next message, but lose the answer': () => {
      state.losesAnswerToNextMessage = true;
    },
  },

  Payments: {
    'Ask for payment before check-in': inPractices({ requirePaymentForSelfCheckIn: true, hasAutoCC: true }),
    'Fail all automatic copays': () => {
      for (const account of Object.values(state.billing)) account.hasAutoCopayFailed = true;
    },
    'Refuse every card': () => {
      state.paymentTrouble = 'refused';
    },
    'Take payments, but lose the answer': () => {
      state.paymentTrouble = 'no answer';
    },
    'Take payments, but answer 500': () => {
      state.paymentTrouble = 'error 500';
    },
    'Take payments, but find no receipt': () => {
      state.paymentTrouble = 'no receipt';
    },
    'Take payments without trouble again': () => {
      state.paymentTrouble = null;
    },
  },

  'What new patients are asked, from their next sign-in': {
    'Ask for pronouns and gender identity, too': inPractices({ includePronounsAndGenderIdentity: true }),
    'Leave out what the record holds already': inPractices({ skipPreviouslyCompletedFields: true }),
    'Leave out the confidential way to reach them': () => {
      const flags = (state.featureFlags['PatientPortalFeatureFlag'] ??= {});
      flags['enableForConfidentialCommsPrefRemoval'] = { enableForEveryone: true, clientRids: [] };
    },
    'Ask for no card': inPractices({ hasBilling: false }),
    'Insist on a card and an insurance': inPractices({
      requireCreditCardInformation: true,
      requireInsuranceInformation: true,
    }),
  },

  'What the app offers, once it is started again': {
    'Use the scheduler cache': () => {
      state.featureFlags['SchedulerCacheFeatureFlag'] = {
        useSchedulerCache: { enableForEveryone: true, clientRids: [] },
      };
    },
    'Share documents of the patients’ charts': () => {
      state.featureFlags['ShareDocumentsFeatureFlag'] = {
        useSharePatientChartDocuments: { enableForEveryone: true, clientRids: [] },
      };
    },
    'Ask for feedback after the last form': () => {
      const flags = (state.featureFlags['PatientPortalFeatureFlag'] ??= {});
      flags['useInAppReview'] = { enableForEveryone: true, clientRids: [] };
    },
    'Ask for feedback after a visit': inVisits('usePatientFeedback'),
    'Move a visit’s chat into the menu behind “More”': inVisits('enableChatButtonRelocation'),
    'Let patients choose their microphone in visits, with the chat behind “More”': inVisits('enableAudioButton'),
    'Suppress noise in visits': inVisits('useNoiseSuppression'),
    'Keep the photos of an insurance card when another company is chosen': () => {
      const flags = (state.featureFlags['PatientPortalFeatureFlag'] ??= {});
      flags['useNewInsurancePhotosSaveLogic'] = { enableForEveryone: true, clientRids: [] };
    },
  },

  'On the phone only': {
    'Offer a newer version of the app': () => {
      state.versions.ios.latest = state.versions.android.latest = '1.2.0';
    },
    'Refuse today’s version of the app': () => {
      state.versions.ios.minimumSupported = state.versions.android.minimumSupported = '1.2.0';
    },
  },
};
