import type { CapacitorException, CapacitorGlobal } from '@capacitor/core';
import '@capacitor/core';

interface PhoneSettings {
  readonly system: 'android' | 'ios' | 'web';
  /**
   * The plugins' answers by "Plugin.method": a value, or a function of the options. Plugins without an entry are
   * missing on this phone; their other methods answer undefined. Instead, one function can answer all calls.
   */
  readonly answers?: Readonly<Record<string, unknown>> | ((name: string, options: unknown) => unknown);
}

type Hear = (data: unknown) => void;

export interface PretendedPhone {
  /** The app's calls of plugins, by "Plugin.method". */
  readonly calls: { readonly name: string; readonly options: unknown }[];
  /** Listeners to events of plugins, such as "App.appStateChange". */
  readonly listeners: { readonly id: string; readonly event: string; readonly hear: Hear }[];
  readonly report: (event: string, data: unknown) => void;
}

/**
 * Gives a spec, or a page as an init script, the plugins of a phone; "web" makes it a browser again. The page gets this
 * function as text, so it must not use anything outside itself. There the result is `pretendedPhone`.
 */
export function pretendPhone({ system, answers = {} }: PhoneSettings): PretendedPhone {
  const answerCall = (name: string, options: unknown): unknown => {
    if (typeof answers === 'function') return answers(name, options);
    const [plugin = ''] = name.split('.');
    if (!Object.keys(answers).some((known) => known.startsWith(`${plugin}.`))) {
      throw new Error(`"${plugin}" plugin is not implemented on ${system}`);
    }
    phone.calls.push({ name, options });
    const answer = answers[name];
    return typeof answer === 'function' ? (answer as (options: unknown) => unknown)(options) : answer;
  };
  const phone: PretendedPhone = {
    calls: [],
    listeners: [],
    report: (event, data) => {
      for (const listener of [...phone.listeners]) if (listener.event === event) listener.hear(data);
    },
  };

  const page = globalThis as { Capacitor?: object };
  /** Fails as on a phone: with Capacitor's own error, which has the plugin's words and code. */
  const nativePromise = async (plugin: string, method: string, options: unknown) => {
    try {
      return await answerCall(`${plugin}.${method}`, options);
    } catch (refusal) {
      const { Exception } = page.Capacitor as CapacitorGlobal;
      const { message, code } = refusal as CapacitorException;
      throw new Exception(message, code);
    }
  };
  const nativeCallback = (
    plugin: string,
    method: string,
    options: { eventName: string; callbackId?: string },
    hear: Hear,
  ) => {
    if (typeof answers === 'function') void answers(`${plugin}.${method}`, options);
    const id = options.callbackId ?? String(Math.random());
    const at = phone.listeners.findIndex((listener) => listener.id === id);
    if (method === 'removeListener') phone.listeners.splice(at, 1);
    else phone.listeners.push({ id, event: `${plugin}.${options.eventName}`, hear });
    return id;
  };

  // Capacitor reads once which methods a plugin has. This stand-in claims to have each.
  const find = (isWanted: (method: { name: string }) => boolean) => ({
    rtype: ['addListener', 'removeListener'].some((name) => isWanted({ name })) ? 'callback' : 'promise',
  });
  const PluginHeaders = system === 'web' ? undefined : { find: () => ({ methods: { find } }) };

  page.Capacitor = Object.assign(page.Capacitor ?? {}, { PluginHeaders, nativePromise, nativeCallback });
  return Object.assign(globalThis, {
    androidBridge: system === 'android' ? {} : undefined,
    webkit: system === 'ios' ? { messageHandlers: { bridge: true } } : undefined,
    pretendedPhone: phone,
  }).pretendedPhone;
}
