import { defineConfig } from 'vitest/config';

/** Specs without a browser: `ng test`. Loading the first page of a spec takes its time on a machine that builds beside them. */
export default defineConfig({
  test: {
    // Each file gets a page and modules of its own, for a third of the default pool's work. With "vmThreads", specs
    // couldn't change the time zone.
    pool: 'vmForks',
    testTimeout: 90_000,
    retry: 1, // as the walks: a busy machine may stall a spec that measures time
    expect: { poll: { timeout: 30_000 } },
  },
});
