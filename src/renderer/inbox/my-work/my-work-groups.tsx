/*
 * Draws the my work list as sections of task rows under one line of column headings.
 * `MyWorkGroups` takes a flat list, folds it back into sections, and compares it by object
 * identity with the newest list. Whatever is missing from the newest is still rendered, but
 * invisibly, so that the rows around it don't move. The rows keep no task state of their own:
 * marks, toggling and opening come from the caller and are handed down unchanged.
 */
import { useId } from 'react'
import type { MyWorkSection, MyWorkTask } from '../../../bridge/inbox/my-work'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import { useOwnPhoto } from '../../shared/faces/person-photo'
import { DUE_LOOK } from '../../shared/tasks/card-due'
import { AssigneeFace } from '../rows/inbox-faces'
import { InboxActionOutcome, InboxRowDetail, ROW_CLASS, ROWS_CLASS, RowTitle } from '../rows/row-parts'
import { TaskCircle } from '../tasks/inbox-task-row'
import type { TaskMark } from '../tasks/task-marks'
import { taskTitle } from '../tasks/task-text'
import { MY_WORK_COPY } from './my-work-copy'

// By the server's words. One that isn't here gets the plain colour.
const DUE_TONE: Readonly<Record<string, string>> = DUE_LOOK
/**
 * A section whose tone is null takes `strong`. A tone that isn't listed finds no class, so the
 * heading keeps its inherited colour.
 */
const GROUP_TONE: Readonly<Record<string, string>> = {
  overdue: 'text-destructive',
  today: 'text-warning',
  strong: 'text-primary',
  muted: 'text-secondary',
}

/** A narrow page gives the assignee's room to the titles. */
const COLUMNS = {
  status: 'flex w-28 shrink-0',
  assignee: 'flex w-18 shrink-0 @max-2xl:sr-only',
  due: 'w-18 shrink-0 truncate text-right',
}

type RowActions = {
  readonly openedId: string | null
  readonly markOf: (task: MyWorkTask) => TaskMark
  readonly onToggle: (task: MyWorkTask) => void
  /** Also called for the task that is open already. */
  readonly onOpen: (task: MyWorkTask) => void
}

/** Each section stands before its tasks. */
type Entry = MyWorkSection | MyWorkTask

type GroupsProps = RowActions & {
  /** Also those that have left the list, while all keep their places. */
  readonly entries: readonly Entry[]
  /**
   * What the data lists now. Tasks are matched by reference, so an entry that is still listed must
   * be the same object here as in `entries`; an equal copy would count as having left.
   */
  readonly newest: readonly Entry[]
  /** The tasks that wait to be deleted. */
  readonly hiddenIds: ReadonlySet<string>
}

export function MyWorkGroups({ entries, newest, hiddenIds, ...actions }: GroupsProps) {
  const listed = new Set(newest)
  // Rebuilt from the order of `entries`, not from each section's own `tasks`, which may lack those
  // that have left. For the entries A, a1, a2, B, b1 with a2 hidden, the result is A with a1, and
  // B with b1.
  const groups: { readonly section: MyWorkSection; readonly tasks: MyWorkTask[] }[] = []
  for (const entry of entries) {
    // Only a section has `tasks`, which tells the two kinds apart. A task waiting to be deleted is
    // dropped, not kept as a gap, and its subtasks go with it. A task that came before any section
    // would be dropped too.
    if ('tasks' in entry) groups.push({ section: entry, tasks: [] })
    else if (!hiddenIds.has(entry.id) && !hiddenIds.has(entry.parentTaskId ?? '')) groups.at(-1)?.tasks.push(entry)
  }
  return (
    <div className="grid grid-cols-1 gap-y-2">
      <div aria-hidden className="flex gap-3 text-muted type-label">
        <span className="w-6 shrink-0" />
        <span className="flex-1">{MY_WORK_COPY.columnTask}</span>
        <span className={COLUMNS.status}>{MY_WORK_COPY.columnStatus}</span>
        <span className={COLUMNS.assignee}>{MY_WORK_COPY.columnAssignee}</span>
        <span className={COLUMNS.due}>{MY_WORK_COPY.columnDue}</span>
      </div>
      {groups.map(
        ({ section, tasks }) =>
          tasks.length > 0 && <MyWorkGroup key={section.key} {...{ section, tasks, listed, ...actions }} />,
      )}
    </div>
  )
}

