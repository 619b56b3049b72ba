/*
 * Edits the rows of a status draft: they can be sorted by pointer or arrow keys, renamed,
 * coloured, deleted and added. The caller owns the rows; each action hands it a new array through
 * `onArrange` or `onEdit`, and the list redraws from what comes back. Held here are only the row
 * with open colours, a counter for new ids and the row that a keyboard drag aims at. After an add,
 * a delete or a colour choice the focus is placed by CSS selectors, so these must change along
 * with the markup.
 */
import {
  type Announcements,
  closestCenter,
  DndContext,
  type DragEndEvent,
  type KeyboardCoordinateGetter,
  type UniqueIdentifier,
} from '@dnd-kit/core'
import { arrayMove, SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { CSS } from '@dnd-kit/utilities'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { TaskStatus } from '../../../bridge/tasks/task'
import { STATUS_NAME_MAX } from '../../../bridge/tasks/task-bulk'
import type { StatusColor } from '../../../bridge/tasks/task-colors'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { revealTarget, useDragSensors } from '../../shared/drag/use-drag-sensors'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { onlyUpAndDown } from '../../shared/layout/only-up-and-down'
import { StatusColorRadios } from '../../shared/tasks/status-color-radios'
import { STATUS_COLOR_FILL, STATUS_COLOR_NAMES } from '../../shared/tasks/status-colors'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel } from '../common/task-labels'
import { ROW_DRAG_COPY } from '../drag/drag-copy'
import { useFocusLater } from '../pickers/use-focus-later'
import { TONE_FILL } from '../structure/place-marks'
import { STATUS_EDIT_COPY } from './status-copy'

const DRAG_STARTS_AFTER_PX = 4
/**
 * Offsets into the rows. Another key gives undefined, and `step` then leaves it alone.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }

/** `was` is null for a row that was added. A null `color` keeps the status's present one. */
export type StatusDraftRow = {
  readonly uid: string
  readonly was: TaskStatus | null
  readonly label: string
  readonly color: StatusColor | null
}

/**
 * For labels and announcements only. The draft keeps its blank name, which the dialog refuses on
 * saving.
 */
export const nameOf = ({ label }: StatusDraftRow) => (label.trim() === '' ? STATUS_EDIT_COPY.newStatus : label)

type StatusRowsProps = {
  readonly rows: readonly StatusDraftRow[]
  /** Rows were moved, or one was added. */
  readonly onArrange: (rows: readonly StatusDraftRow[]) => void
  /** A row was renamed, coloured or deleted. */
  readonly onEdit: (rows: readonly StatusDraftRow[]) => void
}

