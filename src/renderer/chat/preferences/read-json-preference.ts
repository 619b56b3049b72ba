import { readPreference } from '../../shared/page-preference'

/** Null when nothing is stored, and when it isn't JSON. */
export function readJsonPreference(key: string, failed: string): unknown {
  try {
    return JSON.parse(readPreference(key, failed) ?? 'null')
  } catch {
    console.warn(failed, { error: 'SyntaxError' })
    return null
  }
}

/** The strings of a stored list. Anything else holds none. */
export function textsIn(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === 'string') : []
}
