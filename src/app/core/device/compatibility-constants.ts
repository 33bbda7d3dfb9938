export const compatibilityConstants = {
  /** Models that can't take part in video visits, with the names that people know. */
  unsupportedDevices: { 'iPad8,6': 'iPad Pro (12.9-inch) (3rd generation)' } as Readonly<Record<string, string>>,
};
