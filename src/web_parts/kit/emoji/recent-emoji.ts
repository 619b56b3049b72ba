const RECENT_EMOJI_LIMIT = 24
const RECENT_EMOJI_STORAGE_KEY = 'vemra.emoji.recent'

/** Serves while local storage fails or holds something else. */
let inMemory: readonly string[] = []

/** Newest first. */
export function readRecentEmoji(): readonly string[] {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(RECENT_EMOJI_STORAGE_KEY) ?? 'null')
    const isList = Array.isArray(stored) && stored.every((char) => typeof char === 'string' && char !== '')
    return isList ? stored.slice(0, RECENT_EMOJI_LIMIT) : inMemory
  } catch {
    return inMemory
  }
}

/** The picker doesn't call this: whoever opened it records the pick. */
export function recordRecentEmoji(char: string): readonly string[] {
  inMemory = [char, ...readRecentEmoji().filter((other) => other !== char)].slice(0, RECENT_EMOJI_LIMIT)
  try {
    localStorage.setItem(RECENT_EMOJI_STORAGE_KEY, JSON.stringify(inMemory))
  } catch {
    // The list in memory lasts until the window closes.
  }
  return inMemory
}
