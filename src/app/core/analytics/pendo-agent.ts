import { deployment } from '../config/deployment';

interface PendoAgent {
  initialize(options: PendoOptions): void;
  /** Calls that wait for the agent's script; it makes them good when it comes. */
  _q?: [name: string, options: PendoOptions][];
}

interface PendoOptions {
  visitor: { id: unknown; userType: string };
  account: { id: unknown };
  location: typeof addressWithoutKeys;
}

declare global {
  interface Window {
    pendo?: PendoAgent;
  }
}

/** How the agent reports the address of a page: mailed links carry a key in their query or their path. */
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

/** The product-analytics agent, or what stands in its place until its script has come. Without a key none comes. */
export function pendoAgent(): PendoAgent {
  if (window.pendo) return window.pendo;
  window.pendo = {
    initialize(options) {
      this._q = [['initialize', options]]; // whoever used the app before the agent came doesn't count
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
