/*
 * Shows a button with the chosen day and, once pressed, a calendar in which a whole day can be
 * picked or cleared, or taken from a shortcut. The calendar stands in a popover of its own layer
 * or in a panel under the button, and is the same element in both. Whatever is chosen in it goes
 * through `pick`, which tells the caller and then closes. The picker's own state is just whether
 * it is open: the day belongs to the caller and comes back through `value`.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../../renderer/shared/controls/button'
import { cx } from '../../renderer/shared/cx'
import { resolveQuickDate } from '../../renderer/shared/dates/date-picking'
import { dateInputToIso, toDateInputValue } from '../../renderer/shared/dates/day-text'
import { useToday } from '../../renderer/shared/dates/local-day'
import { mediumUtcDay } from '../../renderer/shared/dates/utc-day'
import { FLOATING_LOOK } from '../../renderer/shared/overlays/overlay-look'
import { stackOverlay } from '../../renderer/shared/overlays/overlay-stack'
import { CalendarQuickOptions } from '../kit/dates/calendar'
import { DateLabel } from '../kit/dates/date-label'
import { focusCurrentDay, MonthGrid } from '../kit/dates/month-grid'
import { Popover } from '../kit/overlays/anchored-popover'
import { NamedFace } from './attribute-picker'

const DATE_COPY = {
  calendar: (label: string) => `${label} calendar`,
  clear: 'Clear',
  // "Due date" gives "Clear due date". `clearLabel` takes its place when the caller passes one.
  clearLabel: (label: string) => `Clear ${label.toLowerCase()}`,
  today: 'Today',
}
const TRIGGER_CLASS =
  'inline-flex min-h-9 items-center gap-2 rounded-control border border-border bg-surface px-3 text-secondary hover:border-edge any-pointer-coarse:min-h-11'
const PANEL_CLASS = 'w-85'

type DatePickerProps = {
  /** An ISO instant or a day. */
  readonly value: string | null | undefined
  /** Gets the picked day as an instant, or null when it was cleared. */
  readonly onChange: (iso: string | null) => void
  /** In place of `onChange`: gets the picked day as "2025-03-05". */
  readonly onCalendarDayChange?: (day: string | null) => void
  readonly label: string
  readonly icon?: ReactNode
  readonly placeholder?: string
  readonly clearLabel?: string
  readonly triggerTestId?: string
  /**
   * Replaces the default look, and also leaves the wrapper around the button without a box of its
   * own, so that the button is laid out directly in the caller's container.
   */
  readonly triggerClassName?: string
  /** Opens in a popover of its own layer, not under the trigger. */
  readonly anchored?: boolean
  /** "Tomorrow", "Next Monday" and others in place of "Clear" and "Today". */
  readonly quickOptions?: boolean
  /**
   * A null or undefined result falls back to the usual date label.
   */
  readonly renderValue?: (value: string | null | undefined) => ReactNode
  /**
   * Joins the button's accessible name after the label and the day, and is left out while no day
   * is picked.
   */
  readonly triggerNameSuffix?: string
  /**
   * Read at the first render. A later change of it neither opens nor closes the calendar.
   */
  readonly startsOpen?: boolean
}

