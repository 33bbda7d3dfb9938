import '@capacitor/core';

interface PhoneSettings {
  readonly system: 'android' | 'ios' | 'web';
  /**
   * What the plugins answer, by "Plugin.method": a value, or in a spec a function of the options.
   * A plugin that isn't named here isn't on this phone; its other methods answer nothing.
   * Or a function that answers every call, and refuses what a real phone refuses.
   */
  readonly answers?: Readonly<Record<string, unknown>> | ((name: string, options: unknown) => unknown);
}

type Hear = (data: unknown) => void;

export interface PretendedPhone {
  /** What the app has asked the plugins for, by the same names. */
  readonly calls: { readonly name: string; readonly options: unknown }[];
  /** Who listens to a plugin: "App.appStateChange". */
  readonly listeners: { readonly id: string; readonly event: string; readonly hear: Hear }[];
  readonly report: (event: string, data: unknown) => void;
}

/**
 * Puts the plugins' side of a phone into a spec or, as an init script, into a page; "web" makes it a browser again.
 * The page gets this function as text, so it uses nothing outside itself. There the phone is `pretendedPhone`.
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

  const nativePromise = async (plugin: string, method: string, options: unknown) =>
    await answerCall(`${plugin}.${method}`, options);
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

  // Capacitor looks here for what a plugin can do, once for the whole run: each has whatever it is asked for.
  const find = (isWanted: (method: { name: string }) => boolean) => ({
    rtype: ['addListener', 'removeListener'].some((name) => isWanted({ name })) ? 'callback' : 'promise',
  });
  const PluginHeaders = system === 'web' ? undefined : { find: () => ({ methods: { find } }) };

  const page = globalThis as { Capacitor?: object };
  page.Capacitor = Object.assign(page.Capacitor ?? {}, { PluginHeaders, nativePromise, nativeCallback });
  return Object.assign(globalThis, {
    androidBridge: system === 'android' ? {} : undefined,
    webkit: system === 'ios' ? { messageHandlers: { bridge: true } } : undefined,
    pretendedPhone: phone,
  }).pretendedPhone;
}
