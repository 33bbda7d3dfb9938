/** Lets one run at a time: calls during a run are skipped. For buttons whose second tap must change nothing. */
export function exclusive<Args extends unknown[]>(run: (...args: Args) => Promise<unknown>) {
  let isRunning = false;
  return async (...args: Args): Promise<void> => {
    if (isRunning) return;
    isRunning = true;
    try {
      await run(...args);
    } finally {
      isRunning = false;
    }
  };
}
