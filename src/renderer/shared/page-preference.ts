/** What this page remembers on this computer. Storage may refuse; the page then works without a memory. */
export function readPreference(key: string, failed: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch (error) {
    warn(failed, error)
    return null
  }
}

/** Null forgets it. */
export function writePreference(key: string, value: string | null, failed: string) {
  try {
    if (value === null) localStorage.removeItem(key)
    else localStorage.setItem(key, value)
  } catch (error) {
    warn(failed, error)
  }
}

function warn(event: string, error: unknown) {
  console.warn(event, { error: error instanceof Error ? error.name : 'unknown' })
}
