/*
 * Draws a search box whose text is held by its caller, and offers the filter that narrows labelled
 * items by such a text. The box doesn't filter anything itself: the caller passes the text on.
 */
import { useLayoutEffect, useRef } from 'react'
import { matches, searchKey } from '../../shared/search-text'
import { TaskIcon } from '../common/task-icon'
import { SEARCH_INPUT_CLASS, SEARCH_ROW_CLASS } from './picker-list'

type PanelSearchProps = {
  readonly label: string
  readonly placeholder?: string
  readonly value: string
  readonly onChange: (text: string) => void
  /** Only the first render counts. */
  readonly autoFocus?: boolean
}

/** The search box with which a filter or view panel narrows its own list. */
export function PanelSearch({ label, placeholder = label, value, onChange, autoFocus = false }: PanelSearchProps) {
  const ref = useRef<HTMLInputElement>(null)
  // Holds the value from the first render, so a later change of the prop can't pull the focus into
  // the box.
  const takesFocus = useRef(autoFocus)
  // Runs before the browser paints, and without scrolling the page to the box.
  useLayoutEffect(() => {
    if (takesFocus.current) ref.current?.focus({ preventScroll: true })
  }, [])
  return (
    <label className={SEARCH_ROW_CLASS}>
      <TaskIcon name="search" className="size-4 text-secondary" />
      <span className="sr-only">{label}</span>
      <input
        ref={ref}
        type="search"
        autoComplete="off"
        spellCheck={false}
        placeholder={placeholder}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        className={`${SEARCH_INPUT_CLASS} [&::-webkit-search-cancel-button]:hidden`}
      />
    </label>
  )
}

/**
 * Keeps the order of the items and returns a new array. The search text is prepared once, not per
 * item.
 */
export function withLabelContaining<Item extends { readonly label: string }>(items: readonly Item[], search: string) {
  const wanted = searchKey(search)
  return items.filter(({ label }) => matches(wanted, label))
}
