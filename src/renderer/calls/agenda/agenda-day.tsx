/*
 * Draws the day as a scrolling timeline with the next meeting beside it. Meetings and recorded
 * calls become blocks in wall-clock hours, the blocks decide the span, and the span turns hours
 * into pixels for the ruler, the shading, the now line and the blocks. They must all use the same
 * span, or they no longer line up. The current time is used in two ways: as wall-clock hours it
 * places things, and as an instant it decides whether a block has passed.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { callDisplayTitle } from '../../../bridge/calls/call-display-title'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { startsIn } from '../../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { PersonStack } from '../../shared/faces/guest-stacks'
import { CallsMockIcon } from '../../shared/icons/calls-mock-icon'
import type { AgendaBodyProps } from './agenda-bodies'
import { AGENDA_COPY, meetingTitle } from './agenda-copy'
import {
  blockBox,
  blocksOf,
  type DaySpan,
  daySpan,
  HOUR_PX,
  hoursOf,
  offsetOf,
  type PlacedBlock,
  placeBlocks,
} from './day-blocks'
import { clockTime, JoinButton, NotetakerMark, timeRange } from './meeting-row'
import { UpNext } from './up-next'

/** Keeps the last hour's label inside the timeline. */
const BOTTOM_ROOM_PX = 12
/** The timeline opens with this many hours before now in view. */
const HOURS_BEFORE_NOW = 2
/**
 * At 64 pixels an hour, this is a quarter of an hour on the ruler.
 */
const LABEL_HEIGHT_PX = 16
/**
 * `right-full` puts a label to the left of the ruler, in the room that the section's left padding
 * keeps, and the translation centres it on its line.
 */
const TIME_LABEL_CLASS = 'absolute right-full mr-2 -translate-y-1/2 tabular-nums type-caption'

/**
 * The ruler can reach past midnight: hour 24 reads 00:00. A block that starts at 23:45 is drawn to
 * 24.25 at least, which makes the last hour 25, read as 01:00.
 */
const hourLabel = (hour: number) => `${String(hour % 24).padStart(2, '0')}:00`

type AgendaDayProps = AgendaBodyProps & {
  /**
   * These become blocks, also when they are over.
   */
  readonly today: readonly UpcomingMeeting[]
  /**
   * The first of these is marked as next on the timeline.
   */
  readonly left: readonly UpcomingMeeting[]
  readonly todayCalls: readonly CallListItem[] | null
  readonly onOpenCall?: (callId: string) => void
}

/** The whole day as a timeline, beside the next meeting. */
export function AgendaDay({ today, left, todayCalls, onOpenCall, now, join, status }: AgendaDayProps) {
  // Calls that aren't known yet draw no blocks, while `UpNext` still gets null for their count.
  const blocks = blocksOf(today, todayCalls ?? [])
  const span = daySpan(blocks)
  const nowHours = hoursOf(now)
  // The offset is clamped to the span, so the shading is right even when the now line is not
  // shown. With a span of 8 to 18, it is 0 at 07:00 and the full 640 pixels at 20:00.
  const nowOffset = offsetOf(nowHours, span)
  const showsNow = nowHours >= span.first && nowHours <= span.last

  const scrollRef = useRef<HTMLElement>(null)
  // State keeps the offset of the first render, so a later tick doesn't pull the timeline away
  // from where the user has scrolled. At 14:40 with a span from 8, the timeline opens at hour 12,
  // which is 256 pixels down.
  const [openingOffset] = useState(offsetOf(Math.floor(nowHours) - HOURS_BEFORE_NOW, span))
  // A layout effect scrolls before the browser paints, so the day isn't seen first at its top.
  useLayoutEffect(() => {
    if (scrollRef.current) scrollRef.current.scrollTop = openingOffset
  }, [openingOffset])

  return (
    <div className="grid border-border border-t @lg/agenda:grid-cols-[minmax(0,1fr)_clamp(12.5rem,30%,18rem)]">
      <section
        ref={scrollRef}
        aria-label={AGENDA_COPY.timeline}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll a day without buttons.
        tabIndex={0}
        className="max-h-[calc(100vh-220px)] overflow-y-auto pt-4 pr-2 pl-14 -outline-offset-2"
      >
        <div className="relative isolate" style={{ height: offsetOf(span.last, span) + BOTTOM_ROOM_PX }}>
          <div aria-hidden="true" className="absolute inset-x-0 top-0 bg-hover" style={{ height: nowOffset }} />
          <Ruler span={span} nowHours={showsNow ? nowHours : null} />
          {showsNow && <NowLine now={now} top={nowOffset} />}
          <ol>
            {placeBlocks(blocks).map((placed) => (
              <BlockView key={placed.block.key} {...placed} nextId={left[0]?.id} {...{ span, now, join, onOpenCall }} />
            ))}
          </ol>
        </div>
      </section>
      <UpNext {...{ left, now, join, status }} recordedCount={todayCalls?.length ?? null} />
    </div>
  )
}

