/*
 * Shows the complete conditions beside the task view: a button with their count, a line of
 * removable chips, and a message for when nothing matches. The chips are measured, and those past
 * the number that fits fold into a menu behind a "+N" button. Removing a chip in the line moves
 * the focus to a neighbour, while removing one in the menu leaves that to the menu's remount.
 * Whether the menu is open is the caller's state, as is the list of conditions.
 */
import { type ReactNode, type Ref, useState } from 'react'
import type { FilterCondition, FilterField } from '../../../bridge/tasks/task-filter'
import { Button } from '../../shared/controls/button'
import { FilterChip, SetFilterChip } from '../../shared/controls/chips'
import { cx } from '../../shared/cx'
import { TaskIcon } from '../common/task-icon'
import { ToolWord } from '../common/tool-word'
import { PickerCard } from '../pickers/picker-card'
import { useFocusLater } from '../pickers/use-focus-later'
import { filterChipText } from './condition-rules'
import { FILTER_COPY, filterButtonLabel, moreFiltersLabel, removeChipLabel } from './filter-copy'
import { FilterMenuItem, FilterMenuList } from './filter-menu'
import { useChipFit } from './use-chip-fit'

type TaskFilterButtonProps = {
  /** Of complete conditions. */
  readonly count: number
  readonly open: boolean
  readonly disabled?: boolean
  readonly buttonRef: Ref<HTMLButtonElement>
  readonly onClick: () => void
}

/**
 * At zero the number is left out of both the button and its label; at 2 the label reads "Filter, 2
 * set".
 */
export function TaskFilterButton({ count, open, disabled, buttonRef, onClick }: TaskFilterButtonProps) {
  return (
    <Button
      ref={buttonRef}
      variant="quiet"
      size="bar"
      className="relative"
      aria-label={filterButtonLabel(count)}
      aria-haspopup="dialog"
      aria-expanded={open}
      disabled={disabled}
      onClick={onClick}
    >
      <TaskIcon name="filter" />
      <ToolWord>{FILTER_COPY.button}</ToolWord> {count > 0 && <span className="text-accent tabular-nums">{count}</span>}
    </Button>
  )
}

type TaskFilterChipsProps = {
  readonly filters: {
    /** The complete conditions. */
    readonly ready: readonly {
      /**
       * The id, not the field, names a chip to the callbacks, so two conditions on one field stay
       * apart.
       */
      readonly condition: FilterCondition & { readonly id: string }
      readonly field: FilterField
    }[]
    readonly remove: (conditionId: string) => void
  }
  readonly onOpenChip: (conditionId: string) => void
  /** The last chip on show was removed, and the focus needs another place. */
  readonly onEmptied: () => void
  /** Further chips, after those of the conditions. */
  readonly extra?: ReactNode
  /**
   * Held by the caller, which must pass the new value back after `onMoreOpen` for the menu to open
   * or close.
   */
  readonly moreOpen: boolean
  readonly onMoreOpen: (open: boolean) => void
}

/** One line of chips, which takes the room that its row has left. Those that don't fit fold behind a button. */
export function TaskFilterChips({ filters, onOpenChip, onEmptied, extra, moreOpen, onMoreOpen }: TaskFilterChipsProps) {
  // Built once per render, so the line and the folded menu share the same texts and order.
  const chips = filters.ready.map(({ condition, field }) => ({
    id: condition.id,
    text: filterChipText(condition, field),
  }))
  // A string compares by content, unlike the `chips` array, which is new on each render. It
  // changes when a chip is added, removed or reworded, which may all change the widths.
  const { boxRef, shown } = useChipFit(JSON.stringify(chips), chips.length)
  const { focusLater } = useFocusLater(boxRef)
  // State and not a ref, because the menu card needs the element as its anchor: setting it renders
  // again once the button exists. When the button goes it turns null, and the card goes with it.
  const [moreButton, setMoreButton] = useState<HTMLElement | null>(null)
  const folded = chips.slice(shown)

  function remove(id: string, index: number) {
    // The next chip if it is on show, otherwise the one before. With 3 shown, removing index 1
    // picks index 2, and removing index 2 picks index 1. A folded chip is inert and can't take the
    // focus, so it is never picked.
    const neighbour = chips[index + 1 < shown ? index + 1 : index - 1]
    filters.remove(id)
    // The last button in a chip is the one that removes it, so pressing Enter again removes the
    // next chip.
    if (neighbour) focusLater(`[data-chip="${neighbour.id}"] button:last-of-type`)
    else onEmptied()
  }
  function removeFolded(id: string) {
    // The "+N" button disappears with the last folded chip, so the caller's open state is reset.
    // Left true, the menu would open by itself the next time a chip folds.
    if (folded.length === 1) onMoreOpen(false)
    filters.remove(id)
  }

  return (
    <div ref={boxRef} className="relative flex min-w-0 flex-1 items-center gap-1.5 overflow-x-clip">
      {chips.length > 0 && (
        <ul aria-label={FILTER_COPY.chips} className={cx('flex shrink-0 gap-1.5', shown === 0 && 'absolute')}>
          {chips.map(({ id, text }, index) => (
            // A folded chip is still laid out, so that its width is known.
            <li
              key={id}
              data-chip={id}
              {...(index >= shown && { 'aria-hidden': true, inert: true })}
              className={cx('flex w-max max-w-64', index >= shown && 'invisible absolute')}
            >
              <SetFilterChip
                onOpen={() => onOpenChip(id)}
                removeLabel={removeChipLabel(text)}
                onRemove={() => remove(id, index)}
              >
                {text}
              </SetFilterChip>
            </li>
          ))}
        </ul>
      )}
      <div data-chips-extra className="flex min-w-0 gap-1.5 overflow-x-clip empty:hidden *:shrink-0">
        {extra}
      </div>
      {folded.length > 0 && (
        <FilterChip
          ref={setMoreButton}
          data-chips-more
          aria-label={moreFiltersLabel(folded.length)}
          aria-haspopup="dialog"
          aria-expanded={moreOpen}
          onClick={() => onMoreOpen(!moreOpen)}
          className="shrink-0"
        >
          +{folded.length}
        </FilterChip>
      )}
      {moreOpen && moreButton && (
        <PickerCard anchor={moreButton} label={FILTER_COPY.moreMenu} onClose={() => onMoreOpen(false)}>
          {/* The key hands the focus on when the focused item goes. */}
          <FilterMenuList key={folded.length} label={FILTER_COPY.moreMenu} autoFocusFirst>
            {folded.map(({ id, text }) => (
              <FilterMenuItem
                key={id}
                leading={<TaskIcon name="close" className="size-3.5 text-secondary" />}
                onSelect={() => removeFolded(id)}
              >
                <span className="sr-only">{removeChipLabel('')}</span>
                {text}
              </FilterMenuItem>
            ))}
          </FilterMenuList>
        </PickerCard>
      )}
    </div>
  )
}

/** It stays in view when the view scrolls sideways. */
export function TasksNoMatch({ onClear }: { onClear: () => void }) {
  return (
    <div className="sticky left-0 grid justify-items-center gap-3 px-4 py-12 text-center">
      <p role="status" className="text-secondary">
        {FILTER_COPY.noMatch}
      </p>
      <Button variant="secondary" size="bar" onClick={onClear}>
        {FILTER_COPY.clearFilters}
      </Button>
    </div>
  )
}
