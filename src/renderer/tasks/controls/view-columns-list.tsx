/*
 * Draws the list of columns with a search box on top, a grip for moving each row and a switch for
 * showing it. Only the search text and the last spoken message are kept here: order and visibility
 * come in as props, and changes go out through onToggle and onReorder. A drag and an arrow key end
 * in the same call, which passes the whole new order of keys. The kit announces a drag, while a
 * move by key is read out by the live region below the list.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { arrayMove, SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { type KeyboardEvent, useState } from 'react'
import { heldBack } from '../../shared/controls/held-back'
import { cx } from '../../shared/cx'
import { onlyUpAndDown } from '../../shared/layout/only-up-and-down'
import { TaskIcon } from '../common/task-icon'
import { PanelSearch, withLabelContaining } from '../pickers/panel-search'
import { PickerNote } from '../pickers/picker-card'
import { CutText } from '../pickers/picker-list'
import type { ListColumn } from './list-columns'
import { columnMovedText, moveColumnLabel, showColumnLabel, VIEW_COPY } from './view-copy'

/**
 * The pointer has to travel this far before a drag begins, so a plain click on the grip, or a
 * slight slip during it, moves nothing.
 */
const DRAG_STARTS_AFTER_PX = 4

type ViewColumnsListProps = {
  readonly all: readonly ListColumn[]
  readonly shown: readonly ListColumn[]
  readonly onToggle: (key: string, visible: boolean) => void
  /** With the keys of all columns. */
  readonly onReorder: (order: readonly string[]) => void
}

/** Shows, hides and reorders columns. While a search narrows the list, its rows can't be moved. */
export function ViewColumnsList({ all, shown, onToggle, onReorder }: ViewColumnsListProps) {
  const [search, setSearch] = useState('')
  // Set after a move by key alone. The kit takes no part in such a move and so announces nothing.
  const [spoken, setSpoken] = useState('')
  const matches = withLabelContaining(all, search)
  // Taken from all columns, hidden ones included, so a new order never loses a key and a place is
  // counted over the full list.
  const keys = all.map(({ key }) => key)
  const sensors = useSensors(useSensor(PointerSensor, { activationConstraint: { distance: DRAG_STARTS_AFTER_PX } }))

  function onDragEnd({ active, over }: DragEndEvent) {
    // Without a target, or back on its own row, the order is as it was and nothing is reported.
    if (!over || over.id === active.id) return
    // The row takes the index of the row it is dropped on: with a, b, c, d, dropping a on c gives
    // b, c, a, d.
    onReorder(arrayMove(keys, keys.indexOf(String(active.id)), keys.indexOf(String(over.id))))
  }

  // Not the kit's keyboard sensor: it listens on the document, which the keys pressed in an overlay never reach.
  function moveByKey({ key, label }: ListColumn, step: number) {
    const from = keys.indexOf(key)
    // Stops at both ends. For the first row, step -1 looks up index -1 and finds nothing. Without
    // this check arrayMove would count a negative index from the end and send the first row to the
    // bottom.
    if (keys[from + step] === undefined) return
    onReorder(arrayMove(keys, from, from + step))
    // Places are spoken from 1: the row at index 2 of 5, moved up, is now column 2 of 5 (2 - 1 +
    // 1).
    setSpoken(columnMovedText(label, from + step + 1, keys.length))
  }

  return (
    <>
      <PanelSearch label={VIEW_COPY.searchColumns} placeholder={VIEW_COPY.search} value={search} onChange={setSearch} />
      {matches.length === 0 ? (
        <PickerNote role="status">{VIEW_COPY.noColumn}</PickerNote>
      ) : (
        <DndContext
          sensors={sensors}
          modifiers={[onlyUpAndDown]}
          collisionDetection={closestCenter}
          onDragEnd={onDragEnd}
          accessibility={{
            announcements: announcementsOf(all),
            screenReaderInstructions: { draggable: VIEW_COPY.moveHelp },
          }}
        >
          <SortableContext items={keys} strategy={verticalListSortingStrategy}>
            <ul aria-label={VIEW_COPY.columns} className="overflow-clip py-1">
              {matches.map((column) => {
                // Compared by object and not by key, so `shown` must hold the same column objects
                // as the rows. A copy with an equal key would count as hidden.
                const visible = shown.includes(column)
                // Only a visible row can be locked. The hidden ones can still be switched on, and
                // as soon as a second column is shown the lock is gone.
                return (
                  <ColumnRow
                    key={column.key}
                    column={column}
                    visible={visible}
                    locked={visible && shown.length === 1}
                    hasGrip={search.trim() === ''}
                    onToggle={() => onToggle(column.key, !visible)}
                    onMove={(step) => moveByKey(column, step)}
                  />
                )
              })}
            </ul>
          </SortableContext>
        </DndContext>
      )}
      <span aria-live="polite" className="sr-only">
        {spoken}
      </span>
    </>
  )
}

