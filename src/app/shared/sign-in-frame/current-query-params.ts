/** The query of the address that the browser shows. A name given twice keeps its last value. */
export function currentQueryParams(): Record<string, string> {
  return Object.fromEntries(new URLSearchParams(location.search));
}
