/*
 * Draws the transcript of a call: its bar, search field, notices and list of lines. Rows, query,
 * open state and jump marks come from useCallTranscript, while the panel itself keeps the state of
 * the search field and the memory of the scrolling. It turns rows and query into the lines to
 * show, works out the playing and the marked row from the full rows, and hands all of this to the
 * list. Without rows, or when closed, the list is not rendered but the bar stays.
 */
import { useId, useMemo, useState } from 'react'
import type { TranscriptRow } from '../../../bridge/calls/call-record'
import { cx } from '../../shared/cx'
import { matchStarts, normalizeQuery } from './match-starts'
import { TranscriptBar, TranscriptSearchField, TruncatedNotice } from './transcript-bar'
import { liveTranscriptAnnouncement, TRANSCRIPT_COPY, transcriptMatchAnnouncement } from './transcript-copy'
import type { ShownLine } from './transcript-line'
import { TranscriptList } from './transcript-list'
import { highlightRowIndex } from './transcript-rows'
import type { CallTranscript } from './use-call-transcript'
import { usePlayingLineIndex } from './use-playing-line-index'
import { newFollowing } from './use-transcript-scroll'

type Props = {
  readonly transcript: CallTranscript
  /** The copy that the agents read was cut short. */
  readonly truncated: boolean
  readonly playbackMs: number | null
  /** Goes up whenever somebody plays or moves the recording. */
  readonly followResumeKey: number
}

const FIELD_AWAY = { isOpened: false, takesFocus: false }

/** What was said, line by line, beside the recording that it belongs to. */
export function TranscriptPanel({ transcript, truncated, playbackMs, followResumeKey }: Props) {
  const { rows, highlight, playedFrom, query, onQueryChange, open, onOpenChange, pending } = transcript
  const headingId = useId()
  const [field, setField] = useState(FIELD_AWAY)
  // Kept here rather than in the list, which unmounts when the transcript is closed. The
  // initializer runs once, so the same object is passed on at every render.
  const [following] = useState(newFollowing) // Mutable state that needs no render.

  const needle = normalizeQuery(query)
  // Depends on the needle, not the query: typing that leaves the normalized text unchanged keeps
  // the same array.
  const lines = useMemo(() => shownLines(rows, needle), [rows, needle])
  // This and `marked` are places in `rows`, not in `lines`, which a search makes shorter. Each
  // shown line carries its `position` in `rows` to link the two.
  const current = usePlayingLineIndex(rows, playbackMs, playedFrom)
  // A time is resolved to a line, while a clicked line is found by its own index. With neither a
  // highlight nor a played line, the search compares with undefined and gives -1.
  const marked =
    highlight?.kind === 'timestamp'
      ? highlightRowIndex(rows, highlight.segmentStartMs)
      : rows.findIndex(({ index }) => index === (highlight ?? playedFrom)?.index)

  const hasRows = rows.length > 0
  const searchShown = open && (field.isOpened || query !== '')
  function toggle() {
    onOpenChange(!open)
    // `open` still has its old value here, so this runs on closing. The field comes back on
    // reopening, but doesn't take the focus again.
    if (open) setField(({ isOpened }) => ({ isOpened, takesFocus: false }))
  }
  function toggleSearch() {
    if (searchShown) {
      // Both have to be reset, since either one alone keeps the search shown.
      setField(FIELD_AWAY)
      onQueryChange('')
    } else {
      // A closed transcript counts as not searched, even with a query left in it, so the press
      // opens it first.
      onOpenChange(true)
      setField({ isOpened: true, takesFocus: true })
    }
  }

  return (
    <div className={cx('flex flex-col gap-2 @3xl/call-page:flex-1', hasRows && open && '@3xl/call-page:min-h-60')}>
      <TranscriptBar
        {...{ headingId, open, searchShown }}
        rowCount={rows.length}
        onToggle={toggle}
        onSearchToggle={toggleSearch}
      />
      {truncated && <TruncatedNotice open={open} />}
      {pending && <LiveAnnouncement rowCount={rows.length} />}
      {!hasRows && <p className="text-muted">{emptyLine(transcript)}</p>}
      {hasRows && !open && transcript.minutesOnPage && <p className="text-muted">{TRANSCRIPT_COPY.closedHint}</p>}
      {hasRows && open && (
        <>
          {searchShown && <TranscriptSearchField {...{ query, onQueryChange }} takesFocus={field.takesFocus} />}
          {transcript.earlierOmitted && <p className="text-muted">{TRANSCRIPT_COPY.liveEarlierOmitted}</p>}
          <p role="status" className="type-caption text-muted tabular-nums empty:hidden">
            {needle && transcriptMatchAnnouncement(lines.length)}
          </p>
          <TranscriptList
            {...transcript}
            {...{ lines, needle, current, marked, following, playbackMs, followResumeKey }}
            labelledBy={headingId}
          />
        </>
      )}
    </div>
  )
}

/** All lines, or those that match. Lines that were searched for stand alone, so each names its speaker. */
function shownLines(rows: readonly TranscriptRow[], needle: string): ShownLine[] {
  const isSearch = needle !== ''
  const shown: ShownLine[] = []
  for (const [position, row] of rows.entries()) {
    if (isSearch && matchStarts(row.text, needle).length === 0) continue
    // Compares with the row before in the full transcript. Two unknown speakers in a row are both
    // null and count as one turn.
    const startsTurn = isSearch || position === 0 || rows[position - 1]?.speaker !== row.speaker
    shown.push({ key: String(row.index), row, position, startsTurn })
  }
  return shown
}

function emptyLine({ pending, linesExpected }: CallTranscript): string {
  if (!pending) return TRANSCRIPT_COPY.empty
  return linesExpected ? TRANSCRIPT_COPY.liveWaiting : TRANSCRIPT_COPY.pending
}

/** Announces new lines to screen readers, but not those present at the start. */
function LiveAnnouncement({ rowCount }: { rowCount: number }) {
  const [last, setLast] = useState({ rowCount, text: '' })
  // Setting state during render makes React render again at once, and the stored count then ends
  // the condition. Going from 3 rows to 5 announces 2 new ones. A drop changes nothing, so the
  // next announcement waits until the highest count is passed.
  if (rowCount > last.rowCount)
    setLast({ rowCount, text: liveTranscriptAnnouncement(rowCount - last.rowCount, rowCount) })
  return (
    <p role="status" className="sr-only">
      {last.text}
    </p>
  )
}
