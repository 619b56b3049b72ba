/*
 * Draws the one menu that belongs to the pressed chip of the add panel. The menu's name selects a
 * picker, and a pick goes back through one of the callbacks in the props before the menu closes;
 * nothing that was picked is stored here. The list menu is put together in this file, with the
 * placed lists grouped by path and the recent ones on top, while the other four come from the
 * shared pickers.
 */
import type { TaskPerson, TaskPriority, TaskStatus } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { TaskIcon } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { TaskPersonMenu, TaskPriorityMenu, TaskStatusMenu } from '../pickers/attribute-menus'
import { TaskDueMenu } from '../pickers/date-menus'
import { type Anchored, PickerCard, PickerNote } from '../pickers/picker-card'
import { CutText, type PickerGroup, PickerList, type PickerOption } from '../pickers/picker-list'
import type { ChoiceRead, PlacedList } from './add-task-choices'

/**
 * Sets apart the two options that one list can have. `Tenders` has the key `Tenders` in its own
 * group and `recent:Tenders` in the recent one, and `TaskListMenu` takes the prefix off again, so
 * both reach `onPick` as `Tenders`.
 */
const RECENT_KEY_PREFIX = 'recent:'

export type AddTaskMenuName = 'list' | 'status' | 'assignee' | 'due' | 'priority'
type PeopleRead = ChoiceRead<readonly TaskPerson[]>

type AddTaskMenusProps = {
  readonly menu: { readonly name: AddTaskMenuName; readonly anchor: HTMLElement }
  readonly placed: readonly PlacedList[]
  readonly listId: string | null
  readonly recentListIds: readonly string[]
  readonly statuses: readonly TaskStatus[]
  readonly statusKey: string | null
  readonly people: PeopleRead
  readonly personId: string | null
  readonly dueDay: string | null
  readonly priority: TaskPriority
  readonly today: string
  readonly onList: (listId: string) => void
  readonly onStatus: (statusKey: string) => void
  readonly onPerson: (person: TaskPerson | null) => void
  readonly onDue: (day: string | null) => void
  readonly onPriority: (priority: TaskPriority) => void
  readonly onClose: () => void
}

/** The menu of the chip that was pressed. A pick closes it. */
export function AddTaskMenus({ menu, people, onClose, ...props }: AddTaskMenusProps) {
  const card = { anchor: menu.anchor, onClose }
  // Hands the pick on first and closes second. It is generic so that the pickers keep their own
  // value types, null included where a person or a day can be cleared.
  function closing<Value>(apply: (value: Value) => void) {
    return (value: Value) => {
      apply(value)
      onClose()
    }
  }
  switch (menu.name) {
    case 'list':
      return (
        <TaskListMenu
          {...card}
          lists={props.placed}
          currentId={props.listId}
          recentIds={props.recentListIds}
          onPick={closing(props.onList)}
        />
      )
    case 'status':
      // The picker hands over a whole status, but the panel keeps only its key.
      return (
        <TaskStatusMenu
          {...card}
          statuses={props.statuses}
          current={props.statusKey}
          onPick={closing(({ key }) => props.onStatus(key))}
        />
      )
    case 'assignee':
      // The menu opens even before the people are there: it has no options then, and the note says
      // why.
      return (
        <TaskPersonMenu
          {...card}
          people={people.read.status === 'ready' ? people.read.data : []}
          currentId={props.personId}
          note={people.read.status === 'ready' ? null : <PeopleNote people={people} />}
          onPick={closing(props.onPerson)}
        />
      )
    case 'due':
      return <TaskDueMenu {...card} day={props.dueDay} today={props.today} onPick={closing(props.onDue)} />
    case 'priority':
      return <TaskPriorityMenu {...card} current={props.priority} onPick={closing(props.onPriority)} />
  }
}

/**
 * Drawn only while the people aren't ready, so a read that isn't loading here has failed and gets
 * the retry.
 */
function PeopleNote({ people: { read, retry } }: { people: PeopleRead }) {
  if (read.status === 'loading') return <PickerNote role="status">{TASKS_COPY.loadingPeople}</PickerNote>
  return (
    <PickerNote role="alert">
      {TASKS_COPY.peopleFailed}{' '}
      <Button variant="link" onClick={retry}>
        {TASKS_COPY.tryAgain}
      </Button>
    </PickerNote>
  )
}

type TaskListMenuProps = Anchored & {
  readonly lists: readonly PlacedList[]
  readonly currentId: string | null
  readonly recentIds: readonly string[]
  readonly onPick: (listId: string) => void
}

function TaskListMenu({ lists, currentId, recentIds, onPick, ...card }: TaskListMenuProps) {
  return (
    <PickerCard {...card} label={TASKS_COPY.listLabel} width="w-80">
      <PickerList
        label={TASKS_COPY.listLabel}
        searchLabel={TASKS_COPY.searchLists}
        noMatch={TASKS_COPY.noListsMatch}
        groups={listGroups(lists, currentId, recentIds)}
        onPick={(key) => onPick(key.replace(RECENT_KEY_PREFIX, ''))}
      />
    </PickerCard>
  )
}

/** The recent lists, then a group for each run of lists with the same path. */
function listGroups(lists: readonly PlacedList[], currentId: string | null, recentIds: readonly string[] = []) {
  const groups: { label: string; options: PickerOption[] }[] = []
  for (const placed of lists) {
    // Looks at the last group only, so lists of one path must stand next to each other. The paths
    // A, A, B, A make three groups, and the last is labelled A again.
    if (groups.at(-1)?.label !== placed.path) groups.push({ label: placed.path, options: [] })
    groups.at(-1)?.options.push(listOption(placed, currentId))
  }
  // Null when there is nothing recent to offer, so that no empty group stands on top.
  const recent = recentGroup(lists, currentId, recentIds)
  return recent ? [recent, ...groups] : groups
}

function recentGroup(
  lists: readonly PlacedList[],
  currentId: string | null,
  recentIds: readonly string[],
): PickerGroup | null {
  // Keeps the order of the recent ids and drops an id that is no longer among the lists: `flatMap`
  // flattens the empty array away.
  const recent = recentIds.flatMap((id) => lists.find(({ list }) => list.id === id) ?? [])
  const options = recent.map((placed) => listOption(placed, currentId, { isRecent: true }))
  return options.length > 0 ? { label: TASKS_COPY.recentLists, options } : null
}

/** A recent list stands in two groups, so it has a key of its own there, and shows its path. */
function listOption({ list, path }: PlacedList, currentId: string | null, { isRecent = false } = {}): PickerOption {
  // The path is drawn by CSS from `data-tip`, so it isn't part of the option's own text.
  const content = (
    <>
      <TaskIcon name="listDots" className="size-4 text-muted" />
      <CutText className="grow">{list.name}</CutText>
      {isRecent && (
        <span
          data-tip={path}
          className="max-w-32 shrink-0 truncate text-muted type-caption after:content-[attr(data-tip)]"
        />
      )}
    </>
  )
  // `selected` compares the id of the list and not the key, so the current list is marked in both
  // groups.
  return {
    key: isRecent ? RECENT_KEY_PREFIX + list.id : list.id,
    text: list.name,
    content,
    selected: list.id === currentId,
  }
}