type GroupProps = RowActions & {
  readonly section: MyWorkSection
  /**
   * Never empty, as groups without tasks are skipped, but it may hold nothing except tasks that
   * have left.
   */
  readonly tasks: readonly MyWorkTask[]
  readonly listed: ReadonlySet<Entry>
}

function MyWorkGroup({ section: { key, label, tone }, tasks, listed, ...actions }: GroupProps) {
  const headingId = useId()
  // Counts just the tasks still listed: three rows of which one has left show 2. At zero the whole
  // section turns invisible, heading included, yet keeps its height.
  const count = tasks.filter((task) => listed.has(task)).length
  // Without a label there is no heading to point to, so the section is named with a view's wording
  // instead: "Done" for the key `done`, "Overdue" for any other.
  const name =
    label === null
      ? { 'aria-label': MY_WORK_COPY.views[key === 'done' ? 'done' : 'overdue'] }
      : { 'aria-labelledby': headingId }
  return (
    <section {...name} className={cx(count === 0 && 'invisible')}>
      {label !== null && (
        <h3 id={headingId} className={cx('flex min-h-8 items-center gap-2 type-heading', GROUP_TONE[tone ?? 'strong'])}>
          {label} <span className="text-muted tabular-nums type-caption">{count}</span>
        </h3>
      )}
      <ul className={ROWS_CLASS}>
        {tasks.map((task) => (
          <MyWorkRow key={task.id} task={task} hasLeft={!listed.has(task)} {...actions} />
        ))}
      </ul>
    </section>
  )
}

type RowProps = RowActions & { readonly task: MyWorkTask; readonly hasLeft: boolean }

/**
 * A row that has left stays in the layout, but `invisible` keeps it from being seen, focused or
 * read out. `data-task-id` is how the tab view finds the rows when it has to move the focus.
 */
function MyWorkRow({ task, hasLeft, openedId, markOf, onToggle, onOpen }: RowProps) {
  const titleId = useId()
  const photo = useOwnPhoto() // Every task here is the person's own.
  // Without a `due` the last cell is empty but keeps its width, so the columns still line up.
  const { id, status, assigneeName, due } = task
  const title = taskTitle(task)
  const mark = markOf(task)
  // `aria-current` gets undefined instead of false, which leaves the attribute out of the rows
  // that aren't open.
  const current = id === openedId
  // Shared by the title and the assignee's face, so both open the same task.
  const open = () => onOpen(task)
  return (
    <li
      aria-labelledby={titleId}
      aria-current={current || undefined}
      data-task-id={id}
      className={cx(ROW_CLASS, hasLeft && 'invisible')}
    >
      <TaskCircle title={title} mark={mark} canEdit onPress={() => onToggle(task)} />
      <div className="grid min-w-0 flex-1 grid-cols-1">
        <RowTitle
          id={titleId}
          title={title}
          opener={{ mark: `task:${id}`, current, onOpen: open }}
          className={cx(task.done && 'text-muted line-through')}
        />
        <InboxRowDetail text={task.contextLabel} reason={null} />
        <InboxActionOutcome message={mark.message === null ? null : { text: mark.message, failed: true }} />
      </div>
      <span className={COLUMNS.status}>
        <Pill tone={status.tone}>{status.label}</Pill>
      </span>
      <span className={COLUMNS.assignee}>
        <AssigneeFace who={assigneeName === null ? null : { name: assigneeName, photo }} onOpen={open} />
      </span>
      <span data-tip-cut className={cx(COLUMNS.due, 'text-secondary type-caption')}>
        <span className={DUE_TONE[due?.tone ?? '']}>{due?.text}</span>
        {due?.tone === 'overdue' && <span className="sr-only"> {MY_WORK_COPY.overdueSrText}</span>}
      </span>
    </li>
  )
}
