import { defineConfig } from 'vitest/config';

/** Specs without a browser: `ng test`. Loading the first page of a spec takes its time on a busy machine. */
export default defineConfig({
  test: { testTimeout: 15_000, expect: { poll: { timeout: 5_000 } } },
});
