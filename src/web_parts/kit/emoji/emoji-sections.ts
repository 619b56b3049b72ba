/*
 * Turns the emoji data into the sections that the grid shows. Filtering, sorting and indexing
 * happen once, when the module loads. Browsing puts the recent emoji before the fixed categories,
 * and a search yields a single section of the same shape.
 */
import emojiData from 'emojibase-data/en/compact.json'
import { searchKey } from '../../../renderer/shared/search-text'

export interface EmojiEntry {
  readonly char: string
  readonly name: string
}

export interface EmojiSection {
  readonly id: string
  readonly label: string
  readonly emoji: readonly EmojiEntry[]
}

const RECENT_EMOJI_SECTION = { id: 'recent', label: 'Recent' }
const RESULTS_SECTION = { id: 'results', label: 'Results' }

/** `groups` are the data's. Group 2, the skin tones and hair styles, is left out. */
const EMOJI_CATEGORIES = [
  { id: 'people', label: 'Smileys and people', groups: [0, 1] },
  { id: 'nature', label: 'Animals and nature', groups: [3] },
  { id: 'food', label: 'Food and drink', groups: [4] },
  { id: 'activity', label: 'Activities', groups: [6] },
  { id: 'travel', label: 'Travel and places', groups: [5] },
  { id: 'objects', label: 'Objects', groups: [7] },
  { id: 'symbols', label: 'Symbols', groups: [8] },
  { id: 'flags', label: 'Flags', groups: [9] },
]

/**
 * An entry without a group gets -1 and falls into no category. Sorting in place is harmless to the
 * imported data, because `filter` has made a new array.
 */
const CATEGORY_SECTIONS: readonly EmojiSection[] = EMOJI_CATEGORIES.map(({ id, label, groups }) => ({
  id,
  label,
  emoji: emojiData
    .filter(({ group = -1 }) => groups.includes(group))
    .sort((a, b) => (a.order ?? 0) - (b.order ?? 0))
    .map(({ unicode, label: name }) => ({ char: fullyQualified(unicode), name })),
}))

const ENTRY_BY_CHAR = new Map(CATEGORY_SECTIONS.flatMap(({ emoji }) => emoji.map((entry) => [entry.char, entry])))
const SEARCHABLE = [...ENTRY_BY_CHAR.values()].map((entry) => ({
  entry,
  words: searchWords(entry.name),
  bare: withoutVariationSelector(entry.char),
}))

export function buildEmojiSections(recent: readonly string[]): readonly EmojiSection[] {
  // Repeats are dropped, since the grid uses the emoji as React keys, and so is a stored text that
  // the table doesn't know.
  const emoji = [...new Set(recent)].flatMap((char) => ENTRY_BY_CHAR.get(char) ?? [])
  return [{ ...RECENT_EMOJI_SECTION, emoji }, ...CATEGORY_SECTIONS]
}

export function buildEmojiSearchSections(query: string): readonly EmojiSection[] {
  return [{ ...RESULTS_SECTION, emoji: searchEmoji(query) }]
}

/** Finds by name, or by the emoji itself. */
export function searchEmoji(query: string): EmojiEntry[] {
  const char = withoutVariationSelector(query.trim())
  const needle = searchWords(query)
  // The check for an empty needle matters: every string includes the empty one, so a search for
  // `?!` would otherwise find all emoji.
  return SEARCHABLE.filter(({ words, bare }) => bare === char || (needle && words.includes(needle))).map(
    ({ entry }) => entry,
  )
}

/** Empty for a text without a word. */
function searchWords(text: string): string {
  // Apostrophes go before the split, so that `man's` becomes one word and not two. Other
  // punctuation only separates words, which lets `flag portugal` match a name with a colon in it.
  const words = searchKey(text.replace(/\p{Extended_Pictographic}|['’]/gu, '')).match(/[\p{L}\p{N}]+/gu)
  return words?.join(' ') ?? ''
}

function withoutVariationSelector(text: string): string {
  return text.replaceAll('\uFE0F', '')
}

/** The data adds a selector to some emoji that need none. Keyboards don't, and strict tests for an emoji reject it. */
function fullyQualified(char: string): string {
  // A rocket is drawn as an emoji by default and loses the selector. The red heart is text by
  // default, so it keeps it.
  return char.replace(/(?<=\p{Emoji_Presentation})\uFE0F/gu, '')
}
