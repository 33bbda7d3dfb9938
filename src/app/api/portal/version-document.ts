/** Which versions the service still works with; each a text such as "2.4.1". */
export interface CompatibilityInfo {
  ios: AppVersions;
  android: AppVersions;
  minimumBrowserOSVersion: { minimumSupported: string; browser: string };
}

export interface AppVersions {
  latest: string;
  minimumSupported: string;
}