/** An hour's label gives way to that of the now line. */
function Ruler({ span, nowHours }: { readonly span: DaySpan; readonly nowHours: number | null }) {
  // At 10:10 the now line is about 11 pixels below 10:00, so that label is left out. At 10:15 the
  // distance is exactly 16 and both stand. It works the same way before the hour: 10:50 hides
  // 11:00.
  const isCovered = (hour: number) => nowHours !== null && Math.abs(hour - nowHours) * HOUR_PX < LABEL_HEIGHT_PX
  // Both ends count, so a span of 8 to 18 has 11 lines.
  const hours = Array.from({ length: span.last - span.first + 1 }, (_, index) => span.first + index)
  return (
    <div aria-hidden="true">
      {hours.map((hour) => (
        <div key={hour} className="absolute inset-x-0 border-border border-t" style={{ top: offsetOf(hour, span) }}>
          {!isCovered(hour) && <span className={cx(TIME_LABEL_CLASS, 'text-muted')}>{hourLabel(hour)}</span>}
          {hour < span.last && (
            <div className="border-border border-b border-dashed opacity-60" style={{ height: HOUR_PX / 2 }} />
          )}
        </div>
      ))}
    </div>
  )
}

/** It runs behind the blocks, so that it never strikes out a title. */
function NowLine({ now, top }: { readonly now: number; readonly top: number }) {
  // The list of blocks comes later in the page and so paints over this line. The dot has a `z-10`
  // of its own, which lifts it above them.
  return (
    <div aria-hidden="true" className="absolute inset-x-0 border-destructive border-t" style={{ top }}>
      <span className={cx(TIME_LABEL_CLASS, 'text-destructive')}>{clockTime(now)}</span>
      <span className="absolute -top-1 -left-1 z-10 size-1.75 rounded-full bg-destructive" />
    </div>
  )
}

/**
 * `nextId` is undefined when no meeting is left, and then no block is marked.
 */
type BlockViewProps = PlacedBlock &
  Pick<AgendaDayProps, 'now' | 'join' | 'onOpenCall'> & { readonly span: DaySpan; readonly nextId: string | undefined }

const BLOCK_LOOKS = {
  past: 'border-border bg-surface text-secondary',
  next: 'tone-green border-accent',
  plain: 'border-edge bg-surface',
}

/** In the narrowest blocks a button would leave one letter of the title, so it lies over it and shows when wanted. */
const BLOCK_ACTION_CLASS =
  'flex shrink-0 items-center gap-1 rounded-control @max-[9rem]/block:absolute @max-[9rem]/block:right-0 @max-[9rem]/block:bg-surface @max-[9rem]/block:not-pointer-coarse:not-focus-within:not-group-hover:opacity-0'

/** A block that shares the width with others drops its faces first, then its times and its button's words. */
function BlockView({ block, lane, lanes, span, nextId, now, join, onOpenCall }: BlockViewProps) {
  // A meeting of 30 minutes is 32 pixels high and has its title and times on one line. One of an
  // hour is 64 pixels, counts as tall, and stacks them.
  const { top, height, tall } = blockBox(block, span)
  // A recorded call counts as past whatever its end. That also tells the compiler that a block
  // which isn't past is a meeting, which the uses of `block.meeting` below rely on.
  const isPast = block.kind === 'recorded' || block.endsAt <= now
  // Past wins over next, so a block that has ended is never highlighted and has no button to join.
  const isNext = !isPast && block.meeting.id === nextId
  const title = block.kind === 'meeting' ? meetingTitle(block.meeting) : callDisplayTitle(block.call)
  // Lanes become percentages of the width: lane 1 of 2 starts at 50% and is 50% wide.
  return (
    <li
      className="@container/block absolute pb-px pl-1"
      style={{ top, height, left: `${(100 * lane) / lanes}%`, width: `${100 / lanes}%` }}
    >
      <div
        className={cx(
          'group relative flex h-full items-center gap-1 rounded-control border pl-2',
          tall ? 'pr-1.5' : 'pr-0.75 [&_button]:h-6 [&_button]:min-h-0',
          BLOCK_LOOKS[isPast ? 'past' : isNext ? 'next' : 'plain'],
        )}
      >
        <div className={cx('min-w-0 flex-1', !tall && 'flex items-baseline gap-2')}>
          <p dir="auto" data-tip-cut className="truncate text-left type-strong">
            {title}
          </p>
          <p
            className={cx(
              'truncate text-secondary tabular-nums type-caption',
              tall ? '@max-[9rem]/block:sr-only' : 'shrink-0 @max-sm/block:sr-only',
            )}
          >
            {timeRange(block.startsAt, block.endsAt)}
            {isNext && ` · ${startsIn(block.meeting.startsAt, now)}`}
          </p>
        </div>
        <div className={BLOCK_ACTION_CLASS}>
          {block.kind === 'recorded' && (
            <Button
              variant="quiet"
              size="small"
              aria-label={`${AGENDA_COPY.recorded}: ${title}`}
              onClick={() => onOpenCall?.(block.call.id)}
            >
              <CallsMockIcon name="check" className="size-4 text-success" />
              <span className="@max-3xs/block:hidden">{AGENDA_COPY.recorded}</span>
            </Button>
          )}
          {!isPast && (
            <>
              <span className="flex items-center gap-1 @max-md/block:hidden">
                <PersonStack guests={block.meeting.attendees} size={20} />
                <NotetakerMark meeting={block.meeting} />
              </span>
              <JoinButton shape="compact" primary={isNext} meeting={block.meeting} join={join} />
            </>
          )}
        </div>
      </div>
    </li>
  )
}
