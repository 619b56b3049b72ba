/*
 * Lets a person choose the field to sort by and the direction. The field button opens a searchable
 * list under its row, and the direction can be changed only once there is a sort. Whether the list
 * is open is kept here, but the sort belongs to the caller: a choice goes out through onSort and
 * comes back as a prop.
 */
import { useId, useRef, useState } from 'react'
import { moveRadioSelection, SegmentedRadio } from '../../shared/controls/segmented-radio'
import { cx } from '../../shared/cx'
import { MENU_ROW_LOOK } from '../../shared/overlays/overlay-look'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel } from '../common/task-labels'
import { PanelSearch, withLabelContaining } from '../pickers/panel-search'
import { PickerNote } from '../pickers/picker-card'
import { CutText } from '../pickers/picker-list'
import type { ListSort, SortField } from './list-layout'
import { DIRECTION_LABELS, VIEW_COPY } from './view-copy'
import { ViewRow } from './view-row'

/** No field has this key. */
const NO_SORT = { value: '*none', label: VIEW_COPY.none }

/**
 * Both directions share one arrow, turned around for desc. As the label is only an icon, `name`
 * carries the words.
 */
const DIRECTIONS = (['asc', 'desc'] as const).map((value) => ({
  value,
  name: DIRECTION_LABELS[value],
  label: <TaskIcon name="arrowUp" className={cx('size-3.5', value === 'desc' && 'rotate-180')} />,
}))

type ViewSortProps = {
  readonly fields: readonly SortField[]
  /**
   * Null means that nothing is sorted, and onSort takes null to clear the sort.
   */
  readonly sort: ListSort | null
  readonly onSort: (sort: ListSort | null) => void
}

export function ViewSort({ fields, sort, onSort }: ViewSortProps) {
  const listId = useId()
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // Shows None without a sort, and also when the sort's field isn't among `fields`.
  const label = fields.find(({ key }) => key === sort?.field)?.label ?? VIEW_COPY.none

  // Closing removes the list together with the focused element in it, so the focus goes back to
  // the button and isn't lost.
  function close() {
    setOpen(false)
    buttonRef.current?.focus()
  }

  return (
    <>
      <ViewRow label={VIEW_COPY.sort}>
        <button
          ref={buttonRef}
          type="button"
          aria-label={fieldLabel(VIEW_COPY.sortBy, label)}
          aria-expanded={isOpen}
          aria-controls={isOpen ? listId : undefined}
          onClick={() => setOpen(!isOpen)}
          className="flex min-h-7 min-w-0 grow items-center justify-between gap-2 rounded-control border border-border bg-surface pr-2 pl-3 transition-colors duration-80 type-caption hover:bg-hover any-pointer-coarse:min-h-11"
        >
          <CutText>{label}</CutText>
          <TaskIcon name="caret" className="size-3.5 text-secondary" />
        </button>
        <SegmentedRadio
          label={VIEW_COPY.direction}
          options={DIRECTIONS}
          value={sort?.dir ?? 'asc'}
          onChange={(dir) => sort && onSort({ ...sort, dir })}
          disabledReason={sort ? null : VIEW_COPY.noSortYet}
        />
      </ViewRow>
      {isOpen && <SortChoices id={listId} {...{ fields, sort, onSort }} onDone={close} />}
    </>
  )
}

/** The arrow keys pick as they move. A click picks and closes. */
function SortChoices({ id, fields, sort, onSort, onDone }: ViewSortProps & { id: string; onDone: () => void }) {
  // The list is mounted anew each time it opens, so a search starts out empty.
  const [search, setSearch] = useState('')
  // None comes first, and stays only while the search is the beginning of its label: "no" keeps
  // it, "one" drops it. An empty search keeps it, too.
  const choices = [
    ...(NO_SORT.label.toLowerCase().startsWith(search.trim().toLowerCase()) ? [NO_SORT] : []),
    ...withLabelContaining(fields, search).map(({ key, label }) => ({ value: key, label })),
  ]
  const picked = sort?.field ?? NO_SORT.value
  // Exactly one radio can be reached with Tab. When the search has filtered out the picked one,
  // the first match takes over, or the group couldn't be entered by keyboard.
  const tabStop = choices.find(({ value }) => value === picked) ?? choices[0]
  // A new field keeps the direction: from priority, desc, picking title gives title, desc. Coming
  // from None it starts with asc, because clearing the sort drops its direction as well.
  const pick = (value: string) => onSort(value === NO_SORT.value ? null : { field: value, dir: sort?.dir ?? 'asc' })

  return (
    <div id={id} className="overflow-clip rounded-card border border-border">
      <PanelSearch
        label={VIEW_COPY.searchFields}
        placeholder={VIEW_COPY.search}
        value={search}
        onChange={setSearch}
        autoFocus
      />
      {choices.length === 0 ? (
        <PickerNote role="status">{VIEW_COPY.noField}</PickerNote>
      ) : (
        <div
          role="radiogroup"
          aria-label={VIEW_COPY.sortBy}
          onKeyDown={(event) => moveRadioSelection(event, choices, picked, pick)}
          className="max-h-44 overflow-y-auto py-1"
        >
          {choices.map((choice) => (
            // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
            <button
              key={choice.value}
              type="button"
              role="radio"
              aria-checked={choice.value === picked}
              data-radio-value={choice.value}
              tabIndex={choice === tabStop ? 0 : -1}
              onClick={() => {
                // Only a click goes on to close the list. The arrow keys call `pick` alone, so it
                // stays open while they move through the choices.
                pick(choice.value)
                onDone()
              }}
              className={cx(MENU_ROW_LOOK, 'items-center gap-2 py-1.5')}
            >
              <CutText className="grow">{choice.label}</CutText>
              {choice.value === picked && <TaskIcon name="check" className="size-4 text-accent" />}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
