import { searchKey } from '../../../renderer/shared/search-text'

/**
 * Whether each word of the query starts some word of the name, whatever the case and accents. So a longer query never
 * matches more than a shorter one.
 */
export function nameMatches(name: string, query: string): boolean {
  // "Ask @lucia." ends the name: Enter must not take the full stop for a part of it.
  const last = query.at(-1) ?? ''
  if (/[^\p{L}\p{N}\s]/u.test(last) && !name.includes(last)) return false
  const words = wordsOf(name)
  return wordsOf(query).every((start) => words.some((word) => word.startsWith(start)))
}

function wordsOf(text: string): string[] {
  return searchKey(text).match(/[\p{L}\p{N}]+/gu) ?? []
}
