/*
 * Shows a task's estimate as a duration, and while the cell is edited as a box that takes hours.
 * Estimates are stored in milliseconds: hoursText turns them into the box's text, and estimateEdit
 * turns typed text back into a write, a refusal or no change.
 */
import { NUMBER_REFUSALS, numberText, typedNumber, typedNumberRefusal } from '../../../../bridge/tasks/field-numbers'
import { HOUR_MS } from '../../../../bridge/time/time-units'
import { formatDuration } from '../../../../renderer/shared/tasks/durations'
import type { CellEdit } from '../../../field-cells/custom/cell-edit'
import { WithRefusal } from '../../../field-cells/custom/cell-error'
import { NumberBox } from '../../../field-cells/custom/typed-cells'
import { NOT_A_NUMBER, useTypedCell } from '../../../field-cells/custom/use-typed-cell'
import { focusNewBox } from './cell-elements'
import { NO_VALUE } from './cell-input'
import { FigureButton } from './figure-button'
import { useTableCell } from './table-cell-frame'

const MAX_HOURS = 100_000

type EstimatedTask = { readonly id: string; readonly title: string; readonly timeEstimateMs: number | null }
type EstimateCellProps = {
  readonly task: EstimatedTask
  /** Gets milliseconds, or null for no estimate. */
  readonly onCommit: (estimateMs: number | null) => unknown
}

/** The estimate of a task, which is typed in hours. */
export function EstimateCell({ task, onCommit }: EstimateCellProps) {
  // The key must equal the one that the frame around this cell has, or the box would never open.
  const { isActive, activate } = useTableCell(task.id, 'estimate')
  if (isActive) return <EstimateBox task={task} onCommit={onCommit} />
  const shown = estimateText(task.timeEstimateMs)
  return (
    <FigureButton label={`Estimate for ${task.title}: ${shown ?? 'none'}. Edit`} onClick={activate}>
      {shown ?? NO_VALUE}
    </FigureButton>
  )
}

/** Null for none. */
export const estimateText = (estimateMs: number | null) => (estimateMs ? formatDuration(estimateMs) : null)

function EstimateBox({ task: { title, timeEstimateMs }, onCommit }: EstimateCellProps) {
  const shown = hoursText(timeEstimateMs)
  const { boxProps, refusal } = useTypedCell({
    shown,
    // Unchanged text must not be written back, because the shown hours are rounded. 20 minutes,
    // 1,200,000 ms, is shown as 0.33, which would be saved as 1,188,000 ms.
    editOf: (typed) => (typed.trim() === shown ? null : estimateEdit(typed, timeEstimateMs)),
    onChange: (next) => onCommit(typeof next === 'number' ? next : null),
  })
  return (
    <span ref={focusNewBox} className="flex min-w-0 grow">
      <WithRefusal refusal={refusal}>
        <NumberBox {...boxProps} aria-label={`Estimate in hours for ${title}`} min={0} />
      </WithRefusal>
    </span>
  )
}

/**
 * Rounded to hundredths of an hour; null and 0 both give an empty box.
 */
const hoursText = (estimateMs: number | null) =>
  estimateMs ? numberText(Math.round((estimateMs / HOUR_MS) * 100) / 100) : ''

/** Nothing and 0 both mean that there is no estimate. */
export function estimateEdit(typed: string, storedMs: number | null): CellEdit {
  // Empty text has to become 0 before typedNumber sees it, so that clearing the box removes the
  // estimate.
  const hours = typed.trim() === '' ? 0 : typedNumber(typed)
  if (hours === null) return { refusal: typedNumberRefusal(typed, NOT_A_NUMBER) }
  if (hours < 0) return { refusal: NUMBER_REFUSALS.atLeast(0) }
  // The limit itself is accepted: 100,000 passes and 100,001 is refused.
  if (hours > MAX_HOURS) return { refusal: NUMBER_REFUSALS.atMost(MAX_HOURS) }
  // 1.5 hours becomes 5,400,000 ms, and 0 becomes null. A stored 0 is also compared as null, so
  // clearing it writes nothing.
  const estimateMs = Math.round(hours * HOUR_MS) || null
  return estimateMs === (storedMs || null) ? null : { write: estimateMs }
}
