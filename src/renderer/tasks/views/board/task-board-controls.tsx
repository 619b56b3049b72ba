import { type KeyboardEvent, useEffect, useEffectEvent, useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import { TASK_SEARCH_MAX } from '../../../../bridge/tasks/task-search'
import { Button } from '../../../shared/controls/button'
import { SegmentedRadio } from '../../../shared/controls/segmented-radio'
import { cx } from '../../../shared/cx'
import { SearchField } from '../../../shared/fields/search-field'
import { TaskFilterBuilder } from '../../filters/task-filter-builder'
import { TaskFilterChips } from '../../filters/task-filter-chips'
import type { TaskFilters } from '../../filters/use-task-filters'
import { NARROW_COPY } from '../../narrowing/narrow-copy'
import type { NarrowOptions } from '../../narrowing/narrow-options'
import { TaskNarrowControls } from '../../narrowing/task-narrow-controls'
import type { NarrowingControl } from '../../narrowing/use-view-narrowing'
import { BOARD_SEARCH_COPY, BOARD_SETTINGS_COPY, COLUMN_OPTIONS } from './board-copy'
import type { BoardLayoutControl } from './board-layout'
import { BoardSettings } from './board-settings'

const BOARD_SEARCH_REST_MS = 300

type TaskBoardControlsProps = {
  readonly narrowing: NarrowingControl
  readonly options: NarrowOptions
  /** The server takes a narrowing for the board. */
  readonly offered: boolean
  /** The conditions that were set in the list, which filter the board too. */
  readonly filters: TaskFilters
  readonly layout: BoardLayoutControl
  readonly byListOffered: boolean
}

/** The board's part of the tools row. */
export function TaskBoardControls({
  narrowing,
  options,
  offered,
  filters,
  layout,
  byListOffered,
}: TaskBoardControlsProps) {
  return (
    <>
      <BoardSearchBox value={narrowing.narrowing.q} onChange={narrowing.setQuery} offered={offered} />
      <TaskNarrowControls control={narrowing} options={options} offered={offered} />
      {!offered && narrowing.narrows && (
        <p role="status" className="flex items-center gap-2 text-secondary">
          {NARROW_COPY.notAvailable}
          <Button variant="secondary" size="small" onClick={narrowing.clear}>
            {NARROW_COPY.clearAll}
          </Button>
        </p>
      )}
      <ConditionChips filters={filters} people={options.people} />
      <div className="ml-auto flex items-center gap-2">
        {byListOffered && <BoardColumnsSwitch control={layout} />}
        <BoardSettings control={layout} />
      </div>
    </>
  )
}

type BoardSearchBoxProps = { readonly value: string; readonly onChange: (q: string) => void; readonly offered: boolean }

function BoardSearchBox({ value, onChange, offered }: BoardSearchBoxProps) {
  const [text, setText] = useState(value)
  const [lastValue, setLastValue] = useState(value)
  if (value !== lastValue) {
    setLastValue(value)
    setText(value)
  }

  const send = useEffectEvent(onChange)
  useEffect(() => {
    if (text === value) return
    const timer = setTimeout(() => send(text), BOARD_SEARCH_REST_MS)
    return () => clearTimeout(timer)
  }, [text, value])

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Escape' || text === '' || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    setText('')
    onChange('')
  }

  return (
    <SearchField
      label={BOARD_SEARCH_COPY.label}
      placeholder={BOARD_SEARCH_COPY.placeholder}
      spellCheck={false}
      maxLength={TASK_SEARCH_MAX}
      disabled={!offered}
      data-tip={offered ? undefined : BOARD_SEARCH_COPY.off}
      value={text}
      onChange={setText}
      onKeyDown={onKeyDown}
      className="w-28 max-w-52 grow-[9]"
    />
  )
}

/** It also is the row's spacer, and what the builder hangs from. */
function ConditionChips({ filters, people }: { filters: TaskFilters; people: readonly TaskPerson[] }) {
  const [box, setBox] = useState<HTMLElement | null>(null)
  const [editedId, setEditedId] = useState<string | null>(null)
  const [moreOpen, setMoreOpen] = useState(false)
  return (
    <div
      ref={setBox}
      tabIndex={-1}
      className={cx('flex min-w-0 flex-1 outline-hidden', filters.ready.length > 0 && 'basis-40')}
    >
      <TaskFilterChips
        filters={filters}
        onOpenChip={setEditedId}
        onEmptied={() => box?.focus()}
        moreOpen={moreOpen}
        onMoreOpen={setMoreOpen}
      />
      {box && editedId !== null && (
        <TaskFilterBuilder
          key={editedId}
          anchor={box}
          focusId={editedId}
          onClose={() => setEditedId(null)}
          {...{ filters, people }}
        />
      )}
    </div>
  )
}

function BoardColumnsSwitch({ control: { layout, setColumns } }: { control: BoardLayoutControl }) {
  return (
    <>
      <span aria-hidden className="text-muted type-caption">
        {BOARD_SETTINGS_COPY.columns}
      </span>
      <SegmentedRadio
        label={BOARD_SETTINGS_COPY.columnsGroup}
        options={COLUMN_OPTIONS}
        value={layout.columns}
        onChange={setColumns}
      />
    </>
  )
}
