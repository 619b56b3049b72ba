/*
 * The row of column heads above a list, where columns are sorted, moved and resized.
 * `columnHeadActions` turns the list's view model into three actions, and the heads call these
 * without knowing how the layout is stored. Moving runs through one hook for the whole row,
 * because the carried column and the one it lands beside are different cells. Resizing is local to
 * each cell's edge and reports a new width while the pointer moves.
 */
import { type ComponentProps, type PointerEvent, useEffect, useRef } from 'react'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { TickBox } from '../../../shared/fields/tick-box'
import { followDrag } from '../../../shared/layout/follow-drag'
import { TaskIcon, type TaskIconName } from '../../common/task-icon'
import { TASKS_COPY } from '../../common/tasks-copy'
import { type ListColumn, TITLE_KEY } from '../../controls/list-columns'
import { type ColumnSide, type ListSort, movedColumnOrder, nextSort, sortFields } from '../../controls/list-layout'
import type { ListViewModel } from '../../controls/use-list-view-model'
import { DIRECTION_LABELS, moveColumnLabel } from '../../controls/view-copy'
import { SELECTION_COPY } from '../../selection/selection-copy'
import { CELL_CONTROL_CLASS, GRID_CLASS, TITLE_CELL_CLASS } from './list-look'
import { type ColumnDrag, useColumnMoves } from './use-column-moves'

const HEAD_COPY = {
  moveHint: 'Drag to move, or use the left and right arrow keys',
  resize: (label: string) => `Resize column ${label}`,
  // The direction is named only for the column sorted by now, so a screen reader hears the current
  // state along with what the button does.
  sortBy: (label: string, dir?: ListSort['dir']) =>
    `Sort by ${label}${dir ? `, now ${DIRECTION_LABELS[dir].toLowerCase()}` : ''}`,
}

/**
 * A tick box has a third state for a partial selection, which ARIA calls "mixed". The keys of this
 * table also serve as the type of the selection's state.
 */
const SELECT_ALL_CHECKED = { none: false, some: 'mixed', all: true } as const

export type SelectAll = { readonly state: keyof typeof SELECT_ALL_CHECKED; readonly onChange: (on: boolean) => void }
/**
 * Taken from the function's result, so a change to the actions reaches the props below without a
 * second list to keep up.
 */
type HeadActions = ReturnType<typeof columnHeadActions>

export function columnHeadActions({ layout, change, resizeColumn }: ListViewModel) {
  return {
    sort: layout.sort,
    // The next sort is worked out from the current one, so repeated clicks on one head can lead to
    // different results.
    onSort: (field: string) => change({ sort: nextSort(layout.sort, field) }),
    /** Hidden columns keep their places among the others. */
    onMove(key: string, target: string, side: ColumnSide) {
      // All columns go in, not just the shown ones, because the result replaces the whole order.
      // Passing only what is on screen would lose the hidden keys.
      const keys = layout.all.map((column) => column.key)
      change({ order: movedColumnOrder(keys, key, target, side) })
    },
    onResize: resizeColumn,
  }
}

type ListHeadProps = {
  readonly columns: readonly ListColumn[]
  readonly actions: HeadActions
  /**
   * Without it the row has no tick box. With it, the box stays transparent while nothing is
   * selected, until the row is hovered or has the focus.
   */
  readonly selectAll?: SelectAll
}

/** The column heads, which sort, move and resize their columns. */
export function ListHead({ columns, actions, selectAll }: ListHeadProps) {
  // The hook needs the row's element through `headRef`. It gives back the drag under way, the
  // props for each grip, and a text for the live region at the end of the row.
  const { headRef, drag, spoken, gripProps } = useColumnMoves(columns, actions.onMove)
  // Not each column can be sorted, so the cells are told one by one whether their key is among
  // these fields. The title column isn't part of `columns` and is sorted by its own key.
  const sortable = sortFields(columns)
  return (
    <div
      ref={headRef}
      className={cx(
        GRID_CLASS,
        'group/heads sticky top-0 z-3 h-9 select-none border-border border-b bg-page text-muted',
      )}
    >
      <div className={cx(TITLE_CELL_CLASS, 'group/head z-3')}>
        {selectAll && (
          <span
            className={cx(
              '-mr-0.5 -ml-5.5 grid size-6 shrink-0 place-items-center',
              selectAll.state === 'none' &&
                'opacity-0 group-focus-within/heads:opacity-100 group-hover/heads:opacity-100',
            )}
          >
            <TickBox
              aria-label={SELECTION_COPY.selectAll}
              checked={SELECT_ALL_CHECKED[selectAll.state]}
              onChange={selectAll.onChange}
            />
          </span>
        )}
        <SortLabel
          label={TASKS_COPY.task}
          icon="text"
          field={TITLE_KEY}
          actions={actions}
          className="gap-2.25 pl-1.25"
        />
      </div>
      {columns.map((column) => (
        <ColumnHeadCell
          key={column.key}
          {...{ column, actions, drag }}
          sortable={sortable.some(({ key }) => key === column.key)}
          grip={gripProps(column)}
        />
      ))}
      <div className="flex items-center px-1">
        <IconButton label={TASKS_COPY.addColumn} size="icon-small" disabledReason={TASKS_COPY.columnsOff}>
          <TaskIcon name="plus" />
        </IconButton>
      </div>
      <span aria-live="polite" className="sr-only">
        {spoken}
      </span>
    </div>
  )
}

