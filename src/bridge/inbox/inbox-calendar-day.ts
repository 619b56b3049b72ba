/** The text, if it is exactly a real day such as "2024-02-29". */
export function inboxCalendarDay(text: string | null): string | null {
  if (text === null || !/^\d{4}-\d\d-\d\d$/.test(text)) return null
  // The parser carries February 30 over into March.
  return new Date(`${text}T00:00:00Z`).toJSON()?.startsWith(text) ? text : null
}
