import type { ReactNode } from 'react'
import { ErrorBoundary } from '../layout/error-boundary'

/** More than 100 quotes or lists that open on one line. A rule such as "- - -" opens none. */
const ENDLESS_NESTING =
  /^(?!(?:[ \t]*-)+[ \t]*$|(?:[ \t]*\*)+[ \t]*$)(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])(?=[ \t]))){101}/m
/** The text of a paragraph ends at a blank line, an item of a list and a row of a table. */
const PARAGRAPH_END = /\n(?=[ \t]*(?:\r?\n|\||(?:[-+*]|\d{1,9}[.)])[ \t]))/
const MAX_STAR_RUNS = 10_000

type Props = { readonly text: string; readonly children: ReactNode }

/**
 * Others write the text: one that breaks the markdown renderer, or would block the window for minutes, shows as it is.
 */
export function PlainOnError({ text, children }: Props) {
  const plain = <p className="whitespace-pre-wrap wrap-anywhere">{text}</p>
  if (isEndless(text)) return plain
  return (
    <ErrorBoundary
      fallback={() => plain}
      onError={() => console.warn('markdown.shown_as_text', { length: text.length })}
    >
      {children}
    </ErrorBoundary>
  )
}

function isEndless(text: string): boolean {
  const hasManyStars = (paragraph: string) => (paragraph.match(/\*+/g)?.length ?? 0) > MAX_STAR_RUNS
  return ENDLESS_NESTING.test(text) || text.split(PARAGRAPH_END).some(hasManyStars)
}
