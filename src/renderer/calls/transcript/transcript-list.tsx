/*
 * Renders the transcript as a virtual list, where only some of the lines are in the DOM and
 * spacers stand for the rest. Several helpers work on the same region and list: one scrolls with
 * the playback and to jumps, one follows a live call, and one handles copying. A search takes the
 * automatic scrolling to played and marked lines away and starts each query at the top. Home and
 * End are handled here, and they also switch following off.
 */
import { type KeyboardEvent, useLayoutEffect, useRef } from 'react'
import { cx } from '../../shared/cx'
import { useVirtualItems } from '../../shared/layout/use-virtual-items'
import { TRANSCRIPT_COPY } from './transcript-copy'
import { type ShownLine, TranscriptLine } from './transcript-line'
import type { CallTranscript } from './use-call-transcript'
import { useCopyLines } from './use-copy-lines'
import { useLiveFollow } from './use-live-follow'
import { type Following, scrollsByItself, useTranscriptScroll } from './use-transcript-scroll'

/**
 * With the number below, this serves only to guess heights; rendered lines are measured.
 */
const TEXT_LINE_PX = 21
const CHARACTERS_IN_A_LINE = 56

type Props = Pick<
  CallTranscript,
  'highlight' | 'playedFrom' | 'jumpSeeks' | 'seekable' | 'pending' | 'onJumpToLine'
> & {
  readonly labelledBy: string
  /** A new list only when another line is shown. */
  readonly lines: readonly ShownLine[]
  readonly needle: string
  /** Positions in the whole transcript, or -1: the line being played, and the one that a jump led to. */
  readonly current: number
  /**
   * Gets the stronger "true" highlight while highlight is set, even if the same line is being
   * played.
   */
  readonly marked: number
  /**
   * A shared object that is changed in place, so switching it off causes no render.
   */
  readonly following: Following
  readonly playbackMs: number | null
  readonly followResumeKey: number
}

export function TranscriptList(props: Props) {
  const { labelledBy, lines, needle, current, marked, following, playbackMs, followResumeKey } = props
  const { highlight, playedFrom, jumpSeeks, seekable, pending, onJumpToLine } = props
  const region = useRef<HTMLDivElement>(null)
  const list = useVirtualItems({ items: lines, sizeOf: guessedHeight, keepsSelection: true })
  const copying = useCopyLines(lines)

  const isWhole = needle === '' // Search results stay where they are: only the full transcript scrolls automatically.
  const scroll = useTranscriptScroll({
    following,
    region,
    list,
    current: isWhole ? current : -1,
    marked: isWhole ? marked : -1,
    mark: highlight ?? playedFrom,
    jumpSeeks,
    playbackMs,
    followResumeKey,
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search is read from its first line.
  useLayoutEffect(() => {
    // Clearing the query is left out here, as the whole transcript has its own scrolling. On a
    // narrow page the region doesn't scroll by itself, and nothing is moved.
    if (!isWhole && scrollsByItself(region.current)) list.scrollToItem(0)
  }, [needle])
  const live = useLiveFollow(region, {
    isActive: pending,
    rowCount: lines.length,
    highlight,
    // Calculated when called, so it aims at the last line of the current render.
    scrollToEnd: () => list.scrollToItem(lines.length - 1, { align: 'end' }),
  })

  /** The browser's own End stops on the way: the list grows as its lines are measured. */
  function scrollToEdge(event: KeyboardEvent) {
    const isEnd = event.key === 'End'
    // Shift is left alone, since Shift+End and Shift+Home extend a selection. If the page scrolls
    // and not this region, the browser keeps the keys too.
    if (!(isEnd || event.key === 'Home') || event.shiftKey || !scrollsByItself(region.current)) return
    event.preventDefault()
    // Switched off before the scroll, or following the playback could pull the list back from the
    // edge.
    following.isOn = false
    list.scrollToItem(isEnd ? lines.length - 1 : 0, { align: isEnd ? 'end' : 'start' })
  }

  return (
    <section
      ref={region}
      aria-labelledby={labelledBy}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the transcript from here.
      tabIndex={0}
      {...copying}
      onKeyDown={(event) => {
        copying.onKeyDown(event)
        scrollToEdge(event)
      }}
      onScroll={() => {
        scroll.onScroll()
        live.onScroll()
      }}
      className="relative -mx-2 focus-visible:-outline-offset-2 @3xl/call-page:min-h-0 @3xl/call-page:flex-1 @3xl/call-page:overflow-y-auto @3xl/call-page:overflow-x-hidden"
    >
      <ol {...list.listProps} className="[overflow-anchor:none]">
        <li aria-hidden style={{ height: list.before }} />
        {list.rendered.map(({ item: line, index, gap }) => {
          // index counts the lines shown and position those of the whole transcript, so they
          // differ during a search. Each item states its own place and the total, because
          // assistive technology can't count lines that aren't in the DOM.
          const { key, row, position, startsTurn } = line
          return (
            <li
              key={key}
              ref={list.measure}
              data-index={index}
              data-item-key={key}
              data-start-ms={row.startMs}
              data-position={position}
              aria-current={highlight && position === marked ? 'true' : position === current ? 'time' : undefined}
              aria-setsize={lines.length}
              aria-posinset={index + 1}
              style={{ marginTop: gap }}
              className={cx(
                'grid grid-cols-[1.5rem_minmax(0,1fr)_auto] gap-x-3 rounded-control px-2',
                startsTurn ? 'py-2' : 'py-1',
                'aria-[current=time]:bg-selected aria-[current=true]:tone-amber aria-[current]:[--muted:var(--secondary)]',
              )}
            >
              {!row.speaker && lines[index - 1]?.row.speaker && (
                <p className="sr-only">{TRANSCRIPT_COPY.unknownSpeaker}</p>
              )}
              <TranscriptLine {...{ line, needle, seekable, onJumpToLine }} />
            </li>
          )
        })}
        <li aria-hidden style={{ height: list.after }} />
      </ol>
    </section>
  )
}

/**
 * A text of 120 characters that starts a turn takes 3 lines plus 1 for the name: 4 × 21 + 16 = 100
 * px. The 16 and 8 are the vertical padding of py-2 and py-1, so they have to change together with
 * those classes.
 */
function guessedHeight({ row, startsTurn }: ShownLine): number {
  // An empty text still counts as one line.
  const textLines = Math.max(1, Math.ceil(row.text.length / CHARACTERS_IN_A_LINE)) + (startsTurn ? 1 : 0)
  return textLines * TEXT_LINE_PX + (startsTurn ? 16 : 8)
}
