/** In this order: each step relies on those before it. */
const STEPS: readonly (readonly [RegExp, string])[] = [
  [/^[ \t]*(?:```|~~~).*$/gm, ''], // Code fences. The code between them stays.
  [/!?\[([^[\]]*)\]\([^)]*\)/g, '$1'], // Links and pictures
  [/^ {0,3}(?:#{1,6}[ \t]+|> ?|[-*+][ \t]+|\d+[.)][ \t]+)/gm, ''], // Headings, quotes and lists
  [/^(?:[ \t]*\|)?(?:[ \t]*:?-{3,}:?[ \t]*\|)+[ \t]*(?:[-:]+[ \t]*)?$/gm, ''], // A table's rule
  [/\|/g, ' '],
  [/\*\*|__|~~|`+/g, ''],
  [/(?<!\S)[*_](?=\S)/g, ''], // Where an emphasis opens
  [/(?<=\S)[*_](?=[\s.,;:!?)]|$)/g, ''], // Where it closes
  [/^[ \t]*(?:[-*_][ \t]*){3,}$/gm, ''], // Horizontal rules
  [/[ \t]+/g, ' '],
  [/\n{3,}/g, '\n\n'],
]

/** An answer without its markdown. */
export function spokenText(markdown: string): string {
  return STEPS.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), markdown).trim()
}
