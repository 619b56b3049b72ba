import { errorName } from '../../bridge/error-name'

/** Reads a preference from local storage. If storage fails, the page works without it. */
export function readPreference(key: string, failed: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch (error) {
    warn(failed, error)
    return null
  }
}

/** Null removes the preference. */
export function writePreference(key: string, value: string | null, failed: string) {
  try {
    if (value === null) localStorage.removeItem(key)
    else localStorage.setItem(key, value)
  } catch (error) {
    warn(failed, error)
  }
}

function warn(event: string, error: unknown) {
  console.warn(event, { error: errorName(error) })
}
