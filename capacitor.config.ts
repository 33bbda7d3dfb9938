import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.example.zuna',
  appName: 'ZUNA',
  webDir: 'dist/app',
  // Its default place is one that people see and back up; the tokens lie in there.
  plugins: { CapacitorSQLite: { iosDatabaseLocation: 'Library/CapacitorDatabase' } },
};

export default config;
