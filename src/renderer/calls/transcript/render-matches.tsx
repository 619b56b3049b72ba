/*
 * Cuts a text at its matches into plain and marked pieces, in order and without losing a
 * character.
 */
import type { ReactNode } from 'react'
import { matchStarts } from './match-starts'

/** The text, with everything marked that was looked for. */
export function renderMatches(text: string, needle: string): ReactNode {
  const starts = matchStarts(text, needle)
  // Undefined means no earlier match, so the plain piece begins at 0.
  const endOf = (start: number | undefined) => (start === undefined ? 0 : start + needle.length)
  return [
    ...starts.flatMap((start, place) => [
      text.slice(endOf(starts[place - 1]), start),
      <mark key={start} className="tone-amber">
        {text.slice(start, endOf(start))}
      </mark>,
    ]),
    text.slice(endOf(starts.at(-1))),
  ]
}
