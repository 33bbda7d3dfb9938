import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './tools/setup.mjs';

const executablePath = findChromium();

/** Specs that need a real browser: `ng test -c browser`. */
export default defineConfig({
  plugins: [
    {
      name: 'workers',
      configureServer({ middlewares }) {
        middlewares.use((request, _response, next) => {
          // Specs look for a worker beside themselves; the build puts it at the root.
          request.url = request.url?.replace(/^.*\/(worker-\w+\.js).*/, '/$1');
          next();
        });
      },
    },
  ],
  resolve: { mainFields: ['browser', 'module', 'main'] }, // the meeting library has parts for Node, too
  test: {
    // Limits for a busy machine: a spec that passes never comes near them.
    testTimeout: 90_000,
    retry: 1, // as the walks: a busy machine may stall the browser for a moment
    expect: { poll: { timeout: 30_000 } },
    browser: {
      enabled: true,
      headless: true,
      screenshotFailures: false,
      instances: [{ browser: 'chromium' }],
      viewport: { width: 390, height: 844 },
      provider: playwright({
        // The machine's browser, or else Playwright's own.
        launchOptions: { channel: 'chromium', ...(executablePath && { executablePath }) },
        contextOptions: { hasTouch: true },
      }),
    },
  },
});
