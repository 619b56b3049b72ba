import { useCallback, useMemo, useState } from 'react'
import type { Task } from '../../../../bridge/tasks/task'
import type { ListField } from '../../../../bridge/tasks/task-fields'
import type { BoardViewData } from '../../../../bridge/tasks/task-view'
import { Button } from '../../../shared/controls/button'
import { useLatest } from '../../../shared/use-latest'
import { findTask, loadedTasks } from '../../common/find-task'
import { TaskIcon } from '../../common/task-icon'
import type { TaskPaging } from '../../data/use-task-more'
import type { TaskViewActions } from '../../data/use-view-actions'
import { TasksNoMatch } from '../../filters/task-filter-chips'
import { narrows } from '../../narrowing/use-view-narrowing'
import { useFocusLater } from '../../pickers/use-focus-later'
import type { Adding } from '../../screen/task-overlays'
import type { TaskSelection } from '../../selection/use-task-selection'
import { STATUS_EDIT_COPY } from '../../statuses/status-copy'
import { StatusNameBox } from '../../statuses/status-name-box'
import type { StatusEditing } from '../../statuses/use-status-edits'
import type { TaskMoves } from '../task-moves'
import type { CardActions } from './board-card'
import { BoardListColumns, Column } from './board-column'
import { BoardDrag } from './board-drag'
import type { BoardLayout } from './board-layout'
import { CardCopy, type CardLook } from './card-face'
import { type BoardColumns, useBoardColumns } from './use-board-columns'

type TaskBoardViewProps = {
  readonly data: BoardViewData
  readonly today: string
  readonly layout: BoardLayout
  /** The custom fields whose labels the cards show. */
  readonly fields: readonly ListField[]
  readonly moves: TaskMoves
  readonly actions: TaskViewActions
  readonly more: TaskPaging
  readonly selection: TaskSelection
  readonly statusEditing: StatusEditing
  /** Keep its identity, or every card renders again. */
  readonly onOpenTask: (taskId: string) => void
  readonly onAddTask: (preset: Adding) => void
  readonly onClearFilters: () => void
}

type CardPlace = { readonly taskId: string; readonly columnKey: string; readonly index: number }

/** A place's tasks as columns of cards. Key it by the place. */
export function TaskBoardView(props: TaskBoardViewProps) {
  const { today, layout, fields, moves, actions, more, selection, onOpenTask, onAddTask } = props
  const [openCard, setOpenCard] = useState<CardPlace | null>(null)
  const data = useMemo(() => withCardKept(props.data, openCard), [props.data, openCard])
  const { lists, members, scope, narrowing } = data
  const isOneList = scope.listId !== null
  const isByList = layout.columns === 'list' && !isOneList
  const columns = useBoardColumns(data, props.statusEditing)
  const [heldId, setHeldId] = useState<string | null>(null)
  const latestData = useLatest(data)
  const onHold = useCallback(
    (taskId: string, isHeld: boolean) => {
      // Another card's menu may be open by now.
      if (!isHeld) return setOpenCard((open) => (open?.taskId === taskId ? null : open))
      setHeldId(taskId)
      setOpenCard(placeOf(taskId, latestData.current))
    },
    [latestData],
  )

  const look = useMemo<CardLook>(
    () => ({
      fields: layout.fields,
      labelFields: fields,
      lists: isOneList ? [] : lists,
      showStatus: isByList,
      people: members,
      today,
    }),
    [layout.fields, fields, isOneList, lists, isByList, members, today],
  )
  const can = useMemo<CardActions>(
    () => ({ actions, onOpen: onOpenTask, onHold, onToggle: selection.toggle }),
    [actions, onOpenTask, onHold, selection.toggle],
  )
  const columnProps = { data, more, onAddTask, cards: { look, can, selection, heldId } }

  const carried = (task: Task) =>
    selection.has(task.id) ? loadedTasks(data).filter(({ id }) => selection.has(id)) : [task]
  const isNoMatch = narrowing !== null && narrows(narrowing) && data.columns.every(({ tasks }) => tasks.length === 0)

  return (
    <BoardDrag
      columns={columns.shown}
      moves={moves}
      carried={carried}
      onPickUp={setHeldId}
      renderCopy={(task, others) => <CardCopy {...{ task, look, others }} />}
    >
      {isNoMatch && <TasksNoMatch onClear={props.onClearFilters} />}
      <div
        data-board-scroll
        tabIndex={-1}
        className="relative min-h-0 flex-1 scroll-pt-14 overflow-auto overscroll-contain outline-hidden [overflow-anchor:none]"
      >
        <div className="flex min-h-full w-max gap-3 px-4 pb-6 sm:px-8">
          {isByList ? (
            <BoardListColumns {...columnProps} />
          ) : (
            <>
              {columns.shown.map((column) => (
                <Column key={column.status.key} column={column} head={columns.head(column)} {...columnProps} />
              ))}
              <BoardEnd columns={columns} />
            </>
          )}
        </div>
      </div>
    </BoardDrag>
  )
}

function placeOf(taskId: string, { columns }: BoardViewData): CardPlace | null {
  for (const { status, tasks } of columns) {
    const index = tasks.findIndex(({ id }) => id === taskId)
    if (index >= 0) return { taskId, columnKey: status.key, index }
  }
  return null
}

/** A card whose menu or name box is open stays in its column, or it would lose that. */
function withCardKept(data: BoardViewData, place: CardPlace | null): BoardViewData {
  const task = place && findTask(data, place.taskId)
  const home = data.columns.find(({ status }) => status.key === place?.columnKey)
  if (!task || !home || home.tasks.includes(task)) return data
  const columns = data.columns.map((column) => {
    const others = column.tasks.filter((other) => other !== task)
    const tasks = column === home ? others.toSpliced(place.index, 0, task) : others
    return { ...column, tasks, total: column.total + tasks.length - column.tasks.length }
  })
  return { ...data, columns }
}

/** After the last column: adding one, and showing those that are hidden. */
function BoardEnd({ columns: { add, hiddenEmpty, showEmpty } }: { columns: BoardColumns }) {
  const { ref, focusLater } = useFocusLater()
  function closeBox(byKey: boolean) {
    add.onClose()
    if (byKey) focusLater('button')
  }
  function show() {
    showEmpty()
    focusLater('button')
  }
  return (
    <div ref={ref} className="sticky top-0 grid w-70 shrink-0 justify-items-start gap-1 self-start py-1.5">
      {add.open ? (
        <StatusNameBox initial="" label={STATUS_EDIT_COPY.addColumnName} adding onSave={add.onAdd} onClose={closeBox} />
      ) : (
        <Button variant="quiet" size="small" disabledReason={add.off} onClick={add.onOpen}>
          <TaskIcon name="plus" className="size-3.5" />
          {STATUS_EDIT_COPY.addColumn}
        </Button>
      )}
      {hiddenEmpty > 0 && (
        <Button variant="quiet" size="small" onClick={show}>
          <TaskIcon name="eye" className="size-3.5" />
          {STATUS_EDIT_COPY.showEmptyColumns(hiddenEmpty)}
        </Button>
      )}
    </div>
  )
}
