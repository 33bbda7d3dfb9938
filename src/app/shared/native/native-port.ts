import type { CapacitorGlobal } from '@capacitor/core';

/** A phone plugin by its name; in a browser the stand-in answers in its place. */
export function nativePort<T>(name: string, browserStandIn: T): T {
  // main.ts brings the phone's bridge before anything else; a browser does without its code.
  const { Capacitor } = window as { Capacitor?: CapacitorGlobal };
  return Capacitor?.isNativePlatform() ? Capacitor.registerPlugin<T>(name) : browserStandIn;
}
