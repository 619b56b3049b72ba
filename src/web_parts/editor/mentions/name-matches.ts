import { searchKey } from '../../../renderer/shared/search-text'

/**
 * Whether each word of the query starts some word of the name, whatever the case and accents. So a longer query never
 * matches more than a shorter one.
 */
export function nameMatches(name: string, query: string): boolean {
  // "Ask @lucia." and "Ask @lucia, " end the name: Enter must not take the mark for a part of it.
  const endingMarks = query.match(/[^\p{L}\p{M}\p{N}\s]\p{M}*(?=\s|$)/gu) ?? []
  if (endingMarks.some((mark) => !name.includes(mark))) return false
  const words = wordsOf(name)
  return wordsOf(query).every((start) => words.some((word) => word.startsWith(start)))
}

function wordsOf(text: string): string[] {
  return searchKey(text).match(/[\p{L}\p{M}\p{N}]+/gu) ?? []
}
