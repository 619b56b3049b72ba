/*
 * Shows the tasks of a place in an editable Table and saves what is changed in it. The rows are
 * state that starts from the read. Columns are built from the read and a commit callback, then
 * arranged by the stored layout. A cell's edit goes through commit, which first lets the keyboard
 * handling move on and then patches the row, without a request if nothing differs. The cells get
 * the focus and keyboard state through a context.
 */
import { useCallback, useId, useMemo, useRef, useState } from 'react'
import type { PlaceTarget } from '../../../bridge/tasks/space-tree'
import { TABLE_LIST_TASKS_MAX } from '../../../bridge/tasks/task-pages'
import { useLatest } from '../../../renderer/shared/use-latest'
import { Table } from '../../data-table/table'
import { PersonRosterProvider } from '../../field-cells/person-picker'
import { useToast } from '../../kit/overlays/toasts'
import { useRouter } from '../../runtime/navigation/use-router'
import { taskHref } from '../list-href'
import type { IssueRow } from '../saves/issue-row'
import { type TaskPatch, valuesNamedIn } from '../saves/task-patch'
import { useXeluListMutations } from '../saves/use-xelu-list-mutations'
import { useTableCellFocusState } from './cells/cell-focus'
import type { TableColumnsInput } from './cells/cell-input'
import { TableCellFocusContext } from './cells/table-cell-frame'
import { useCellKeyboard } from './cells/use-cell-keyboard'
import { useTableLayout } from './layout/use-table-layout'
import { buildTableViewColumns } from './table-columns'
import type { TableRead } from './table-read'
import { computeTableTotals } from './table-totals'

const TABLE_COPY = {
  label: 'Tasks',
  total: 'Total',
  empty: 'No tasks yet.',
  keys: 'Arrow keys move between cells. Enter edits a cell, Tab saves it and goes on to the next one.',
  truncated: (listName: string) => `Showing the first ${TABLE_LIST_TASKS_MAX} tasks of ${listName}`,
}
const ROW_HEIGHT_PX = 40
/** What else stands in the window. */
const MAX_HEIGHT = 'calc(100dvh - 240px)'
const ORIGIN = 'table'
/** The fields whose values are typed as text. */
const TEXT_FIELDS = new Set(['text', 'long_text', 'location'])

export type TableViewClientProps = TableRead & {
  readonly spaceId: string
  /** Only of a folder. */
  readonly folderId: string | null
  /** The place whose column layout is kept. */
  readonly layoutScope: PlaceTarget
  readonly currentUserId: string
  /** Deleted tasks, also while that can still be undone. They are left out. */
  readonly hiddenIds?: ReadonlySet<string>
  /** Something that shows here was changed elsewhere: the next read doesn't wait until the focus has left the table. */
  readonly isOutdated: boolean
}

/** Every task of a place as a row, whose cells are edited in place. A new read mounts it afresh. */
export function TableViewClient(props: TableViewClientProps) {
  const { customFields, relabelledTaskIds, canEditByTaskId, truncatedLists, layoutScope, currentUserId } = props
  // The prop counts only on the first render, and from then on edits change this state. A later
  // read would not show without a fresh mount.
  const [allTasks, setTasks] = useState<readonly IssueRow[]>(props.tasks)
  // Hidden tasks are left out of the view and not out of the state, so a task whose deletion is
  // undone comes back as soon as its id leaves the set.
  const tasks = useMemo(() => allTasks.filter(({ id }) => !props.hiddenIds?.has(id)), [allTasks, props.hiddenIds])
  const rootRef = useRef<HTMLDivElement>(null)
  const hintId = useId()
  const hasEditable = tasks.some(({ id }) => canEditByTaskId[id])

  const focus = useTableCellFocusState()
  const keyboard = useCellKeyboard(rootRef, focus)
  // The hint's id is handed on only when the hint is rendered, which takes at least one editable
  // task. The memo keeps the context value the same between renders, so that the cells don't all
  // render again.
  const cells = useMemo(
    () => ({ focus, keyboard, hintId: hasEditable ? hintId : undefined }),
    [focus, keyboard, hintId, hasEditable],
  )

  const { onCommitted } = keyboard
  const { patchTask, hasFailed } = useTaskPatches(props, allTasks, setTasks)
  const commit = useCallback(
    (taskId: string, patch: TaskPatch, columnKey: string) => {
      // This comes before the patch and doesn't wait for the server: the cell is released at once,
      // unless its editor is still in use.
      onCommitted({ rowId: taskId, columnKey })
      const isText =
        columnKey === 'title' || customFields.some(({ id, type }) => id === columnKey && TEXT_FIELDS.has(type))
      // Only the title and the fields typed as text pass on what was typed. For a title patch that
      // is the new title. For a field of another type it is undefined, even if its value is a
      // string.
      const typed = isText ? (patch.title ?? patch.customFieldsPatch?.[columnKey]) : undefined
      return patchTask(taskId, patch, typeof typed === 'string' ? typed : undefined)
    },
    [onCommitted, patchTask, customFields],
  )
  const built = useColumns(props, commit)
  // What is left in `layout` are the callbacks for a moved and a resized column, which are spread
  // onto the Table.
  const { columns, ...layout } = useTableLayout({ columns: built, scope: layoutScope, userId: currentUserId })

  // Totals are taken from the rows on show, so they leave out hidden tasks and follow the edits in
  // state.
  const summaryRow = useMemo(
    () => ({ label: TABLE_COPY.total, cells: computeTableTotals(tasks, customFields, relabelledTaskIds) }),
    [tasks, customFields, relabelledTaskIds],
  )
  // An undefined attribute isn't rendered, while an empty one is. So `data-keeps-page` is there
  // only as long as no save has failed and nothing is outdated.
  return (
    <TableCellFocusContext value={cells}>
      <PersonRosterProvider users={props.userOptions}>
        <div
          ref={rootRef}
          data-keeps-page={hasFailed || props.isOutdated ? undefined : ''}
          className="flex h-full min-h-80 flex-col gap-2 px-4 py-4 sm:px-8"
        >
          {hasEditable && (
            <p id={hintId} className="text-right text-muted type-caption">
              {TABLE_COPY.keys}
            </p>
          )}
          {truncatedLists.map(({ id, name }) => (
            <p key={id} dir="auto" className="text-muted">
              {TABLE_COPY.truncated(name)}
            </p>
          ))}
          <Table
            ariaLabel={TABLE_COPY.label}
            data={tasks}
            columns={columns}
            getRowId={({ id }) => id}
            rowHeight={ROW_HEIGHT_PX}
            maxHeight={MAX_HEIGHT}
            resizable
            reorderable
            stickyLeadColumn
            {...layout}
            summaryRow={tasks.length > 0 ? summaryRow : undefined}
            emptyState={TABLE_COPY.empty}
            className="min-h-0 [--table-ground:var(--page)]"
          />
        </div>
      </PersonRosterProvider>
    </TableCellFocusContext>
  )
}

