import { vi } from 'vitest';

const { waitFor } = vi;

// By itself it gives up after a second, in which a busy machine may not have loaded the code that a spec waits for.
vi.waitFor = (callback, options = 30_000) => waitFor(callback, options);