type ColumnHeadCellProps = {
  readonly column: ListColumn
  readonly actions: HeadActions
  readonly sortable: boolean
  /**
   * The drag of the whole row, null when there is none. Each cell compares keys to learn whether
   * it is carried or is the target.
   */
  readonly drag: ColumnDrag | null
  readonly grip: ComponentProps<'button'>
}

function ColumnHeadCell({ column, actions, sortable, drag, grip }: ColumnHeadCellProps) {
  const { key, label, icon } = column
  // The carried cell is shifted by a style and keeps its place in the row. The order itself
  // changes through `onMove`.
  const isCarried = drag?.key === key
  // Set for the one cell beside which the carried column would land, and says at which edge the
  // marker line is drawn.
  const landsAt = drag?.target?.key === key ? drag.target.side : null
  // The grip lies over the icon, which is hidden while the grip shows. That relies on the grip
  // coming before the sort label, since the `peer` classes reach later siblings only. The grip's
  // tip is left off during a drag.
  return (
    <div
      data-column-key={key}
      style={isCarried ? { translate: `${drag.dx}px` } : undefined}
      className={cx('group/head relative flex min-w-0', isCarried && 'z-2 rounded-control bg-elevated shadow-float')}
    >
      {/* It lies over the column's icon, which gives way to it. */}
      <button
        type="button"
        aria-label={moveColumnLabel(label)}
        data-tip={drag ? undefined : HEAD_COPY.moveHint}
        {...grip}
        className={cx(
          CELL_CONTROL_CLASS,
          'peer absolute top-1.5 left-1.75 z-1 grid size-6 cursor-grab touch-none place-items-center rounded-control opacity-0 focus-visible:opacity-100 group-hover/head:opacity-100',
        )}
      >
        <TaskIcon name="grip" className="size-3.5" />
      </button>
      <SortLabel
        {...{ label, icon, actions }}
        field={sortable ? key : null}
        className="gap-1.5 pr-2 pl-3 group-hover/head:*:first:invisible peer-focus-visible:*:first:invisible"
      />
      <ResizeEdge column={column} onResize={actions.onResize} />
      {landsAt && (
        <span
          className={cx('absolute inset-y-1 z-2 w-0.5 bg-accent', landsAt === 'before' ? '-left-px' : '-right-px')}
        />
      )}
    </div>
  )
}

type SortLabelProps = {
  readonly label: string
  readonly icon: TaskIconName
  /** Null for a column that can't be sorted. */
  readonly field: string | null
  readonly actions: HeadActions
  readonly className: string
}

/**
 * One look serves both forms, so a head that can't be sorted lines up with one that can.
 */
function SortLabel({ label, icon, field, actions: { sort, onSort }, className }: SortLabelProps) {
  const look = cx('flex h-full min-w-0 grow items-center', className)
  const content = (
    <>
      <TaskIcon name={icon} className="size-3.5" />
      <span dir="auto" data-tip-cut className="truncate type-label">
        {label}
      </span>
    </>
  )
  // Plain text and no button, so the Tab key doesn't stop at a head that would do nothing.
  if (field === null) return <span className={look}>{content}</span>
  // Undefined when the list is unsorted or sorted by another column. The arrow is then transparent
  // until the head is hovered, and "desc" turns it upside down.
  const dir = sort?.field === field ? sort.dir : undefined
  return (
    <button
      type="button"
      aria-label={HEAD_COPY.sortBy(label, dir)}
      onClick={() => onSort(field)}
      className={cx(look, CELL_CONTROL_CLASS, 'rounded-control hover:text-primary', dir && 'text-primary')}
    >
      {content}
      <TaskIcon
        name="arrowUp"
        className={cx('size-3', !dir && 'opacity-0 group-hover/head:opacity-100', dir === 'desc' && 'rotate-180')}
      />
    </button>
  )
}

function ResizeEdge({
  column: { key, label, width },
  onResize,
}: {
  column: ListColumn
  onResize: HeadActions['onResize']
}) {
  // Holds the function that ends the drag. A ref suits it, as nothing on screen depends on it.
  const endDrag = useRef<() => void>(null)
  // Ends the drag if the head goes away in the middle of one, for example when its column is
  // removed. The ref is read at that moment and not on mount, when it is still null.
  useEffect(() => () => endDrag.current?.(), [])

  function onPointerDown({ button, currentTarget, pointerId, clientX: startX }: PointerEvent<HTMLElement>) {
    // Only the main button starts a resize, so a right click doesn't.
    if (button !== 0) return
    endDrag.current = followDrag(currentTarget, pointerId, {
      // `width` and `startX` stay as they were when the pointer went down, so each move is
      // measured from the start and errors can't add up. A column of 120 grabbed at 300 becomes
      // 160 with the pointer at 340, and 130 when it comes back to 310.
      onMove: (pointerX) => onResize(key, width + pointerX - startX),
      // Nothing is left to do at the end, because each move has already reported its width.
      onEnd: () => {},
      captureFailed: 'tasks.column_drag_capture_failed',
    })
  }

  // A handle for the pointer alone, so it is hidden from screen readers. `touch-none` keeps the
  // browser from taking a touch drag for scrolling, which would cut the resize short.
  return (
    <span
      aria-hidden
      data-resize-edge
      data-tip={HEAD_COPY.resize(label)}
      onPointerDown={onPointerDown}
      className="absolute inset-y-0 right-0 w-2 cursor-col-resize touch-none opacity-0 after:absolute after:inset-y-2 after:right-0 after:w-0.5 after:rounded-full after:bg-border hover:after:bg-edge group-hover/head:opacity-100"
    />
  )
}
