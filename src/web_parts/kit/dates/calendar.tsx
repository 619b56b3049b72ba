// biome-ignore-all lint/a11y/useSemanticElements: callers render the cells, and may use buttons, which no table row holds.
// biome-ignore-all lint/a11y/useFocusableInteractive: only the days take the focus.
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { Fragment, type ReactNode, type Ref } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { type MonthCell, QUICK_DATE_OPTIONS, type QuickDateKind } from '../../../renderer/shared/dates/date-picking'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'

/**
 * The arrow buttons show only an icon, so these are their labels.
 */
const CALENDAR_COPY = { previous: 'Previous month', next: 'Next month' }

/**
 * Sunday comes first, so each row of `weeks` has to start on a Sunday, or the days stand under the
 * wrong heading. Only the first letter is drawn. Sunday and Saturday then both read "S", which is
 * why the full name serves as key and spoken label.
 */
const WEEKDAY_LABELS = [
  { short: 'Su', full: 'Sunday' },
  { short: 'Mo', full: 'Monday' },
  { short: 'Tu', full: 'Tuesday' },
  { short: 'We', full: 'Wednesday' },
  { short: 'Th', full: 'Thursday' },
  { short: 'Fr', full: 'Friday' },
  { short: 'Sa', full: 'Saturday' },
]

/**
 * Makes the target much larger than its icon of 16 pixels.
 */
const ARROW_CLASS = 'min-h-11 min-w-11'
/**
 * The heading and the weeks share these seven columns, which keeps the letters above their days.
 */
const ROW_CLASS = 'grid grid-cols-7'

/**
 * Nothing is held in state here. The arrows only report, and the caller answers with a new
 * `heading` and new `weeks`.
 */
type MonthProps = {
  /**
   * Sits in a polite live region, so a new month is announced when the arrows turn it.
   */
  readonly heading: ReactNode
  readonly onPrevious: () => void
  readonly onNext: () => void
  /**
   * The heading isn't linked to the grid, so the grid needs this name of its own.
   */
  readonly gridLabel: string
  /**
   * The element also holds the row of weekdays, so a search for days has to select them by
   * something of their own.
   */
  readonly gridRef?: Ref<HTMLDivElement>
  /**
   * A row is keyed by its first day and a cell by its own, so no day may occur twice. A week that
   * is in both the old and the new month keeps its elements.
   */
  readonly weeks: readonly (readonly MonthCell[])[]
  /** Renders one element with the role "gridcell". Focus and keys inside the grid are the caller's. */
  readonly renderDay: (cell: MonthCell) => ReactNode
  readonly gridTestId?: string
  readonly previousTestId?: string
  readonly nextTestId?: string
  readonly titleTestId?: string
}

/** The layout that every month calendar shares. */
export function CalendarMonthAnatomy(props: MonthProps) {
  const { heading, onPrevious, onNext, gridLabel, gridRef, weeks, renderDay } = props
  return (
    <div data-testid="calendar-month-anatomy">
      <div className="flex items-center justify-between">
        <IconButton
          label={CALENDAR_COPY.previous}
          onClick={onPrevious}
          className={ARROW_CLASS}
          data-testid={props.previousTestId}
        >
          <StripIcon icon={ChevronLeft} size={16} />
        </IconButton>
        <div aria-live="polite" className="type-strong" data-testid={props.titleTestId}>
          {heading}
        </div>
        <IconButton label={CALENDAR_COPY.next} onClick={onNext} className={ARROW_CLASS} data-testid={props.nextTestId}>
          <StripIcon icon={ChevronRight} size={16} />
        </IconButton>
      </div>
      <div ref={gridRef} role="grid" aria-label={gridLabel} data-testid={props.gridTestId}>
        <div role="row" className={ROW_CLASS}>
          {WEEKDAY_LABELS.map(({ short, full }) => (
            <div
              key={full}
              role="columnheader"
              aria-label={full}
              className="py-1.5 text-center text-muted type-caption"
            >
              {short[0]}
            </div>
          ))}
        </div>
        {weeks.map((week) => (
          <div key={week[0]?.ymd} role="row" className={ROW_CLASS}>
            {week.map((cell) => (
              <Fragment key={cell.ymd}>{renderDay(cell)}</Fragment>
            ))}
          </div>
        ))}
      </div>
    </div>
  )
}

type QuickOptionsProps = {
  /**
   * Gets the kind and not a day, so the caller decides which day counts as today.
   */
  readonly onSelect: (kind: QuickDateKind) => void
  readonly testIdFor?: (kind: QuickDateKind) => string
  /**
   * Follows the quick dates in the same wrapping row.
   */
  readonly children?: ReactNode
}

/** "Today", "Tomorrow" and the like. `resolveQuickDate` turns the choice into a day. */
export function CalendarQuickOptions({ onSelect, testIdFor, children }: QuickOptionsProps) {
  // Four quarters plus the gaps are wider than the row, so at most three of these buttons stand
  // side by side and grow to fill it.
  return (
    <div data-testid="calendar-quick-options" className="flex flex-wrap gap-1.5">
      {QUICK_DATE_OPTIONS.map(({ kind, label }) => (
        <Button
          key={kind}
          variant="secondary"
          size="small"
          className="grow basis-1/4 whitespace-nowrap"
          onClick={() => onSelect(kind)}
          data-testid={testIdFor?.(kind)}
        >
          {label}
        </Button>
      ))}
      {children}
    </div>
  )
}
