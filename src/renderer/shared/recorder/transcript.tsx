import { memo, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { LiveLine } from '../../../bridge/recorder/live-call'
import { formatClock } from '../../../bridge/time/format-clock'
import { Button } from '../controls/button'
import { cx } from '../cx'
import { PersonMark } from '../faces/person-mark'
import { FormError } from '../fields/form-error'
import { CallIcon } from '../icons/call-icon'
import type { LiveState } from './use-live-call'

const TRANSCRIPT_COPY = {
  heading: 'Live transcript',
  hint: 'Words may still be corrected',
  speaking: 'Speaking',
  loading: 'Loading the transcript…',
  waiting: 'What people say shows up here.',
  endedEmpty: 'There is no live transcript of this call.',
  failed: "Couldn't load the live transcript. The recording isn't affected.",
  jump: 'Jump to latest',
}

const NEAR_END_PX = 48
/** Lines are rendered in blocks, so that a new word renders and lays out one block and not the whole call. */
const BLOCK_LINES = 50

type TranscriptProps = {
  readonly lines: readonly LiveLine[]
  readonly status?: LiveState['status']
  readonly compact?: boolean
  /** The call is over, so no line is still being spoken. */
  readonly ended?: boolean
}

/** The live transcript. It follows its end while the reader stays there. Give it the meeting's id as its key. */
export function Transcript({ lines, status = 'ready', compact = false, ended = false }: TranscriptProps) {
  const { logRef, following, onScroll, follow } = useFollowEnd(lines)
  const blockStarts = Array.from({ length: Math.ceil(lines.length / BLOCK_LINES) }, (_, index) => index * BLOCK_LINES)
  const padding = compact ? 'px-4' : 'px-4 sm:px-8'

  return (
    <div className="relative flex min-h-0 min-w-0 flex-1 flex-col">
      {!compact && (
        <div className={cx('flex flex-wrap items-baseline gap-x-3 pt-4 pb-2', padding)}>
          <h2 className="type-heading">{TRANSCRIPT_COPY.heading}</h2>
          <p className="type-caption text-muted">{TRANSCRIPT_COPY.hint}</p>
        </div>
      )}
      <div
        ref={logRef}
        role="log"
        aria-label={TRANSCRIPT_COPY.heading}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
        tabIndex={0}
        onScroll={onScroll}
        className={cx('min-h-0 flex-1 overflow-y-auto -outline-offset-2', compact ? 'pb-2' : 'pb-4', padding)}
      >
        {lines.length === 0 && <EmptyMessage status={status} ended={ended} />}
        {blockStarts.map((start) => (
          <LineBlock
            key={start}
            lines={lines}
            start={start}
            isFarFromEnd={lines.length - start > 2 * BLOCK_LINES}
            compact={compact}
            ended={ended}
          />
        ))}
      </div>
      {!following && (
        <Button
          variant="secondary"
          size="bar"
          className="absolute bottom-4 left-1/2 -translate-x-1/2 shadow-float"
          onClick={follow}
        >
          <CallIcon name="chevronDown" className="size-4" />
          {TRANSCRIPT_COPY.jump}
        </Button>
      )}
    </div>
  )
}

function useFollowEnd(lines: readonly LiveLine[]) {
  const logRef = useRef<HTMLDivElement>(null)
  const [following, setFollowing] = useState(true)
  /** Where the log last put itself. The scroll event of that move comes later, when the end may have moved on. */
  const ownScrollTop = useRef<number | null>(null)

  const keepAtEnd = useEffectEvent(() => {
    const log = logRef.current
    if (!following || !log) return
    log.scrollTop = log.scrollHeight
    ownScrollTop.current = log.scrollTop
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the lines moves the end
  useLayoutEffect(() => keepAtEnd(), [following, lines])

  // A notice above the transcript, or a smaller window, moves the end too.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => keepAtEnd())
    if (logRef.current) observer.observe(logRef.current)
    return () => observer.disconnect()
  }, [])

  return {
    logRef,
    following,
    onScroll() {
      const log = logRef.current
      if (!log || log.scrollTop === ownScrollTop.current) return
      ownScrollTop.current = null
      setFollowing(log.scrollHeight - log.scrollTop - log.clientHeight <= NEAR_END_PX)
    },
    follow() {
      logRef.current?.focus() // The pressed button is about to unmount.
      setFollowing(true)
    },
  }
}

function EmptyMessage({ status, ended }: { status: LiveState['status']; ended: boolean }) {
  if (status === 'failed') return <FormError>{TRANSCRIPT_COPY.failed}</FormError>
  const whenReady = ended ? TRANSCRIPT_COPY.endedEmpty : TRANSCRIPT_COPY.waiting
  return <p className="py-2 text-muted">{status === 'loading' ? TRANSCRIPT_COPY.loading : whenReady}</p>
}

type LineLook = { readonly compact: boolean; readonly ended: boolean }
type LineBlockProps = LineLook & {
  /** All lines; the block shows its share of them. */
  readonly lines: readonly LiveLine[]
  readonly start: number
  /** The browser may skip it while it is out of view. The last blocks need their true height to find the end. */
  readonly isFarFromEnd: boolean
}

const LineBlock = memo(function LineBlock({ lines, start, isFarFromEnd, compact, ended }: LineBlockProps) {
  return (
    <div className={cx('[contain-intrinsic-block-size:auto_3000px]', isFarFromEnd && '[content-visibility:auto]')}>
      {lines.slice(start, start + BLOCK_LINES).map((line) => (
        <Line key={line.id} line={line} compact={compact} ended={ended} />
      ))}
    </div>
  )
}, isSameBlock)

function isSameBlock(before: LineBlockProps, next: LineBlockProps): boolean {
  for (let index = next.start; index < next.start + BLOCK_LINES; index++) {
    if (before.lines[index] !== next.lines[index]) return false
  }
  return before.isFarFromEnd === next.isFarFromEnd && before.compact === next.compact && before.ended === next.ended
}

const Line = memo(function Line({ line, compact, ended }: LineLook & { readonly line: LiveLine }) {
  const isSpoken = !line.final && !ended
  return (
    // Busy, so that a screen reader waits for the whole line and doesn't repeat it at every word.
    <div aria-busy={isSpoken} className={cx('flex gap-3', compact ? 'py-1' : 'py-2')}>
      {!compact && <PersonMark name={line.speaker} size={28} ring={false} />}
      <div className="min-w-0">
        <p className="flex items-baseline gap-2">
          <span dir="auto" className={cx('truncate', compact ? 'type-caption' : 'type-strong')}>
            {line.speaker}
          </span>
          {!compact && <span className="type-caption text-muted tabular-nums">{formatClock(line.startedAt)}</span>}
          {isSpoken && <span className="type-caption text-accent">{TRANSCRIPT_COPY.speaking}</span>}
        </p>
        <p
          dir="auto"
          className={cx('max-w-[33.5em] wrap-anywhere', !compact && 'text-[0.9375rem]/6', isSpoken && 'text-secondary')}
        >
          {line.text}
        </p>
      </div>
    </div>
  )
})