export function StatusRows({ rows, onArrange, onEdit }: StatusRowsProps) {
  const [coloringUid, setColoringUid] = useState<string | null>(null)
  // Only ever rises, so adding, deleting and adding again gives 'new-1' and then 'new-2'. A reused
  // id would let React and the drag kit take the new row for the old one.
  const addedCount = useRef(0)
  // The row that the last arrow key aimed at. It stays null during a pointer drag.
  const keyTarget = useRef<UniqueIdentifier | null>(null)
  const { ref, focusLater } = useFocusLater()
  const indexOf = (uid: UniqueIdentifier) => rows.findIndex((row) => row.uid === uid)

  // Moves a keyboard drag by whole rows, counting from the last target and not from where the kit
  // thinks the row is. With rows a, b, c and a in hand, two quick presses of ArrowDown aim at b
  // and then at c; counted from `active`, the second would aim at b again.
  const step: KeyboardCoordinateGetter = (event, { active, context, currentCoordinates: { x } }) => {
    const by = KEY_STEPS[event.code]
    if (!by) return
    // The arrow keys would otherwise scroll the list as well.
    event.preventDefault()
    // Past either end this is undefined, as `rows[-1]` is, and the return below keeps the old
    // target.
    const next = rows[indexOf(keyTarget.current ?? active) + by]
    const box = next && revealTarget(context, next.uid)
    if (!next || !box) return
    keyTarget.current = next.uid
    return { x, y: box.top }
  }
  const { sensors } = useDragSensors(step, DRAG_STARTS_AFTER_PX)

  function onDragStart() {
    // A target left from an earlier drag would make the first key count from the wrong row.
    keyTarget.current = null
    // The open colours make their row taller than the others, so they close before the sorting
    // begins.
    setColoringUid(null)
  }
  function onDragEnd({ active, collisions }: DragEndEvent) {
    // The first collision is the row with the nearest centre. It is read in place of `over`, which
    // can lag after quick keys. Moving index 0 to 2 turns a, b, c into b, c, a; without a
    // collision the order stays.
    const overUid = collisions?.[0]?.id
    if (overUid !== undefined) onArrange(arrayMove([...rows], indexOf(active.id), indexOf(overUid)))
  }
  function add() {
    // There is no present colour to keep, so the row names one outright instead of null.
    const row: StatusDraftRow = {
      uid: `new-${++addedCount.current}`,
      was: null,
      label: STATUS_EDIT_COPY.newStatus,
      color: 'default',
    }
    // The new row must be in the DOM before the query below. Without the flush, `li:last-child`
    // would still be the row before it, and that one would get the focus.
    flushSync(() => onArrange([...rows, row]))
    const input = ref.current?.querySelector<HTMLInputElement>('li:last-child input')
    input?.focus()
    // Typing then replaces the preset name.
    input?.select()
  }
  function remove(index: number) {
    onEdit(rows.toSpliced(index, 1))
    // The row that moves up takes the deleted one's place, and `nth-child` counts from 1: deleting
    // index 1 of three rows aims at the second item, formerly the third. After the last row goes,
    // only the Add button matches.
    focusLater(`li:nth-child(${index + 1}) [data-delete], [data-add]`)
  }
  function pickColor(row: StatusDraftRow, index: number, color: StatusColor) {
    onEdit(rows.with(index, { ...row, color }))
    setColoringUid(null)
    // The picked radio disappears with the open choice, so the focus goes back to the swatch
    // button, the one with `aria-expanded`.
    focusLater(`li:nth-child(${index + 1}) [aria-expanded]`)
  }

  return (
    <div ref={ref} className="-m-2 max-h-[min(22rem,45vh)] overflow-y-auto overscroll-contain p-2">
      <DndContext
        {...{ sensors, onDragStart, onDragEnd }}
        modifiers={[onlyUpAndDown]}
        collisionDetection={closestCenter}
        accessibility={{
          announcements: announcementsOf(rows, () => keyTarget.current),
          screenReaderInstructions: { draggable: ROW_DRAG_COPY.instructions },
        }}
      >
        <SortableContext items={rows.map(({ uid }) => uid)} strategy={verticalListSortingStrategy}>
          <ul className="overflow-y-clip">
            {rows.map((row, index) => (
              <StatusRow
                key={row.uid}
                row={row}
                open={row.uid === coloringUid}
                onLabel={(label) => onEdit(rows.with(index, { ...row, label }))}
                onSwatch={() => setColoringUid(row.uid === coloringUid ? null : row.uid)}
                onColor={(color) => pickColor(row, index, color)}
                onDelete={() => remove(index)}
              />
            ))}
          </ul>
        </SortableContext>
      </DndContext>
      <Button data-add variant="quiet" size="bar" className="mt-1 ml-5" onClick={add}>
        <TaskIcon name="plus" />
        {STATUS_EDIT_COPY.addStatus}
      </Button>
    </div>
  )
}

type StatusRowProps = {
  readonly row: StatusDraftRow
  /** Its choice of colours is open. */
  readonly open: boolean
  readonly onLabel: (label: string) => void
  readonly onSwatch: () => void
  readonly onColor: (color: StatusColor) => void
  readonly onDelete: () => void
}

