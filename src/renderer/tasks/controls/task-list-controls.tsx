/*
 * Draws the filter button, the view button and the row of chips, and decides which of their
 * popovers is open. A single `open` value holds that choice, so opening one closes another without
 * further code. The filter and view popovers are placed against their buttons, whose elements are
 * kept in state. Changes to filters and settings go straight to the `filters` and `view` models,
 * and this component keeps no copy of them. When chips go away, focus moves to the view button,
 * which is there in every state.
 */
import { useState } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { SetFilterChip } from '../../shared/controls/chips'
import { cx } from '../../shared/cx'
import { TaskIcon } from '../common/task-icon'
import { ToolWord } from '../common/tool-word'
import { TaskFilterBuilder } from '../filters/task-filter-builder'
import { TaskFilterButton, TaskFilterChips } from '../filters/task-filter-chips'
import type { TaskFilters } from '../filters/use-task-filters'
import { HiddenStatusesChip } from '../statuses/hidden-statuses-chip'
import { sortFields } from './list-layout'
import { TaskViewPanel } from './task-view-panel'
import type { ListViewModel } from './use-list-view-model'
import { sortedByText, VIEW_COPY, viewButtonLabel } from './view-copy'

/** One is open at a time. `focusId` is the chip that opened the filter builder. */
type OpenPopover = { readonly kind: 'filter'; readonly focusId: string | null } | { readonly kind: 'view' | 'more' }

type TaskListControlsProps = {
  readonly filters: TaskFilters
  readonly view: ListViewModel
  readonly people: readonly TaskPerson[]
}

/** The list's part of the tools row: Filter, View, and a chip for everything that narrows or sorts it. */
export function TaskListControls({ filters, view, people }: TaskListControlsProps) {
  const [open, setOpen] = useState<OpenPopover | null>(null)
  // State and not a ref: setting it renders again, so a popover that waits for its anchor appears
  // once the button is mounted.
  const [filterButton, setFilterButton] = useState<HTMLElement | null>(null)
  const [viewButton, setViewButton] = useState<HTMLElement | null>(null)
  const close = () => setOpen(null)
  // Compares only the kind. With the builder opened from a chip, a click on Filter closes it,
  // though the `focusId` differs. With the view panel open, the same click replaces that panel
  // with the builder.
  const toggle = (popover: OpenPopover) => setOpen(open?.kind === popover.kind ? null : popover)
  // Counts only filters that are ready, so a half-made one doesn't give the chips their wider
  // basis.
  const hasChips = filters.ready.length > 0 || view.layout.sort !== null || view.hiddenStatuses.length > 0
  // A removed chip takes the focused element with it, and keyboard focus would be lost without a
  // new home.
  const focusViewButton = () => viewButton?.focus()

  return (
    <>
      {/* It stays while a place loads, or the row would jump with every change of place. */}
      {(filters.offered || !filters.isKnown) && (
        <TaskFilterButton
          disabled={!filters.isKnown}
          count={filters.ready.length}
          open={open?.kind === 'filter'}
          buttonRef={setFilterButton}
          onClick={() => toggle({ kind: 'filter', focusId: null })}
        />
      )}
      {open?.kind === 'filter' && filterButton && (
        <TaskFilterBuilder
          key={open.focusId}
          anchor={filterButton}
          focusId={open.focusId}
          onClose={close}
          {...{ filters, people }}
        />
      )}

      <Button
        ref={setViewButton}
        variant="quiet"
        size="bar"
        className="relative"
        aria-label={viewButtonLabel(view.changed)}
        aria-haspopup="dialog"
        aria-expanded={open?.kind === 'view'}
        onClick={() => toggle({ kind: 'view' })}
      >
        <TaskIcon name="sliders" />
        <ToolWord>{VIEW_COPY.button}</ToolWord>
        {view.changed && <span className="size-1.5 rounded-full bg-accent" />}
      </Button>
      {open?.kind === 'view' && viewButton && <TaskViewPanel anchor={viewButton} model={view} onClose={close} />}

      {/* In a narrow window the chips take a line of their own. */}
      <div className={cx('flex min-w-0 flex-1', hasChips && 'basis-56')}>
        <TaskFilterChips
          filters={filters}
          onOpenChip={(focusId) => setOpen({ kind: 'filter', focusId })}
          onEmptied={focusViewButton}
          moreOpen={open?.kind === 'more'}
          onMoreOpen={(isOpen) => setOpen(isOpen ? { kind: 'more' } : null)}
          extra={
            <>
              <SortedByChip model={view} onCleared={focusViewButton} />
              <HiddenStatusesChip hidden={view.hiddenStatuses} onShow={view.showStatuses} onEmptied={focusViewButton} />
            </>
          }
        />
      </div>
    </>
  )
}

function SortedByChip({ model, onCleared }: { model: ListViewModel; onCleared: () => void }) {
  const { sort, shown } = model.layout
  if (!sort) return null
  // Falls back to the raw key when the sorted column isn't among the fields on offer, so the chip
  // can still be read and removed.
  const label = sortFields(shown).find(({ key }) => key === sort.field)?.label ?? sort.field
  // The chip disappears once the sort is null, because the component then returns nothing. Focus
  // therefore goes to a button outside it.
  function clear() {
    model.change({ sort: null })
    onCleared()
  }
  return (
    <SetFilterChip removeLabel={VIEW_COPY.clearSort} onRemove={clear}>
      {VIEW_COPY.sortedBy} <b className="font-semibold">{sortedByText(label, sort.dir)}</b>
    </SetFilterChip>
  )
}
