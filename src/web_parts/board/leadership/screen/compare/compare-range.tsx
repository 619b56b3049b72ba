/*
 * Asks for the two ends of a range of months in a popover. The range is a draft held here: both
 * selects edit it, `rangeProblem` judges it on each render, and only the button hands it to
 * `onApply`. The caller closes the popover, and since `CompareBar` mounts it just while it is
 * open, each opening starts again from `initialRange`.
 */
import { type RefObject, useId, useRef, useState } from 'react'
import { FoundationButton } from '../../../../kit/controls/foundation-button'
import { FoundationSelect } from '../../../../kit/controls/foundation-fields'
import { Popover } from '../../../../kit/overlays/anchored-popover'
import { monthLabel } from '../../../contract/board-days'
import { type CompareChoice, rangeProblem } from '../../months/compare-choice'

export const LEADERSHIP_COMPARE_RANGE = {
  title: 'Compare with a range of months',
  from: 'From',
  to: 'To',
  apply: 'Compare',
  change: 'Change the range',
}
/** How long the range is that the popover begins with. */
const FIRST_RANGE_MONTHS = 3

type MonthRange = { readonly from: string; readonly to: string }

type CompareRangeProps = {
  readonly anchorRef: RefObject<HTMLElement | null>
  /** Newest first. */
  readonly months: readonly string[]
  readonly choice: CompareChoice
  readonly onApply: (from: string, to: string) => void
  readonly onClose: () => void
}

export function CompareRange({ anchorRef, months, choice, onApply, onClose }: CompareRangeProps) {
  // One id serves three elements: with "-from" and "-to" it ties the labels to their selects, and
  // bare it names the line that describes the button.
  const id = useId()
  const fromRef = useRef<HTMLSelectElement>(null)
  // The initial range is worked out on mounting alone, so months or a choice that change later
  // don't overwrite what is being picked.
  const [range, setRange] = useState(() => initialRange(months, choice))
  const problem = rangeProblem(range.from, range.to)
  // Called as a function and not used as a component. A component defined inside the render would
  // be a new type each time, and its select would be mounted again and lose the focus on each
  // change.
  const picker = (end: keyof MonthRange) => (
    <label htmlFor={`${id}-${end}`} className="grid gap-1 text-secondary type-caption">
      {LEADERSHIP_COMPARE_RANGE[end]}
      <FoundationSelect
        id={`${id}-${end}`}
        ref={end === 'from' ? fromRef : undefined}
        field={{ size: 'min-h-8 w-full' }}
        value={range[end]}
        onChange={({ target }) => setRange({ ...range, [end]: target.value })}
      >
        {months.map((month) => (
          <option key={month} value={month}>
            {monthLabel(month)}
          </option>
        ))}
      </FoundationSelect>
    </label>
  )
  return (
    <Popover
      anchorRef={anchorRef}
      open
      onClose={(reason) => {
        // Only Escape sends the focus back to the select. For other reasons it is left alone, as
        // the reader may have moved on to something else.
        if (reason === 'escape') anchorRef.current?.querySelector('select')?.focus()
        onClose()
      }}
      onReady={() => fromRef.current?.focus()}
      ariaLabel={LEADERSHIP_COMPARE_RANGE.title}
      className="w-80"
    >
      <div className="grid gap-3 p-1">
        <p className="type-strong">{LEADERSHIP_COMPARE_RANGE.title}</p>
        <div className="grid grid-cols-2 gap-3">
          {picker('from')}
          {picker('to')}
        </div>
        <p id={id} role="status" className={problem ? 'text-destructive type-caption' : 'sr-only'}>
          {problem}
        </p>
        <FoundationButton
          tone="primary"
          size="sm"
          className="justify-self-end"
          disabledReason={problem}
          describedById={problem ? id : undefined}
          onClick={() => onApply(range.from, range.to)}
        >
          {LEADERSHIP_COMPARE_RANGE.apply}
        </FoundationButton>
      </div>
    </Popover>
  )
}

/** The range that is chosen, or the last months before the newest one. */
function initialRange(months: readonly string[], choice: CompareChoice): MonthRange {
  // A chosen range is kept only if both ends are still on offer; otherwise a select would hold a
  // month that has no option.
  if (choice.kind === 'range' && months.includes(choice.from) && months.includes(choice.to)) return choice
  const [newest = '', ...earlier] = months
  const recent = earlier.slice(0, FIRST_RANGE_MONTHS)
  // The list is newest first, so the last of the slice is the start. For 2026-03, 2026-02,
  // 2026-01, 2025-12 and 2025-11 the range runs from 2025-12 to 2026-02. A single month becomes
  // both ends, and an empty list leaves both empty.
  return { from: recent.at(-1) ?? newest, to: recent[0] ?? newest }
}
