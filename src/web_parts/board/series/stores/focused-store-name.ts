/** The name of a store in a payload that is split by store. */
// Not built yet.
export function shopifyOrdersFocusedStoreName(_data: unknown, _store: string | null): string | null {
  return null
}
