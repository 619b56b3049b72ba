/*
 * Draws the content of one transcript line: the speaker's mark and name, the text with its search
 * matches, and the time, which is a button if the line can be jumped to. The pieces are returned
 * without a wrapper, because the list item around them supplies the three-column grid.
 */
import type { ReactNode } from 'react'
import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { cx } from '../../shared/cx'
import { useCallFaces } from '../../shared/faces/call-faces'
import { PersonMark } from '../../shared/faces/person-mark'
import { matchStarts } from './match-starts'
import { transcriptLineTimeLabel } from './transcript-copy'

export type ShownLine = {
  readonly key: string
  readonly row: TranscriptRow
  /** The line's index in the whole transcript, also while a search hides others. */
  readonly position: number
  /** Somebody else spoke before. */
  readonly startsTurn: boolean
}
type Props = {
  readonly line: ShownLine
  /**
   * Must be in lower case, as normalizeQuery returns it: matchStarts lower-cases only the text. An
   * empty needle shows the text unmarked.
   */
  readonly needle: string
  readonly seekable: boolean
  readonly onJumpToLine: ((row: TranscriptRow) => void) | undefined
}

/** On the first line of text, whose height it has. */
const TIME_CLASS = 'flex h-[1.3125rem] items-center type-caption text-muted tabular-nums'

/** Speaker, text and time. Consecutive lines of one speaker show the name once. */
export function TranscriptLine({ line: { row, startsTurn }, needle, seekable, onJumpToLine }: Props) {
  const pictureOf = useCallFaces()
  const { speaker, text, timestampLabel } = row
  // A start of 0 ms is valid, hence the comparison with null. A line without a time label gets no
  // button, which would have nothing to show.
  const canJump = onJumpToLine && row.startMs !== null && timestampLabel
  // The mark is missing within a turn, so the text names its column itself; otherwise it would
  // slide into the first. The name stays there for screen readers.
  return (
    <>
      {startsTurn && <PersonMark name={speaker} picture={speaker && pictureOf(speaker)} size={24} ring={false} />}
      <div className="measure col-start-2 min-w-0 text-primary">
        {speaker && <p className={cx('type-strong wrap-anywhere', !startsTurn && 'sr-only')}>{speaker}</p>}
        <p dir="auto" className="wrap-anywhere">
          {needle ? renderMatches(text, needle) : text}
        </p>
      </div>
      {canJump ? (
        <button
          type="button"
          aria-label={transcriptLineTimeLabel(timestampLabel, seekable)}
          onClick={() => onJumpToLine(row)}
          className={cx(TIME_CLASS, 'touch-target rounded-tick hover:text-primary')}
        >
          {timestampLabel}
        </button>
      ) : (
        <span className={TIME_CLASS}>{timestampLabel}</span>
      )}
    </>
  )
}

/** The text with every search match highlighted. */
function renderMatches(text: string, needle: string): ReactNode {
  const starts = matchStarts(text, needle)
  const endOf = (start: number | undefined) => (start === undefined ? 0 : start + needle.length)
  // "Banana plan" with "an" has starts 1, 3 and 9, which gives "B", [an], "", [an], "a pl", [an],
  // "". Without a match the last slice is the whole text.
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
