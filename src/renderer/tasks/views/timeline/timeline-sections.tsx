/*
 * Splits the tasks into one group for each list and draws each group as a section. Grouping sorts
 * first and then shares out the tasks, so the chosen order holds within each list. A section
 * renders the rows near the viewport and adds invisible marks for linked tasks further away, so
 * that dependency lines still have an end to reach. The heights of the rows left out are made up
 * by padding, which relies on rows of one fixed height.
 */
import { memo, useMemo } from 'react'
import type { Task, TaskList } from '../../../../bridge/tasks/task'
import type { TimelineViewData } from '../../../../bridge/tasks/task-view'
import { IconButton } from '../../../shared/controls/icon-button'
import { cx } from '../../../shared/cx'
import { useVirtualItems } from '../../../shared/layout/use-virtual-items'
import { TaskIcon } from '../../common/task-icon'
import { collapseLabel } from '../../common/task-labels'
import { NAME_CELL_CLASS, ROW_CLASS, ROW_PX } from './rows/row-look'
import { type AddRowProps, TimelineAddRow } from './rows/timeline-add-row'
import { FarMark, TimelineRow, TodayLine } from './rows/timeline-row'
import { sortTimelineTasks, type TimelineChoices } from './timeline-choices'
import { NO_DATE_COPY } from './timeline-copy'

const OVERSCAN = 6
/**
 * Defined outside the component, so the function stays the same from one render to the next.
 */
const sizeOf = () => ROW_PX

type ListGroup = { readonly list: TaskList; readonly tasks: readonly Task[] }

/** Holds the tasks whose list the view doesn't name. */
const OTHER_LIST: TaskList = {
  id: 'other',
  name: NO_DATE_COPY.noList,
  folderId: '',
  folderName: '',
  statuses: [],
  canAdd: false,
}

/** Every list gets a group, so that an empty one can be drawn on. */
export function listGroups(lists: TimelineViewData['lists'], tasks: readonly Task[], sort: TimelineChoices['sort']) {
  // The key type allows null because a task may have no list. The lookup then finds nothing and
  // the task goes to the other tasks.
  const byId = new Map<string | null, TaskList>(lists.map((list) => [list.id, list]))
  // A map keeps the order of insertion, so the groups follow the order of `lists`, and the group
  // for other tasks comes last if it is needed.
  const byList = new Map(lists.map((list): [TaskList, Task[]] => [list, []]))
  for (const task of sortTimelineTasks(tasks, sort)) {
    // The shared constant is used as the key, so all such tasks land in one group, and the section
    // can recognise it by identity and leave out the adding row.
    const list = byId.get(task.listId) ?? OTHER_LIST
    if (!byList.has(list)) byList.set(list, [])
    byList.get(list)?.push(task)
  }
  return [...byList].map(([list, tasks]): ListGroup => ({ list, tasks }))
}

type TimelineSectionProps = Omit<AddRowProps, 'list'> & {
  readonly group: ListGroup
  readonly title: string
  readonly choices: TimelineChoices
  readonly picked: ReadonlySet<string>
  /** The tasks that a dependency line starts or ends at. */
  readonly linked: ReadonlySet<string>
  /** The task whose quick card is open. Its row stays rendered. */
  readonly cardId: string | null
  /** The task as it is to be drawn now. */
  readonly preview: (task: Task) => Task
}

/** A list's head, its rows and its adding row. Only the rows near the viewport are rendered. */
export const TimelineSection = memo(function TimelineSection(props: TimelineSectionProps) {
  // What remains in `adding` goes to the adding row as it is. `shared` is part of it and is read
  // here as well, for the rows.
  const { group, title, choices, picked, linked, cardId, preview, ...adding } = props
  const { list, tasks } = group
  const { shared } = adding
  const isOpen = !choices.collapsed.has(list.id)
  // A folded list has no items at all, so it gets neither rows nor marks for lines, though its
  // head still shows the full count.
  const items = useMemo(() => (isOpen ? tasks.map((task) => ({ key: task.id, task })) : []), [isOpen, tasks])
  const { listProps, rendered, before, after } = useVirtualItems({ items, sizeOf, heldKey: cardId, overscan: OVERSCAN })
  const renderedIds = new Set(rendered.map(({ item }) => item.key))
  // The index is the task's place in the whole list, not among the rendered rows, since the mark's
  // height on the page is found from it. With 200 tasks, rows 0 to 20 rendered, and `t0` and
  // `t199` linked, only `t199` gets a mark, with index 199.
  const far = items.flatMap(({ key, task }, index) => (linked.has(key) && !renderedIds.has(key) ? { task, index } : []))

  return (
    <section aria-label={title} className="border-border border-b">
      <div className={ROW_CLASS}>
        <div className={NAME_CELL_CLASS}>
          <IconButton
            label={collapseLabel(isOpen, title)}
            size="icon-small"
            aria-expanded={isOpen}
            className="-ml-2 bg-transparent!"
            onClick={() => choices.toggleList(list.id)}
          >
            <TaskIcon name="next" className={cx('size-4 transition-transform', isOpen && 'rotate-90')} />
          </IconButton>
          <h3 dir="auto" data-tip-cut className="truncate type-strong">
            {title}
          </h3>
          <span className="pl-1 text-muted tabular-nums type-caption">{tasks.length}</span>
        </div>
        <div style={shared.grid} className="relative">
          <TodayLine at={shared.todayAt} />
        </div>
      </div>
      <div {...listProps} style={{ paddingTop: before, paddingBottom: after }} className="relative">
        {rendered.map(({ item: { key, task }, gap }) => (
          <TimelineRow key={key} task={preview(task)} picked={picked.has(key)} shared={shared} gap={gap} />
        ))}
        {far.length > 0 && (
          <div className="invisible absolute top-0 right-0 left-(--name)">
            {far.map(({ task, index }) => (
              <FarMark key={task.id} task={preview(task)} index={index} axis={shared.axis} />
            ))}
          </div>
        )}
      </div>
      {isOpen && list !== OTHER_LIST && <TimelineAddRow list={list} {...adding} />}
    </section>
  )
})
