import { nativePort } from '../../shared/native/native-port';

interface NativeSettings {
  open(options: { optionAndroid: string; optionIOS: string }): Promise<unknown>;
}

const settings = nativePort<NativeSettings | null>('NativeSettings', null);

/** This app's own page in them. */
export async function openPhoneSettings(): Promise<void> {
  await settings?.open({ optionAndroid: 'application_details', optionIOS: 'app' });
}
