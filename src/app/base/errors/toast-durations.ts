/** In milliseconds. */
export const toastDurations = { Error: 10_000, Information: 10_000 } as const;
