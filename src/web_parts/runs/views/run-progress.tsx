/*
 * Shows the steps of a run as a bar and a list, and speaks the finished ones to screen readers.
 * `RunProgress` groups the raw events into items once, and the list, the bar and the announcement
 * all work from those items. While the run goes on, only the last rows are shown, with a count of
 * what is done; afterwards the whole list appears.
 */
import { useMemo, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { Bone } from '../../../renderer/shared/states/skeleton'
import { isEnding } from '../steps/run-endings'
import { isModelCallStart, parsePayload, type RunEvent } from '../steps/run-event'
import { groupTimeline, isStepItem, itemLabel, type TimelineItem } from '../steps/run-timeline'
import { presentationFor, toneTextClass } from '../steps/step-presentation'
import './run-progress.css'

/**
 * While a run goes on, the list shows this many rows and the latest one, so four at most.
 */
const VISIBLE_DONE_ROWS = 3
const TRACK_CLASS = 'h-1 overflow-hidden rounded-full bg-border'

const stepsWord = (count: number) => (count === 1 ? 'step' : 'steps')
const TIMELINE_COPY = {
  loading: 'Loading the steps',
  waiting: 'Waiting for the first step…',
  progress: 'Run progress',
  progressUnknown: 'Run progress (indeterminate)',
  stepsDone: (count: number) => `${count} ${stepsWord(count)} done`,
  // A count of 0 stands for an unknown number here, so the text names none.
  stepsDropped: (count: number) => (count > 0 ? `${count} ${stepsWord(count)} not shown` : 'Some steps not shown'),
  completed: (label: string) => `${label} completed`,
  failed: (label: string) => `${label} failed`,
}

type Props = {
  readonly events: readonly RunEvent[]
  readonly status: 'running' | 'succeeded' | 'failed'
  readonly isLoading?: boolean
  readonly isLiveStopped?: boolean
  readonly totalSteps?: number
  readonly hasMoreAfter?: boolean
}

/** A run's steps: the latest few while it runs, and all of them afterwards. */
export function RunProgress(props: Props) {
  const { events, isLoading = false, hasMoreAfter = false } = props
  // Grouping goes through all events, so it is repeated only when they or `hasMoreAfter` change.
  // It stays above the early return because hooks must run at every render.
  const items = useMemo(() => groupTimeline(events, { hasMoreAfter }), [events, hasMoreAfter])
  if (isLoading) return <ProgressSkeleton />
  return (
    <div className="relative grid grid-cols-1 gap-2">
      {events.length > 0 ? (
        <StepList {...props} items={items} />
      ) : (
        <p className="flex items-center gap-3 text-muted type-caption">
          <span aria-hidden className="mx-1.25 size-1.5 rounded-full bg-edge motion-safe:animate-pulse" />
          {TIMELINE_COPY.waiting}
        </p>
      )}
      <Announcement events={events} items={items} />
    </div>
  )
}

type ItemsProps = Props & { readonly items: readonly TimelineItem[] }

function StepList(props: ItemsProps) {
  const { items } = props
  const isRunning = props.status === 'running'
  // The last item that counts as a step, which need not be the last row. Once the run has ended,
  // no row is active.
  const activeKey = isRunning ? items.findLast(isStepItem)?.key : undefined
  // The last item is left out as still going on, and errors aren't counted as done. Six plain
  // steps give 5 done: the text says "5 steps done" above the last four rows. With four steps, 3
  // are done, all rows fit and the text is left out.
  const doneCount = items.slice(0, -1).filter((item) => isStepItem(item) && !isErrorItem(item)).length
  const rows = isRunning ? items.slice(-VISIBLE_DONE_ROWS - 1) : items
  return (
    <>
      <ProgressBar {...props} />
      {isRunning && doneCount > VISIBLE_DONE_ROWS && (
        <p className="text-muted tabular-nums type-caption">{TIMELINE_COPY.stepsDone(doneCount)}</p>
      )}
      <ol className="grid grid-cols-1 gap-1.5">
        {rows.map((item) => (
          <StepRowFromItem key={item.key} item={item} isActive={item.key === activeKey} />
        ))}
      </ol>
    </>
  )
}

function ProgressBar({ items, totalSteps = 0, status, isLiveStopped }: ItemsProps) {
  if (totalSteps > 0) {
    // Capped, since a run may take more steps than expected: 5 of 4 shows as 4, a full bar. One of
    // 3 gives a width of 33%.
    const value = Math.min(items.filter(isStepItem).length, totalSteps)
    const range = { 'aria-valuemin': 0, 'aria-valuemax': totalSteps, 'aria-valuenow': value }
    return (
      <div role="progressbar" aria-label={TIMELINE_COPY.progress} {...range} className={TRACK_CLASS}>
        <div
          className="h-full rounded-full bg-accent"
          style={{ width: `${Math.round((value / totalSteps) * 100)}%` }}
        />
      </div>
    )
  }
  // Without a known total, the stripe moves only while the run is going on and its live updates
  // haven't stopped.
  const isMoving = status === 'running' && !isLiveStopped
  return (
    <div role="progressbar" aria-label={TIMELINE_COPY.progressUnknown} aria-busy={isMoving} className={TRACK_CLASS}>
      {isMoving && <div className="run-stripe h-full rounded-full bg-accent" />}
    </div>
  )
}

function StepRowFromItem({ item, isActive }: { item: TimelineItem; isActive: boolean }) {
  if (item.kind === 'overflow') {
    return <li className="ps-7 text-muted type-caption">{TIMELINE_COPY.stepsDropped(item.dropped)}</li>
  }
  // A pair takes its icon and tone from the call, so the row looks the same before and after the
  // result arrives.
  const event = item.kind === 'pair' ? item.call : item.event
  const { Icon, tone } = presentationFor(event.type)
  // An ending whose payload says `failed` gets the neutral tone in place of the one for its type.
  const isFailedEnding = isEnding(event) && parsePayload(event.payload)?.status === 'failed'
  return (
    <li
      aria-busy={isActive}
      className={cx(
        'flex items-center gap-3 type-caption',
        toneTextClass(isFailedEnding ? 'neutral' : tone),
        isActive && 'motion-safe:animate-soft-pulse',
      )}
    >
      <Icon size={14} className="mx-px shrink-0" />
      <span data-tip-cut className="truncate">
        {itemLabel(item)}
      </span>
    </li>
  )
}

/** Tells screen readers the steps that have finished since it first rendered. */
function Announcement({ events, items }: Pick<ItemsProps, 'events' | 'items'>) {
  // With no events yet, minus infinity lets the first id count as new, whatever it is. Steps that
  // are there at the first render set the mark and aren't spoken.
  const lastId = events.at(-1)?.id ?? Number.NEGATIVE_INFINITY
  const [announced, setAnnounced] = useState({ lastId, text: '' })
  // Sets state during render, which ends because the mark then equals `lastId`. It relies on the
  // newest event being last in the list.
  if (lastId > announced.lastId) {
    const parts = items.flatMap((item) => spokenFor(item, announced.lastId) ?? [])
    // When nothing in the new events is worth saying, the previous text stays, so the status
    // region isn't emptied.
    setAnnounced({ lastId, text: parts.join(', ') || announced.text })
  }
  return (
    <p role="status" className="sr-only">
      {announced.text}
    </p>
  )
}

/** A tool call is announced when its result arrives, which may be later than the call. */
function spokenFor(item: TimelineItem, afterId: number): string | null {
  if (item.kind === 'overflow') return null
  const finishedBy = item.kind === 'pair' ? item.result : item.event
  // With the mark at 7, a call with id 5 whose result has id 9 is spoken now, because the result's
  // id counts. A call without a result waits, and the start of a model call isn't a finished step.
  if (!finishedBy || finishedBy.id <= afterId || isModelCallStart(finishedBy)) return null
  return isErrorItem(item) ? TIMELINE_COPY.failed(itemLabel(item)) : TIMELINE_COPY.completed(itemLabel(item))
}

const isErrorItem = (item: TimelineItem) => item.kind === 'single' && item.event.type === 'error'

/**
 * Drawn in the shape of the real content, a bar and three rows, so the layout moves less when the
 * steps arrive. Only the bar carries a label, so the loading text isn't repeated for each row.
 */
function ProgressSkeleton() {
  return (
    <div className="grid gap-2">
      <Bone radius="full" label={TIMELINE_COPY.loading} className="h-1 w-full" />
      {['w-40', 'w-28', 'w-36'].map((width) => (
        <div key={width} className="flex items-center gap-3">
          <Bone radius="full" className="mx-px size-3.5" />
          <Bone className={cx('h-3', width)} />
        </div>
      ))}
    </div>
  )
}
