/**
 * Lists in milliseconds how long answers may be used again, by resource and then by call. Three
 * units serve the whole table, so changing one moves each entry that uses it. The exported object
 * joins the rows of `otherDurations` with those written out in it; if a resource stood in both,
 * the latter would win, as it is spread last.
 */
const hour = 3_600_000;
/**
 * Shared by the token and by medications and allergies, which are otherwise unrelated: a longer
 * minute would keep both longer.
 */
const minute = 60_000;
/**
 * Ten seconds, for task lists, document counts and other answers that mustn't be old for long.
 */
const moment = 10_000;

/** Kept for what comes next; a row moves down when it gets a caller. @uncalled */
const otherDurations = {
  dateQualifiers: { getOnSetDateQualifiers: hour, getOtherDateQualifiers: hour },
  transactionCodes: { get: hour, getActive: hour },
  patients: { get: hour, getUltraLite: hour },
  facilities: { get: hour, getActive: hour, getAvailability: hour },
  paymentCards: { getAll: hour },
  guarantor: { get: hour },
  outsideProviders: { get: hour },
  providers: { get: hour, getActive: hour },
  staff: { get: hour, getActive: hour },
  appointmentCategories: { get: hour },
  appointmentRequests: { get: moment },
  clientContext: { get: hour },
  userPreferences: { get: hour },
  featureFlags: { get: hour },
  states: { get: hour },
  documentTemplates: { get: hour },
  documentParticipants: { get: moment },
  documentTypes: { get: hour },
  customerNotifications: { get: hour },
  documentCounts: { get: moment },
  chart: { getMedsAndAllergies: minute },
  macros: { get: moment },
  labRequestTypes: { get: hour },
  ndcQuantityTypes: { get: hour },
  telehealthProviderUids: { get: moment },
  practiceInfo: { get: hour },
  token: { get: minute },
  healthcareServicePrograms: { get: hour },
  waitlistReasons: { get: hour },
  clients: { get: hour },
  prospects: { get: hour, getSelector: hour },
  taskStatuses: { get: moment },
  taskCategories: { get: moment },
  taskTypes: { get: moment },
  patientTypes: { get: hour },
  mobileNotes: { getTemplates: hour, getSectionVersions: hour, getElements: hour },
  aiPrompts: { getElementTemplates: hour, getPromptTemplates: hour, getPromptTags: hour },
} as const;

/** How long an answer may be used again, in milliseconds, by resource and call. */
export const cacheDurations = { ...otherDurations, insuranceCompanies: { get: hour } } as const;