/** Picks a whole day. */
export function DatePicker(props: DatePickerProps) {
  const { value, label, anchored = false, triggerNameSuffix, startsOpen = false } = props
  const triggerRef = useRef<HTMLButtonElement>(null)
  const gridRef = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(startsOpen)
  // `||` and not `??`, as an empty text must become null too: the button's name, the grid and the
  // disabled state of "Clear" then have one form of "no day" to test.
  const pickedDay = toDateInputValue(value) || null

  // The focused day goes away with the calendar, so the focus is put back on the button, without
  // scrolling the page to it. A press outside the panel doesn't come through here, because the
  // focus should stay where that press put it.
  function close() {
    setOpen(false)
    triggerRef.current?.focus({ preventScroll: true })
  }
  function pick(day: string | null) {
    // One callback hears of the choice, not both. Null, for a cleared day, passes through `&&`
    // unconverted, so `dateInputToIso` gets nothing but real days.
    if (props.onCalendarDayChange) props.onCalendarDayChange(day)
    else props.onChange(day && dateInputToIso(day))
    close()
  }
  const calendar = <Calendar {...props} {...{ pickedDay, gridRef }} onPick={pick} />
  const panel = {
    triggerRef,
    label: DATE_COPY.calendar(label),
    // Must run after the grid is mounted, since `gridRef` is empty until then.
    onReady: () => focusCurrentDay(gridRef.current),
    children: calendar,
  }

  return (
    <span className={cx('relative', props.triggerClassName ? 'contents' : 'inline-flex')}>
      <button
        ref={triggerRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        data-testid={props.triggerTestId}
        onClick={(event) => {
          // Keeps the press from also counting as a click on whatever surrounds the picker, such
          // as a table row.
          event.stopPropagation()
          if (isOpen) close()
          else setOpen(true)
        }}
        className={cx('relative', props.triggerClassName ?? TRIGGER_CLASS)}
      >
        <NamedFace name={pickedDay ? [label, pickedDay, triggerNameSuffix].filter(Boolean).join(', ') : label}>
          {props.icon}
          {props.renderValue?.(value) ?? <DateLabel iso={value} emptyFallback={props.placeholder ?? label} />}
        </NamedFace>
      </button>
      {anchored ? (
        <Popover
          anchorRef={triggerRef}
          open={isOpen}
          onClose={close}
          onReady={panel.onReady}
          align="start"
          ariaLabel={panel.label}
          className={PANEL_CLASS}
        >
          {calendar}
        </Popover>
      ) : (
        isOpen && <PanelUnderTrigger {...panel} onEscape={close} onPressOutside={() => setOpen(false)} />
      )}
    </span>
  )
}

type PanelProps = {
  readonly triggerRef: React.RefObject<HTMLElement | null>
  readonly label: string
  readonly onReady: () => void
  readonly onEscape: () => void
  /** The focus stays where the press puts it. */
  readonly onPressOutside: () => void
  readonly children: ReactNode
}

/**
 * Mounted just while the calendar is open, so mounting and unmounting are what register the panel
 * as an overlay and remove it again.
 */
function PanelUnderTrigger({ triggerRef, label, children, ...handlers }: PanelProps) {
  const panelRef = useRef<HTMLDivElement>(null)
  // The handlers are new functions at each render of the picker. As effect events they can be
  // called in their latest form without being dependencies. As dependencies they would register
  // the panel again at each render and pull the focus back to the current day.
  const onReady = useEffectEvent(handlers.onReady)
  const onPressOutside = useEffectEvent(handlers.onPressOutside)
  const onEscape = useEffectEvent((event: KeyboardEvent) => {
    // Marks the key as used, so that the browser does nothing of its own with Escape after the
    // calendar closes.
    event.preventDefault()
    handlers.onEscape()
  })
  // By the time a layout effect runs, the refs of the panel and of the grid within it are set, and
  // nothing has been painted yet. The day therefore has the focus from the first frame. What
  // `stackOverlay` returns is the cleanup that runs at unmounting.
  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel) return
    onReady()
    return stackOverlay({ panel, anchor: triggerRef.current, capturesEscape: true, onEscape, onPressOutside })
  }, [triggerRef])

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: it keeps its clicks from what lies around it.
    <div
      ref={panelRef}
      role="dialog"
      aria-label={label}
      onClick={(event) => event.stopPropagation()}
      className={cx(FLOATING_LOOK, 'absolute! top-full left-0 mt-1 p-2', PANEL_CLASS)}
    >
      {children}
    </div>
  )
}

type CalendarProps = Pick<DatePickerProps, 'label' | 'clearLabel' | 'quickOptions'> & {
  readonly pickedDay: string | null
  readonly gridRef: React.RefObject<HTMLDivElement | null>
  readonly onPick: (day: string | null) => void
}

/** Mounted anew at each opening, so that it starts from the picked day. */
function Calendar({ label, clearLabel, quickOptions, pickedDay, gridRef, onPick }: CalendarProps) {
  // The grid, the quick options and the "Today" button share this one value, so they can't
  // disagree about the day around midnight.
  const today = useToday()
  return (
    <div className="grid gap-2">
      <MonthGrid
        {...{ pickedDay, today, gridRef, onPick }}
        labelOf={(day) => mediumUtcDay(day) ?? day}
        dayClassName="h-11"
        focusFollowsMonth
      />
      {quickOptions ? (
        <CalendarQuickOptions onSelect={(kind) => onPick(resolveQuickDate(kind, today))} />
      ) : (
        <div className="flex justify-between">
          <Button
            variant="quiet"
            size="small"
            disabled={!pickedDay}
            aria-label={clearLabel ?? DATE_COPY.clearLabel(label)}
            onClick={() => onPick(null)}
          >
            {DATE_COPY.clear}
          </Button>
          <Button variant="quiet" size="small" onClick={() => onPick(today)}>
            {DATE_COPY.today}
          </Button>
        </div>
      )}
    </div>
  )
}
