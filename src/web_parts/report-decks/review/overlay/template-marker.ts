/** How a bound token stands in the deck's text, until a report fills it. */
export function templateMarker(token: string): string {
  return `{{${token}}}`
}

/** Overlapping occurrences count once. */
export function countLiteralOccurrences(text: string, part: string): number {
  return part === '' ? 0 : text.split(part).length - 1
}
