/*
 * Draws logged hours against contract hours as a list of bars. The payload is parsed once into
 * either rows or a reason, and a reason takes the place of the whole list. Within the rows, one
 * that couldn't be read shows its own reason, so a single bad person doesn't hide the others.
 */
import { useMemo } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { ChartCaption } from '../charts/card/card-notes'
import { CardTitle } from '../charts/card/card-title'
import { ChatCard } from '../charts/card/chat-card'
import {
  CAPACITY_PROGRESS_MAX_ROWS,
  type CapacityReading,
  capacityProgressText,
  isOverCapacity,
  readCapacityProgress,
} from '../data/totals/capacity-progress'

/** The hours that each person logged, against those of their contract. */
export function A2uiProgressBar({ title, data }: { readonly title: string; readonly data: unknown }) {
  const capacity = useMemo(() => readCapacityProgress(data), [data])
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        {capacity.ok ? <Rows rows={capacity.rows} /> : <p className="text-muted">{capacity.reason}</p>}
      </div>
    </ChatCard>
  )
}

/**
 * Taken from the successful result of the reader, so the row types follow it without a second
 * definition.
 */
type Rows = Extract<ReturnType<typeof readCapacityProgress>, { ok: true }>['rows']

function Rows({ rows }: { readonly rows: Rows }) {
  // Rows past the maximum are cut, and the caption below tells the full count whenever that
  // happens.
  const shown = rows.slice(0, CAPACITY_PROGRESS_MAX_ROWS)
  return (
    <>
      <ul className="grid gap-3">
        {shown.map((row, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: two people can share a name, and the rows never move.
          'reason' in row ? <RefusedRow key={index} {...row} /> : <ProgressRow key={index} reading={row} />,
        )}
      </ul>
      {rows.length > shown.length && (
        <ChartCaption>
          Showing {shown.length} of {rows.length}
        </ChartCaption>
      )}
    </>
  )
}

const ROW_CLASS = 'flex flex-wrap items-baseline justify-between gap-x-3'

function ProgressRow({ reading }: { readonly reading: CapacityReading }) {
  const { label, capacityHours, ratio } = reading
  // Limits the bar to its track. With 40 contract hours and a ratio of 1.25 this is 1, so the
  // width is 100% and the announced value 40, within its maximum. A negative ratio gives an empty
  // bar.
  const filled = Math.min(Math.max(ratio, 0), 1)
  // Taken from the reading and not from the limited share, which can't tell a full bar from one
  // that is over.
  const isOver = isOverCapacity(reading)
  const text = capacityProgressText(reading)
  return (
    <li data-over={isOver}>
      <div className={ROW_CLASS}>
        <span className="type-strong">{label}</span>
        <span className={cx('tabular-nums type-caption', isOver ? 'text-warning' : 'text-secondary')}>{text}</span>
      </div>
      <div
        role="progressbar"
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={capacityHours}
        aria-valuenow={filled * capacityHours}
        aria-valuetext={text}
        className="mt-1 h-1.5 overflow-clip rounded-full bg-subtle"
      >
        <div
          style={{ width: `${filled * 100}%` }}
          className={cx('h-full rounded-full', isOver ? 'bg-warning' : 'bg-accent')}
        />
      </div>
    </li>
  )
}

function RefusedRow({ label, reason }: { readonly label: string; readonly reason: string }) {
  return (
    <li className={ROW_CLASS}>
      <span className="type-strong">{label}</span>
      <span className="text-muted type-caption">{reason}</span>
    </li>
  )
}