/**
 * The drag listeners sit on the grip alone, which leaves pointer and keys in the name field free
 * for editing text.
 */
function StatusRow({ row, open, onLabel, onSwatch, onColor, onDelete }: StatusRowProps) {
  const { attributes, listeners, setNodeRef, setActivatorNodeRef, transform, transition, isDragging } = useSortable({
    id: row.uid,
  })
  const name = nameOf(row)
  // The drafted colour wins over the present one. Null means that the status has neither.
  const color = row.color ?? row.was?.color ?? null
  // Without a colour the dot takes the fill of the status's tone.
  const fill = color ? STATUS_COLOR_FILL[color] : TONE_FILL[row.was?.tone ?? 'gray']
  // Without a colour, the status's present label stands in for the colour's name, and it doesn't
  // change while the row is being renamed.
  const colorName = color ? STATUS_COLOR_NAMES[color] : (row.was?.label ?? name)
  return (
    <li
      ref={setNodeRef}
      style={{ transform: CSS.Translate.toString(transform), transition }}
      className={cx(
        'relative rounded-card bg-elevated py-1 motion-reduce:transition-none!',
        isDragging && 'z-1 shadow-float',
      )}
    >
      <div className="flex items-center gap-1">
        <button
          ref={setActivatorNodeRef}
          type="button"
          aria-label={STATUS_EDIT_COPY.moveStatus(name)}
          {...attributes}
          {...listeners}
          className="grid h-8 w-6 shrink-0 cursor-grab touch-none place-items-center rounded-control text-muted -outline-offset-2 hover:text-primary"
        >
          <TaskIcon name="grip" className="size-3.5" />
        </button>
        <IconButton label={fieldLabel(STATUS_EDIT_COPY.statusColor, colorName)} aria-expanded={open} onClick={onSwatch}>
          <span className={cx('size-4 rounded-full', fill)} />
        </IconButton>
        <input
          aria-label={STATUS_EDIT_COPY.statusName}
          placeholder={STATUS_EDIT_COPY.statusName}
          autoComplete="off"
          dir="auto"
          maxLength={STATUS_NAME_MAX}
          value={row.label}
          onChange={({ target }) => onLabel(target.value)}
          className={cx(FIELD_CLASS, 'mx-1 min-h-8 w-0 grow')}
        />
        <IconButton data-delete label={STATUS_EDIT_COPY.deleteStatus(name)} onClick={onDelete}>
          <TaskIcon name="trash" />
        </IconButton>
      </div>
      {open && (
        <div className="pt-1.5 pl-7">
          <StatusColorRadios checked={color} onPick={onColor} />
        </div>
      )}
    </li>
  )
}

/** The kit's own announcements would read out the rows' ids. After quick keys its `over` lags behind `keyTarget`. */
function announcementsOf(rows: readonly StatusDraftRow[], keyTarget: () => UniqueIdentifier | null): Announcements {
  // Names the row `uid` but gives the place of `atUid`: dragging 'Doing' over the third of four
  // rows reads "Doing is status 3 of 4." An undefined `atUid`, as when nothing is under the row,
  // falls back to its own place.
  function placeText(uid: UniqueIdentifier, atUid = uid) {
    const moved = rows.find((row) => row.uid === uid)
    return (
      moved && STATUS_EDIT_COPY.position(nameOf(moved), rows.findIndex((row) => row.uid === atUid) + 1, rows.length)
    )
  }
  return {
    onDragStart: ({ active }) => placeText(active.id),
    onDragOver: ({ active, over }) => placeText(active.id, over?.id),
    // A keyboard drag ends at its own target, which is ahead of `over` after quick keys. A pointer
    // drag has none and uses `over`.
    onDragEnd: ({ active, over }) => placeText(active.id, keyTarget() ?? over?.id),
    // The order hasn't changed, so this reads out the place where the row started.
    onDragCancel: ({ active }) => placeText(active.id),
  }
}
