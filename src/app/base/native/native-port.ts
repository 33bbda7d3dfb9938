import type { CapacitorGlobal } from '@capacitor/core';

/** Capacitor takes each plugin once, and several services use the same one. */
const plugins = new Map<string, unknown>();

/**
 * A phone plugin by its name; in a browser the stand-in answers in its place. Ask for it in a class or a function: what
 * stands outside them in the first screen's files runs before the phone's bridge is there.
 */
export function nativePort<T>(name: string, browserStandIn: T): T {
  // main.ts brings the bridge before the app starts; a browser does without its code.
  const { Capacitor } = window as { Capacitor?: CapacitorGlobal };
  if (!Capacitor?.isNativePlatform()) return browserStandIn;
  if (!plugins.has(name)) plugins.set(name, Capacitor.registerPlugin<T>(name));
  return plugins.get(name) as T;
}
