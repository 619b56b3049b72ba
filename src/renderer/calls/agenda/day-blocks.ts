// The geometry of the full day. Positions are hours on the wall clock, so that they match the ruler also on a day when
// the clocks change. Texts and "has it passed?" come from a block's own instants.
import type { CallListItem } from '../../../bridge/calls/call-list'
import { clamp } from '../../../bridge/clamp'
import { endOfToday } from '../../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { meetingKey } from './select-agenda'

export const HOUR_PX = 64
const MIN_BLOCK_PX = 32
const TALL_BLOCK_PX = 56
/** The ruler spans at least the working day. */
const WORKING_DAY = { first: 8, last: 18 }

type Hours = { readonly start: number; readonly end: number }
export type DaySpan = { readonly first: number; readonly last: number }
export type DayBlock = Hours & { readonly key: string; readonly startsAt: number; readonly endsAt: number } & (
    | { readonly kind: 'meeting'; readonly meeting: UpcomingMeeting }
    | { readonly kind: 'recorded'; readonly call: CallListItem }
  )
/** A block stands in lane `lane` of `lanes` equally wide ones. */
export type PlacedBlock = { readonly block: DayBlock; readonly lane: number; readonly lanes: number }

export function hoursOf(at: number): number {
  const time = new Date(at)
  return time.getHours() + time.getMinutes() / 60 + time.getSeconds() / 3600
}

/** Sorted by start. At equal starts, recorded calls come first. */
export function blocksOf(meetings: readonly UpcomingMeeting[], recorded: readonly CallListItem[]): readonly DayBlock[] {
  const recordedBlocks = recorded.flatMap((call): DayBlock[] => {
    if (!call.startedAtISO) return []
    const startsAt = Date.parse(call.startedAtISO)
    return [{ kind: 'recorded', key: call.id, call, ...timesOf(startsAt, startsAt + (call.durationMs ?? 0)) }]
  })
  const meetingBlocks = meetings.map(
    (meeting): DayBlock => ({
      kind: 'meeting',
      key: meetingKey(meeting),
      meeting,
      ...timesOf(Date.parse(meeting.startsAt), Date.parse(meeting.endsAt)),
    }),
  )
  return [...recordedBlocks, ...meetingBlocks].sort((a, b) => a.start - b.start)
}

/** A block that runs past midnight is drawn up to it. */
function timesOf(startsAt: number, statedEnd: number) {
  const endsAt = Math.max(startsAt, statedEnd)
  const start = hoursOf(startsAt)
  const endsToday = endsAt < endOfToday(new Date(startsAt)).getTime()
  return { startsAt, endsAt, start, end: endsToday ? Math.max(start, hoursOf(endsAt)) : 24 }
}

export function daySpan(blocks: readonly Hours[]): DaySpan {
  return {
    first: Math.floor(Math.min(WORKING_DAY.first, ...blocks.map(({ start }) => start))),
    last: Math.ceil(Math.max(WORKING_DAY.last, ...blocks.map(drawnEnd))),
  }
}

/** In pixels from the top of the ruler. An hour outside the span stands at its edge. */
export function offsetOf(hour: number, { first, last }: DaySpan): number {
  return (clamp(hour, first, last) - first) * HOUR_PX
}

export function blockBox(hours: Hours, span: DaySpan) {
  const height = Math.max(MIN_BLOCK_PX, (hours.end - hours.start) * HOUR_PX)
  return { top: offsetOf(hours.start, span), height, tall: height >= TALL_BLOCK_PX }
}

/** Blocks that overlap, directly or through others, share the width. `blocks` is sorted by start. */
export function placeBlocks(blocks: readonly DayBlock[]): readonly PlacedBlock[] {
  const placed: { block: DayBlock; lane: number; laneEnds: number[] }[] = []
  /** Where each lane of the current group of blocks becomes free. */
  let laneEnds: number[] = []
  for (const block of blocks) {
    const isFree = (end: number) => end <= block.start + 1 / HOUR_PX // Less than a pixel is no overlap.
    if (laneEnds.every(isFree)) laneEnds = []
    const free = laneEnds.findIndex(isFree)
    const lane = free < 0 ? laneEnds.length : free
    laneEnds[lane] = drawnEnd(block)
    placed.push({ block, lane, laneEnds })
  }
  return placed.map(({ block, lane, laneEnds }) => ({ block, lane, lanes: laneEnds.length }))
}

/** A short block is drawn longer than it lasts. */
function drawnEnd({ start, end }: Hours): number {
  return Math.max(end, start + MIN_BLOCK_PX / HOUR_PX)
}
