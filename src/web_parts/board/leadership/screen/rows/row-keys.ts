/** Rows of the board by their keys. A sheet can list a person twice, and then two rows share one. */

/** No row has such a key: they name the buttons that add a row. */
export const ADD_CLIENT_FOCUS_KEY = '#add-client'
export const ADD_ROSTER_FOCUS_KEY = '#add-person'
export const ADD_LEADER_FOCUS_KEY = '#add-leader'
export const ADD_PRODUCTION_FOCUS_KEY = '#add-production'

export const DUPLICATE_ROW_TIP = {
  roster: 'The roster lists this person twice. Remove one of the two rows on the sheet.',
  production: 'This person is listed twice here. Remove one of the two rows on the sheet.',
  leadership: 'This person is listed twice here. Remove one of the two rows on the sheet.',
}

/** The keys that more than one row has. */
export function sharedKeys(keys: readonly string[]): ReadonlySet<string> {
  return new Set(keys.filter((key, at) => keys.indexOf(key) !== at))
}

/** Where the focus goes when a row leaves: to the next row with another key, or to the button that adds one. */
export function focusKeyAfter(keys: readonly string[], removed: string, addKey: string): string {
  return keys.slice(keys.indexOf(removed) + 1).find((key) => key !== removed) ?? addKey
}
