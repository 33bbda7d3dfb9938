/*
 * Asks a native plugin to open the settings; where there is no such plugin, the call resolves
 * without doing anything.
 */
import { nativePort } from '../../base/native/native-port';

/**
 * Both options are passed at each call, one for each system.
 */
interface NativeSettings {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<unknown>;
}

/** Opens this app's page in the phone's settings. */
export async function openPhoneSettings(): Promise<void> {
  const settings = nativePort<NativeSettings | null>('NativeSettings', null);
  await settings?.open({ optionAndroid: 'application_details', optionIOS: 'app' });
}