function useColumns(props: TableViewClientProps, commit: TableColumnsInput['commit']) {
  const { lists, customFields, relabelledTaskIds, canEditByTaskId } = props
  const { userNamesById, agentNamesById, userOptions, agentOptions, spaceId, folderId } = props
  // The router is read through a ref at the time of the press, so a new router object doesn't
  // rebuild the columns.
  const router = useLatest(useRouter())
  return useMemo(() => {
    const statusColumns = new Map(lists.map((list) => [list.id, list.statusColumns]))
    const relabelled = new Set(relabelledTaskIds)
    return buildTableViewColumns({
      ...{ commit, userNamesById, agentNamesById, userOptions, agentOptions, customFields },
      // A task that the read doesn't mention can't be edited.
      canEdit: (taskId) => canEditByTaskId[taskId] === true,
      isRelabelled: (taskId) => relabelled.has(taskId),
      // A task whose list isn't in the read has no statuses to choose from.
      statusColumnsFor: ({ listId }) => statusColumns.get(listId ?? '') ?? [],
      onOpenTask({ id, listId }) {
        // The address needs the task's list, so a task without one doesn't open.
        if (listId !== null) router.current.push(taskHref({ spaceId, listId, folderId }, id))
      },
    })
  }, [
    commit,
    lists,
    customFields,
    relabelledTaskIds,
    canEditByTaskId,
    userNamesById,
    agentNamesById,
    userOptions,
    agentOptions,
    spaceId,
    folderId,
    router,
  ])
}

/** Saves changes of rows. */
function useTaskPatches(
  { lists }: TableViewClientProps,
  tasks: readonly IssueRow[],
  setTasks: Parameters<typeof useXeluListMutations>[0]['setTasks'],
) {
  const { showToast } = useToast()
  const statusColumns = useMemo(() => lists.flatMap((list) => list.statusColumns), [lists])
  const listId = lists[0]?.id ?? ''
  const { patchTask } = useXeluListMutations({
    ...{ tasks, setTasks, listId, statusColumns, showToast },
    changeOrigin: ORIGIN,
  })
  // Through the ref, the callback compares with the newest row without depending on the list of
  // tasks, which changes with each edit.
  const latestTasks = useLatest(tasks)
  /** What the server has isn't known for certain. */
  const [hasFailed, setFailed] = useState(false)
  const patch = useCallback(
    async (taskId: string, patch: TaskPatch, typedText?: string) => {
      const row = latestTasks.current.find(({ id }) => id === taskId)
      // The patch is compared with what the row holds under the same names. An estimate of 2h that
      // is typed as 2h again sends nothing and counts as saved. The texts are compared, so a
      // different order of keys would count as a change.
      if (row && JSON.stringify(valuesNamedIn(patch, row)) === JSON.stringify(patch)) return true
      const isSaved = await patchTask(taskId, patch, typedText)
      // Nothing sets this back: after one failed save the flag stays until the next mount.
      if (!isSaved) setFailed(true)
      return isSaved
    },
    [patchTask, latestTasks],
  )
  return { patchTask: patch, hasFailed }
}
