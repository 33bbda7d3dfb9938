import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.example.zuna',
  appName: 'ZUNA',
  webDir: 'dist/app',
  android: { minWebViewVersion: 109 },
  backgroundColor: '#f6f4f0', // the ground of the page, until the page is there
  plugins: {
    // Its default place is one that people see and back up; the tokens lie in there.
    CapacitorSQLite: { iosDatabaseLocation: 'Library/CapacitorDatabase' },
    // The page is light, and reaches under the bars from the start.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
};

export default config;
