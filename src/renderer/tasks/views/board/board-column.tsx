// The columns of a board: one for each status, or one for each list.
import { type ComponentProps, useMemo } from 'react'
import type { BoardColumn, BoardViewData } from '../../../../bridge/tasks/task-view'
import { Button } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { loadedTasks } from '../../common/find-task'
import { TaskIcon } from '../../common/task-icon'
import { columnLabel, listTitle } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { TaskPaging } from '../../data/use-task-more'
import type { Adding } from '../../screen/task-overlays'
import { type BoardCards, BoardColumnCards } from './board-column-cards'
import { BoardColumnHead, HeadName, HeadRow } from './board-column-head'
import { BoardColumnMore, LoadAll } from './board-column-more'
import { useBoardColumnDrop } from './board-drag'
import type { ColumnHead } from './use-board-columns'
import { columnDropId } from './use-board-drag-sensors'

/**
 * Shared by both kinds of columns, so that a board can switch between them with the same props.
 */
type ColumnsProps = {
  readonly data: BoardViewData
  readonly cards: BoardCards
  readonly more: TaskPaging
  readonly onAddTask: (preset: Adding) => void
}

/**
 * A column for one status, which takes cards dropped from other columns. Its count is the status
 * total, which may be more than the cards loaded so far.
 */
export function Column({
  column,
  head,
  data,
  cards,
  more,
  onAddTask,
}: ColumnsProps & { column: BoardColumn; head: ColumnHead }) {
  const { status, total, tasks } = column
  // While a card is dragged, a column that refuses it fades, and one that would take it gets the
  // border and the landing slot.
  const { setNodeRef, isTarget, refuses } = useBoardColumnDrop(status.key, data.lists)
  // An empty column keeps a slot even without a drag. The accent border lies over the cards, so it
  // lets pointer events through. Adding is offered if at least one list allows it, and presets the
  // status but no list.
  return (
    <ColumnFrame
      ref={setNodeRef}
      aria-label={columnLabel(status.label, total)}
      data-column-key={status.key}
      data-drop-target={isTarget || undefined}
      className={cx(refuses && 'opacity-50')}
    >
      <BoardColumnHead column={column} head={head} />
      <div className="px-2 pt-3 pb-2">
        <BoardColumnCards dropId={columnDropId(status.key)} tasks={tasks} cards={cards} />
        <BoardColumnMore column={column} more={more} />
        {(tasks.length === 0 || isTarget) && <LandingSlot isTarget={isTarget} />}
        <AddButton
          canAdd={data.lists.some(({ canAdd }) => canAdd)}
          onAdd={(anchor) => onAddTask({ anchor, statusKey: status.key })}
        />
      </div>
      {isTarget && <div className="pointer-events-none absolute inset-0 z-2 rounded-menu border-2 border-accent" />}
    </ColumnFrame>
  )
}

/** No card is dragged here. Further pages come by status, so one button loads them for all lists. */
export function BoardListColumns({ data, cards, more, onAddTask }: ColumnsProps) {
  // The memo keeps each `tasks` array the same between renders, and the memos inside
  // `BoardColumnCards` depend on that. A list with no loaded task still gets its column, with an
  // empty array.
  const columns = useMemo(() => {
    const all = loadedTasks(data)
    return data.lists.map((list) => ({
      list,
      name: listTitle(list, data.lists),
      tasks: all.filter(({ listId }) => listId === list.id),
    }))
  }, [data])
  // The heads count loaded cards only, because the totals are known by status and not by list.
  // `LoadAll` therefore gets the status columns and shows the sum over all of them.
  return (
    <>
      {columns.map(({ list, name, tasks }) => (
        <ColumnFrame key={list.id} aria-label={columnLabel(name, tasks.length)}>
          <HeadRow>
            <TaskIcon name="treeList" className="ml-2 size-4 text-secondary" />
            <HeadName name={name} count={tasks.length} />
          </HeadRow>
          <div className="px-2 pt-3 pb-2">
            <BoardColumnCards dropId={list.id} tasks={tasks} cards={cards} />
            {tasks.length === 0 && <LandingSlot isTarget={false} />}
            <AddButton canAdd={list.canAdd} onAdd={(anchor) => onAddTask({ anchor, listId: list.id })} />
          </div>
        </ColumnFrame>
      ))}
      <LoadAll columns={data.columns} more={more} />
    </>
  )
}

/**
 * Pulls `className` out so that it joins the frame's own classes instead of replacing them; the
 * rest, including `ref`, goes to the section. `relative` anchors the drop border, and
 * `--column-ground` is also read by the head row, so both have the same colour.
 */
function ColumnFrame({ className, ...section }: ComponentProps<'section'>) {
  return (
    <section
      {...section}
      className={cx(
        // In the dark theme higher things are lighter, so the column must be darker than its cards.
        'relative w-70 shrink-0 scroll-mx-8 rounded-menu bg-(--column-ground) transition-opacity duration-120 [--column-ground:var(--subtle)] dark:[--column-ground:color-mix(in_srgb,var(--surface),var(--page))]',
        className,
      )}
    />
  )
}

/**
 * A placeholder the size of a small card. It shows that a column is empty, and turns green while a
 * card is held over it.
 */
function LandingSlot({ isTarget }: { isTarget: boolean }) {
  return (
    <div
      className={cx(
        'mb-2 h-16 rounded-card border border-dashed',
        isTarget ? 'tone-green border-accent' : 'border-edge/50',
      )}
    />
  )
}

/**
 * `data-add-card` is what the focus code in `BoardColumnCards` looks for when a column has no card
 * left to focus. The button hands over its own element, so that the dialog can be placed beside
 * it.
 */
function AddButton({ canAdd, onAdd }: { canAdd: boolean; onAdd: (anchor: HTMLElement) => void }) {
  return (
    <Button
      data-add-card
      variant="quiet"
      size="small"
      aria-haspopup="dialog"
      disabledReason={canAdd ? null : TASKS_COPY.addRefused}
      onClick={({ currentTarget }) => onAdd(currentTarget)}
    >
      <TaskIcon name="plus" className="size-3.5" />
      {TASKS_COPY.addTask}
    </Button>
  )
}
