import { cutText } from '../../../../bridge/cut-text'

const A2UI_TEXT_ELLIPSIS = '…'
/** How much of the length can go, so that a text ends on a whole word. */
const WORD_BOUNDARY_WINDOW = 0.25
const LAST_WHITESPACE_TO_END_RE = /\s+\S*$/

/** At most `max` UTF-16 units, with the ellipsis. */
export function shortenText(text: string, max: number): string {
  if (text.length <= max) return text
  const cut = cutText(text, max - A2UI_TEXT_ELLIPSIS.length)
  const wordEnd = cut.search(LAST_WHITESPACE_TO_END_RE)
  const endsOnWord = wordEnd > 0 && cut.length - wordEnd <= Math.ceil(max * WORD_BOUNDARY_WINDOW)
  return (endsOnWord ? cut.slice(0, wordEnd) : cut).trimEnd() + A2UI_TEXT_ELLIPSIS
}
