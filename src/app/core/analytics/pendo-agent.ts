import { deployment } from '../config/deployment';

interface PendoAgent {
  initialize(options: PendoOptions): void;
  /** Calls made before the agent's script has loaded. */
  _q?: [name: string, options: PendoOptions][];
}

interface PendoOptions {
  visitor: { id: unknown; userType: string };
  account: { id: unknown };
  location: typeof addressWithoutKeys;
  /** Keeps back the words that patients tap, such as names of documents and therapists. */
  excludeAllText: true;
}

declare global {
  interface Window {
    pendo?: PendoAgent;
  }
}

/** Removes the keys of mailed links from the page addresses that the agent reports. */
export const addressWithoutKeys = {
  transforms: [
    { attr: 'search', action: 'Clear' },
    {
      attr: 'pathname',
      action: 'Replace',
      data: (path: string) => path.replace(/\/(reset-password|access-code)\/.*/, '/$1'),
    },
  ],
} as const;

/**
 * The agent of the product analytics, or a stand-in until its script has loaded. Without `pendoApiKey` it never loads.
 */
export function pendoAgent(): PendoAgent {
  if (window.pendo) return window.pendo;
  window.pendo = {
    initialize(options) {
      this._q = [['initialize', options]]; // only the latest call: earlier ones named a former user
    },
  };
  if (deployment.pendoApiKey) loadAgent(deployment.pendoApiKey);
  return window.pendo;
}

function loadAgent(key: string): void {
  const script = document.createElement('script');
  script.async = true;
  script.src = `https://cdn.pendo.io/agent/static/${encodeURIComponent(key)}/pendo.js`;
  document.head.append(script);
}
