/*
 * Shows the month of the board as a pill and opens a menu of the other months. Everything but the
 * open state of the menu belongs to `pill`, and a selected month goes straight to its `choose`.
 * There are two separate buttons: an inert one that explains itself while a `disabledReason`
 * stands, and the one that opens the menu. In both, `busy` is only announced, while `loading` also
 * draws a spinner.
 */
import { useRef, useState } from 'react'
import { CHOICE_PILL_CLASS } from '../../../../../renderer/shared/controls/chips'
import { cx } from '../../../../../renderer/shared/cx'
import { CallIcon } from '../../../../../renderer/shared/icons/call-icon'
import { FoundationSpinner } from '../../../../kit/controls/foundation-spinner'
import { Menu, MenuItem } from '../../../../kit/overlays/menu'
import { monthLabel } from '../../../contract/board-days'
import { EditTip, inertProps } from '../../controls/read-only-controls'
import { LEADERSHIP_BOARD_MONTH_UNSAVED_TOOLTIP, type MonthPill as MonthPillState } from '../../months/board-month'

const LEADERSHIP_BOARD_MONTH_MENU_LABEL = 'Month of the board'
const LEADERSHIP_BOARD_WHOLE_MONTHS = 'Whole months'

/** Picks the month that the whole board shows. */
export function MonthPill({ pill }: { readonly pill: MonthPillState }) {
  const { label, months, selected, busy, loading, disabledReason, choose } = pill
  const [isOpen, setOpen] = useState(false)
  const ref = useRef<HTMLButtonElement>(null)
  // Closes the menu during the render as soon as choosing is held. Without this the menu would
  // spring open again when the reason goes away. The next render finds it closed, so this runs
  // once.
  if (isOpen && disabledReason !== null) setOpen(false)
  // Only null makes the pill usable. The inert button has no ref and no click handler, but keeps
  // its menu role and a false `aria-expanded`, so it is still announced as the same control.
  if (disabledReason !== null) {
    return (
      <EditTip tip={disabledReason}>
        <button
          type="button"
          aria-haspopup="menu"
          aria-expanded={false}
          {...inertProps(disabledReason)}
          aria-busy={busy}
          // The month stays readable: it says what the whole board shows.
          className={cx(CHOICE_PILL_CLASS, 'opacity-100!')}
        >
          {label}
          {loading && <FoundationSpinner size="xs" />}
          {/* While the pill only waits, it keeps its width: nothing beside it may move. */}
          {!loading && disabledReason !== LEADERSHIP_BOARD_MONTH_UNSAVED_TOOLTIP && <span className="size-3" />}
        </button>
      </EditTip>
    )
  }
  // The spinner takes the place of the chevron instead of standing beside it. The menu doesn't
  // compare the pick with the selected month: `choose` gets it either way.
  return (
    <>
      <button
        ref={ref}
        type="button"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-busy={busy}
        onClick={() => setOpen(!isOpen)}
        className={CHOICE_PILL_CLASS}
      >
        {label}
        {loading ? <FoundationSpinner size="xs" /> : <CallIcon name="chevronDown" />}
      </button>
      <Menu
        anchorRef={ref}
        open={isOpen}
        onClose={() => setOpen(false)}
        ariaLabel={LEADERSHIP_BOARD_MONTH_MENU_LABEL}
        hugContent="narrow"
        maxHeight={320}
        className="overflow-y-auto"
      >
        <div role="none" className="px-3 py-1 text-muted type-caption">
          {LEADERSHIP_BOARD_WHOLE_MONTHS}
        </div>
        {months.map((month) => (
          <MenuItem
            key={month}
            role="menuitemradio"
            checked={month === selected}
            showLeadingCheck
            onSelect={() => choose(month)}
          >
            {monthLabel(month)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
