/*
 * Lets someone search the filterable fields and pick one, either for a new condition or to replace
 * the field of an existing one. The search text is local state and narrows the list on each
 * render; a pick goes straight to the caller, which decides what happens next. Focus starts in the
 * search box, and the down arrow carries it into the menu, which then handles its own keys.
 */
import { type KeyboardEvent, useState } from 'react'
import type { FilterField, FilterFieldType } from '../../../bridge/tasks/task-filter'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { PanelSearch, withLabelContaining } from '../pickers/panel-search'
import { PickerNote } from '../pickers/picker-card'
import { FILTER_COPY } from './filter-copy'
import { FilterMenuItem, FilterMenuList } from './filter-menu'

/**
 * Looked up before the icons by type, so a `status` field gets its own icon where its type might
 * only give `dropdown`. A key not listed here falls back to its type.
 */
const ICONS_BY_KEY = new Map<string, TaskIconName>([
  ['status', 'status'],
  ['assignee', 'person'],
  ['priority', 'flag'],
  ['estimate', 'clock'],
  ['progress', 'progress'],
  ['image', 'image'],
])
const ICONS_BY_TYPE: Readonly<Record<FilterFieldType, TaskIconName>> = {
  enum: 'dropdown',
  date: 'date',
  text: 'text',
  number: 'number',
  presence: 'attach',
  checkbox: 'checkbox',
}

type FilterFieldListProps = {
  readonly fields: readonly FilterField[]
  /** The key of a row's field, while that is being changed. */
  readonly current?: string
  readonly onPick: (field: FilterField) => void
}

export function FilterFieldList({ fields, current, onPick }: FilterFieldListProps) {
  const [search, setSearch] = useState('')
  const matches = withLabelContaining(fields, search)

  function stepIntoMenu(event: KeyboardEvent<HTMLElement>) {
    // While an input method is composing, the arrow keys choose among its suggestions and must not
    // move the focus.
    if (event.nativeEvent.isComposing) return
    // Keys pressed on a menu item bubble up to here as well. Without the input check, each down
    // arrow in the menu would jump back to the first item.
    if (event.key !== 'ArrowDown' || !(event.target instanceof HTMLInputElement)) return
    event.preventDefault()
    // With no match there is no menu, and the focus stays in the search box.
    event.currentTarget.querySelector<HTMLElement>('[role^="menuitem"]')?.focus()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the key comes from the search box.
    <div onKeyDown={stepIntoMenu}>
      <PanelSearch
        label={FILTER_COPY.searchFields}
        placeholder={FILTER_COPY.search}
        value={search}
        onChange={setSearch}
        autoFocus
      />
      {matches.length === 0 ? (
        <PickerNote role="status">{FILTER_COPY.noField}</PickerNote>
      ) : (
        <FilterMenuList label={FILTER_COPY.field}>
          {matches.map((field) => (
            <FilterMenuItem
              key={field.key}
              role={current === undefined ? 'menuitem' : 'menuitemradio'}
              checked={field.key === current}
              leading={<FilterFieldIcon field={field} />}
              onSelect={() => onPick(field)}
            >
              {field.label}
            </FilterMenuItem>
          ))}
        </FilterMenuList>
      )}
    </div>
  )
}

export function FilterFieldIcon({ field }: { field: FilterField }) {
  return <TaskIcon name={ICONS_BY_KEY.get(field.key) ?? ICONS_BY_TYPE[field.type]} className="size-4 text-secondary" />
}
