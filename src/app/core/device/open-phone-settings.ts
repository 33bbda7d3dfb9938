import { nativePort } from '../../base/native/native-port';

interface NativeSettings {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<unknown>;
}

/** This app's own page in them. */
export async function openPhoneSettings(): Promise<void> {
  const settings = nativePort<NativeSettings | null>('NativeSettings', null);
  await settings?.open({ optionAndroid: 'application_details', optionIOS: 'app' });
}
