/** Whether a payload has one line for each Klaviyo client. */
// Not built yet.
export function isKlaviyoClientSplit(_source: string, _data: unknown): boolean {
  return false
}

/** What the lines of the clients leave out. */
// Not built yet.
export function klaviyoClientNotes(_source: string, _data: unknown, _measures: readonly string[]): readonly string[] {
  return []
}
