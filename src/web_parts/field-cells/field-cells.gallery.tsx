/*
 * Shows the task cells in a gallery: one table of example tasks in the classic look, the newer
 * look and read-only, and a date picker beside them. Each table holds its own tasks and statuses
 * in state, and what a cell commits is patched into them, so that edits can be seen. New titles
 * and changes to the list of statuses arrive after a delay, and one name is refused, which lets
 * the cells' waiting and failing states be tried without a server.
 */
import { useMemo, useRef, useState } from 'react'
import type { TaskPriority } from '../../bridge/tasks/task'
import { STATUS_COLOR_HEX } from '../../bridge/tasks/task-colors'
import { addDays, dateInputToIso, todayYmd } from '../../renderer/shared/dates/day-text'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { Table } from '../data-table/table'
import type { TableColumn } from '../data-table/table-model'
import { WebPartRoot } from '../kit/web-part-root'
import type { AssigneePatch } from './assignee-picker'
import { DatePicker } from './date-picker'
import { RowReadOnlyProvider, TaskRowV9Provider } from './row-look'
import type { StatusColumn } from './status-vocabulary'
import { type StatusPickerScope, StatusPickerScopeProvider } from './statuses/status-picker-scope'
import { UNASSIGNED_LABEL, XeluAssigneeEditor } from './task-assignee-cell'
import { DueDateEditor } from './task-due-cell'
import { XeluPriorityPill, XeluStatusPill } from './task-pills'
import { TitleEditor } from './task-title-cell'

const SAVE_MS = 300
/** A name that the example's server refuses. */
const REFUSED_NAME = 'Refused'

/**
 * The ids come from the position, starting at `person-0`. `exampleTasks` builds the same ids for
 * its assignees, so a shorter list would leave tasks with an id that has no name.
 */
const PEOPLE = ['Maren Olsen', 'Theo Brandt', 'Ada Lindqvist'].map((label, index) => ({ id: `person-${index}`, label }))
const AGENTS = [{ id: 'agent-0', label: 'Scout' }]
const STATUSES: readonly StatusColumn[] = [
  { key: 'open', label: 'To do', color: '#71717a' },
  { key: 'in_progress', label: 'In progress', color: '#f59e0b' },
  { key: 'client', label: 'With the client', color: STATUS_COLOR_HEX.purple },
  { key: 'print', label: 'AT THE PRINTER', color: '#00a0ff' },
  { key: 'done', label: 'Done', color: '#10b981' },
]

type ExampleTask = AssigneePatch & {
  readonly id: string
  readonly title: string
  readonly status: string
  readonly priority: TaskPriority
  readonly listId: string
  readonly dueDate: string | null
}

/**
 * This list and the two below are read in step: the entries at one index make one task. A missing
 * priority becomes "none", and a missing day means no due date.
 */
const TITLES = ['Book the photographer', 'Write the spring newsletter', 'Print the room cards', 'Renew the domain']
const PRIORITIES: readonly TaskPriority[] = ['high', 'none', 'urgent', 'low']
const DAYS_FROM_TODAY = [-2, 0, 3, null]
/**
 * The index of the last status, 4 of 0 to 4. "done" has to stay last, since the title cell takes a
 * task as finished by that key.
 */
const DONE_SINCE = STATUSES.length - 1

function exampleTasks(): ExampleTask[] {
  // The tasks at 0, 1 and 2 get the statuses at 1, 2 and 3, and the one at 3 gets "done". The
  // first two belong to a person, the third to an agent and the fourth to nobody. The first is due
  // two days ago, which gives an example of an overdue task.
  return TITLES.map((title, index) => {
    const days = DAYS_FROM_TODAY[index] ?? null
    return {
      id: `task-${index}`,
      title,
      status: STATUSES[index === 3 ? DONE_SINCE : index + 1]?.key ?? 'open',
      priority: PRIORITIES[index] ?? 'none',
      listId: 'list',
      dueDate: days === null ? null : dateInputToIso(addDays(todayYmd(), days)),
      assigneeUserId: index < 2 ? `person-${index}` : null,
      assigneeAgentId: index === 2 ? 'agent-0' : null,
    }
  })
}

export const TITLE = 'Task cells'

export function Section() {
  return (
    <WebPartRoot className="grid grid-cols-1 gap-8">
      <Specimen title="Classic: rename on a click">
        <TaskTable label="Classic tasks" />
      </Specimen>
      <Specimen title="Newer look: statuses are changed in the picker">
        <TaskRowV9Provider>
          <TaskTable label="Newer tasks" />
        </TaskRowV9Provider>
      </Specimen>
      <Specimen title="Read-only">
        <RowReadOnlyProvider readOnly>
          <TaskTable label="Read-only tasks" />
        </RowReadOnlyProvider>
      </Specimen>
      <Specimen title="Date picker">
        <ReviewDay />
      </Specimen>
    </WebPartRoot>
  )
}

