import type { CapacitorGlobal } from '@capacitor/core';

/** By name, because Capacitor registers each plugin only once and several services may share it. */
const plugins = new Map<string, unknown>();

/**
 * A plugin of the phone, or `browserStandIn` in a browser. Call it inside a class or function: other code runs before
 * the phone's bridge has loaded.
 */
export function nativePort<T>(name: string, browserStandIn: T): T {
  // Loaded by main.ts before the app starts, on phones only.
  const { Capacitor } = window as { Capacitor?: CapacitorGlobal };
  if (!Capacitor?.isNativePlatform()) return browserStandIn;
  if (!plugins.has(name)) plugins.set(name, Capacitor.registerPlugin<T>(name));
  return plugins.get(name) as T;
}
