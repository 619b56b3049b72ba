const MOST_SHOWN = 99

/** Null when nothing waits, or the count isn't known. */
export function inboxPillText(count: number | null): string | null {
  if (count === null || count < 1) return null
  return count > MOST_SHOWN ? `${MOST_SHOWN}+` : String(count)
}

export function inboxPendingLabel(count: number, pillText: string): string {
  return `${pillText} ${count === 1 ? 'item' : 'items'} waiting`
}

/** The accessible name of a control that shows a count. Undefined without one: its label is enough. */
export function inboxEntryName(label: string, count: number | null): string | undefined {
  const text = inboxPillText(count)
  return count === null || text === null ? undefined : `${label}, ${inboxPendingLabel(count, text)}`
}
