import type { Platforms } from '@ionic/core/components';

/** Names that `Platform.is` understands. */
export const PlatformName = {
  android: 'android',
  ios: 'ios',
  ipad: 'ipad',
  iphone: 'iphone',
  phablet: 'phablet',
  tablet: 'tablet',
  cordova: 'cordova',
  capacitor: 'capacitor',
  electron: 'electron',
  pwa: 'pwa',
  mobile: 'mobile',
  mobileweb: 'mobileweb',
  desktop: 'desktop',
  hybrid: 'hybrid',
} as const satisfies { [Name in Platforms]: Name };
export type PlatformName = Platforms;