function TaskTable({ label }: { readonly label: string }) {
  // `exampleTasks` is passed uncalled, so it runs once for each mounted table, and an edit in one
  // table doesn't show in the others.
  const [tasks, setTasks] = useState(exampleTasks)
  const [statuses, setStatuses] = useState(STATUSES)
  const scope = useExampleScope(setStatuses)

  const columns = useMemo<readonly TableColumn<ExampleTask>[]>(() => {
    // Works on the latest tasks that React hands it, not on the ones of this render. That is why
    // the columns can be kept until the statuses change, without `tasks` among the dependencies,
    // and why overlapping commits don't undo one another.
    const patch = (id: string, change: Partial<ExampleTask>) =>
      setTasks((all) => all.map((task) => (task.id === id ? { ...task, ...change } : task)))
    return [
      {
        key: 'title',
        header: 'Task',
        width: '300px',
        // A refused title is dropped after the same delay as an accepted one is saved, so the task
        // then still has its old title.
        cell: (task) => (
          <TitleEditor
            task={task}
            clickToRename
            finished={task.status === 'done'}
            onOpen={() => {}}
            onCommit={(title) => setTimeout(() => title !== REFUSED_NAME && patch(task.id, { title }), SAVE_MS)}
          />
        ),
      },
      {
        key: 'status',
        header: 'Status',
        width: '160px',
        cell: (task) => (
          <XeluStatusPill task={task} statusColumns={statuses} onCommit={(status) => patch(task.id, { status })} />
        ),
      },
      {
        key: 'assignee',
        header: 'Assignee',
        width: '160px',
        // `nameOf` looks at the user id first, so an agent's name appears only if the patch leaves
        // the task without a user id.
        cell: (task) => (
          <XeluAssigneeEditor
            task={task}
            displayName={nameOf(task)}
            userOptions={PEOPLE}
            agentOptions={AGENTS}
            onCommit={(assignee) => patch(task.id, assignee)}
          />
        ),
      },
      {
        key: 'priority',
        header: 'Priority',
        width: '140px',
        cell: (task) => <XeluPriorityPill task={task} onCommit={(priority) => patch(task.id, { priority })} />,
      },
      {
        key: 'due',
        header: 'Due',
        width: '120px',
        cell: (task) => (
          <DueDateEditor task={task} statusColumns={statuses} onCommit={(dueDate) => patch(task.id, { dueDate })} />
        ),
      },
    ]
  }, [statuses])
  return (
    <StatusPickerScopeProvider scope={scope}>
      <Table ariaLabel={label} columns={columns} data={tasks} getRowId={({ id }) => id} className="w-full" />
    </StatusPickerScopeProvider>
  )
}

/** Saves as slowly as a server. */
function useExampleScope(setStatuses: (change: (all: readonly StatusColumn[]) => readonly StatusColumn[]) => void) {
  const count = useRef(0)
  // `setStatuses` is a state setter, which React keeps the same between renders, so the scope also
  // stays the same object and its consumers don't render again because of it.
  return useMemo<StatusPickerScope>(() => {
    // The change is a function of the list and is applied after the wait, to the list as it is
    // then. Two saves that overlap therefore both take effect. The result true means that the
    // change was accepted.
    async function save(change: (all: readonly StatusColumn[]) => readonly StatusColumn[]) {
      await new Promise((resolve) => setTimeout(resolve, SAVE_MS))
      setStatuses(change)
      return true
    }
    const update = (key: string, change: Partial<StatusColumn>) =>
      save((all) => all.map((status) => (status.key === key ? { ...status, ...change } : status)))
    return {
      quick: false,
      editIn: () => ({
        // The refused name gives false at once, without the delay. Any other name gives the true
        // of `save`.
        rename: async (key, label) => label !== REFUSED_NAME && update(key, { label }),
        recolor: (key, color) => update(key, { color }),
        remove: (key) => save((all) => all.filter((status) => status.key !== key)),
        // A status whose key is not among `keys` gets -1 and moves to the front: a, b, c sorted by
        // the keys b, a becomes c, b, a.
        reorder: (keys) => save((all) => all.toSorted((a, b) => keys.indexOf(a.key) - keys.indexOf(b.key))),
      }),
      createIn: () => async (label) => {
        // Counted before the wait, so two statuses created at the same time get "new-1" and
        // "new-2". The key is returned after the status was added, when it can be looked up in the
        // list.
        const key = `new-${++count.current}`
        await save((all) => [...all, { key, label, color: STATUS_COLOR_HEX.default }])
        return key
      },
    }
  }, [setStatuses])
}

/**
 * With neither id, or with one that nobody has, the search finds nothing and the label for
 * unassigned tasks is shown.
 */
function nameOf({ assigneeUserId, assigneeAgentId }: AssigneePatch): string {
  const id = assigneeUserId ?? assigneeAgentId
  return [...PEOPLE, ...AGENTS].find((person) => person.id === id)?.label ?? UNASSIGNED_LABEL
}

/**
 * `onChange` is required but stays silent here, because `onCalendarDayChange` is given. The state
 * thus holds a plain day such as "2025-03-05", which the picker also takes as its value.
 */
function ReviewDay() {
  const [day, setDay] = useState<string | null>(null)
  return <DatePicker label="Review" value={day} onChange={() => {}} onCalendarDayChange={setDay} quickOptions />
}
