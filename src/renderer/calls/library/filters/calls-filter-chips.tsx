/*
 * Shows the filters that are set as chips, with a button to clear them all once there are two or
 * more. A removal stores a focus position in a ref and gives a new filters object to onChange.
 * When the parent renders with the new filters, the layout effect reads that position and moves
 * the focus.
 */
import { useLayoutEffect, useRef } from 'react'
import { Button } from '../../../shared/controls/button'
import { SetFilterChip } from '../../../shared/controls/chips'
import { CALLS_FILTER_OPEN_ID, CALLS_FILTER_PANEL_COPY } from './calls-filter-control'
import { CallsFilterIcon } from './calls-filter-icon'
import { type CallsFilters, FILTER_GROUP_ORDER, NO_FILTERS } from './calls-filters'
import { type FilterSource, filterValueLabel } from './filter-groups'

type CallsFilterChipsProps = {
  filters: CallsFilters
  source: FilterSource
  onChange: (filters: CallsFilters) => void
}

/** The active filters, each with a remove button. */
export function CallsFilterChips({ filters, source, onChange }: CallsFilterChipsProps) {
  const listRef = useRef<HTMLUListElement>(null)
  // The chip position that should get the focus after the next render, or null if no move is due.
  // It is a ref because setting it needs no render.
  const focusPlace = useRef<number | null>(null)
  // The empty array makes flatMap drop a filter that isn't set, so the positions count visible
  // chips only.
  const chips = FILTER_GROUP_ORDER.flatMap((key) => {
    const value = filters[key]
    return value === null ? [] : { key, label: filterValueLabel(key, value, source) }
  })

  // The pressed remove button is gone: focus moves to the next one.
  useLayoutEffect(() => {
    // The effect has no dependency list and runs after each render; this test keeps it from taking
    // the focus when nothing was removed.
    if (focusPlace.current === null) return
    // With three chips, removing the one at place 1 moves the third to place 1, and it gets the
    // focus. Removing the last one, or clearing all, finds no chip at the place, so the button
    // that opens the panel gets it.
    const next = listRef.current?.children[focusPlace.current]?.querySelector('button')
    const fallback = document.getElementById(CALLS_FILTER_OPEN_ID)
    ;(next ?? fallback)?.focus()
    focusPlace.current = null
  })

  function change(next: CallsFilters, place: number) {
    // Set before onChange, so that the position is ready when the resulting render reaches the
    // effect.
    focusPlace.current = place
    onChange(next)
  }

  // Stands below the hooks. The effect also runs after a render without chips, and the focus then
  // goes to the button that opens the panel.
  if (chips.length === 0) return null
  return (
    <div className="flex flex-wrap items-center gap-2 pt-4">
      <ul ref={listRef} aria-label={CALLS_FILTER_PANEL_COPY.chipsLabel} className="contents">
        {chips.map(({ key, label }, place) => (
          <li key={key} className="min-w-0 max-w-60">
            <SetFilterChip
              icon={<CallsFilterIcon name={key} />}
              removeLabel={CALLS_FILTER_PANEL_COPY.remove(label)}
              onRemove={() => change({ ...filters, [key]: null }, place)}
            >
              {label}
            </SetFilterChip>
          </li>
        ))}
      </ul>
      {chips.length > 1 && (
        <Button variant="quiet" size="small" onClick={() => change(NO_FILTERS, chips.length)}>
          {CALLS_FILTER_PANEL_COPY.clear}
        </Button>
      )}
    </div>
  )
}