type ColumnRowProps = {
  readonly column: ListColumn
  readonly visible: boolean
  /** It is the only one shown. */
  readonly locked: boolean
  /**
   * False while a search narrows the list: neighbours may be left out then, so one step on screen
   * need not be one step in the full order.
   */
  readonly hasGrip: boolean
  readonly onToggle: () => void
  /**
   * Takes -1 for one place up and 1 for one place down.
   */
  readonly onMove: (step: number) => void
}

function ColumnRow({ column: { key, label, icon }, visible, locked, hasGrip, onToggle, onMove }: ColumnRowProps) {
  // The whole row is what moves, but the kit's listeners sit on the grip alone, so pressing the
  // switch or the label starts no drag.
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, transform, transition, isDragging } = useSortable({
    id: key,
    disabled: !hasGrip,
  })

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    // Escape cancels a drag, and must not close the panel as well.
    if (isDragging && event.key === 'Escape') event.preventDefault()
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    // Keeps the arrow keys from scrolling the list as well.
    event.preventDefault()
    onMove(event.key === 'ArrowUp' ? -1 : 1)
    // Looked up now because the event's currentTarget is no longer set when the frame callback
    // runs.
    const row = event.currentTarget.closest('li')
    // Waits for the next frame, so that the row is measured in its new place. A row that is
    // already in view stays where it is.
    requestAnimationFrame(() => row?.scrollIntoView({ block: 'nearest' }))
  }

  // Only the shift of the kit's transform is used, not its scale, so a dragged row isn't stretched
  // to the size of the one it passes.
  return (
    <li
      ref={setNodeRef}
      style={{ transform: CSS.Translate.toString(transform), transition }}
      className={cx(
        'relative flex scroll-mt-10 scroll-mb-14 items-center gap-2 px-2 py-0.5',
        !visible && 'text-muted',
        isDragging && 'z-10 opacity-60',
      )}
    >
      {hasGrip ? (
        <button
          ref={setActivatorNodeRef}
          type="button"
          aria-label={moveColumnLabel(label)}
          {...attributes}
          {...listeners}
          onKeyDown={onKeyDown}
          className="grid h-7 w-5 shrink-0 cursor-grab touch-none place-items-center rounded-control text-muted -outline-offset-2 hover:text-primary"
        >
          <TaskIcon name="grip" className="size-3.5" />
        </button>
      ) : (
        <span className="w-5 shrink-0" />
      )}
      <TaskIcon name={icon} className={cx('size-4', visible && 'text-secondary')} />
      <CutText className="grow">{label}</CutText>
      <button
        type="button"
        role="switch"
        aria-checked={visible}
        aria-label={showColumnLabel(label)}
        onClick={onToggle}
        {...heldBack(locked ? VIEW_COPY.lastColumn : null)}
        className="touch-target grid size-7 shrink-0 place-items-center rounded-control -outline-offset-2 usable:hover:bg-hover unusable:cursor-not-allowed unusable:opacity-50"
      >
        <TaskIcon name={visible ? 'eye' : 'eyeOff'} className={cx('size-4', visible && 'text-secondary')} />
      </button>
    </li>
  )
}

/** The kit's own announcements would read out the keys of custom fields. */
function announcementsOf(all: readonly ListColumn[]): Announcements {
  const indexOf = (id: string | number) => all.findIndex(({ key }) => key === id)
  // `at` falls back to the row's own id when it is left out or undefined, as it is when a drag is
  // over nothing. The text then names the place the row already has.
  const placeText = (id: string | number, at = id) =>
    columnMovedText(all[indexOf(id)]?.label ?? '', indexOf(at) + 1, all.length)
  return {
    onDragStart: ({ active }) => placeText(active.id),
    // The place is that of the row underneath: the first of five rows held over the third reads as
    // column 3 of 5.
    onDragOver: ({ active, over }) => placeText(active.id, over?.id),
    onDragEnd: ({ active, over }) => placeText(active.id, over?.id),
    onDragCancel: ({ active }) => placeText(active.id),
  }
}
