import { z } from 'zod'

const RECENT_EMOJI_LIMIT = 24
const RECENT_EMOJI_STORAGE_KEY = 'vemra.emoji.recent'

const storedList = z.array(z.string().min(1))

/** Serves while local storage fails or holds something else. */
let inMemory: readonly string[] = []

/** Newest first. */
export function readRecentEmoji(): readonly string[] {
  try {
    return storedList
      .parse(JSON.parse(localStorage.getItem(RECENT_EMOJI_STORAGE_KEY) ?? ''))
      .slice(0, RECENT_EMOJI_LIMIT)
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
