/** Normalises a search query: lower case and trimmed. */
export const normalizeQuery = (query: string) => lowerCase(query.trim())

/** Where a needle begins in a text, from left to right and never overlapping. Case doesn't count. */
export function matchStarts(text: string, needle: string): number[] {
  const starts: number[] = []
  if (needle === '') return starts
  const searched = lowerCase(text)
  for (let at = searched.indexOf(needle); at >= 0; at = searched.indexOf(needle, at + needle.length)) starts.push(at)
  return starts
}

/** Lower-cases without changing the length, so that indexes stay valid: "İ" would otherwise grow. */
function lowerCase(text: string): string {
  return text.replaceAll('İ', 'I').toLowerCase()
}
