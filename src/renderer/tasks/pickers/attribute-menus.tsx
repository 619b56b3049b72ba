// The menus that pick one attribute of a task. None saves or closes itself on a pick: that is its caller's to do.
import type { ReactNode } from 'react'
import { TASK_PRIORITIES, type TaskPerson, type TaskPriority, type TaskStatus } from '../../../bridge/tasks/task'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { PriorityFlag } from '../../shared/tasks/priority-flag'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { type Anchored, PickerCard, PickerNote } from './picker-card'
import { CutText, PickerList, type PickerOption } from './picker-list'
import type { AgentsState } from './use-task-agents'
import { AssigneeFace, StatusPill } from './value-marks'

/**
 * Keeps an agent's key apart from a person's, since the list needs keys that are unique across all
 * its groups. An id of 7 gives "7" for a person and "agent:7" for an agent.
 */
const AGENT_KEY_PREFIX = 'agent:'
/**
 * Stands for nobody. The menus find no person with this key, so their lookup falls through to
 * null, which is what they then report.
 */
const UNASSIGNED_KEY = ':unassigned'

/**
 * A null in `current` or in `onPick` means that the task has no assignee.
 */
type AssigneeMenuProps = Anchored & {
  readonly people: readonly TaskPerson[]
  readonly agents: AgentsState
  readonly current: TaskPerson | null
  readonly onPick: (assignee: TaskPerson | null) => void
}

/**
 * Lists people, then agents, then the unassigned row. The picked key is looked up across people
 * and agents together, so both kinds come back through the same `onPick`.
 */
export function TaskAssigneeMenu({ people, agents, current, onPick, ...card }: AssigneeMenuProps) {
  // Until the agents are ready, their group is empty and the list leaves it out. People can be
  // picked meanwhile, and a failed read adds a note under the list.
  const listed = agents.status === 'ready' ? agents.agents : []
  // Compares keys rather than ids, so an agent and a person who share an id aren't both checked. A
  // null `current` checks the unassigned row.
  const option = (person: TaskPerson | null) => personOption(person, people, keyOf(person) === keyOf(current))
  return (
    <PickerCard {...card} label={TASKS_COPY.assignee} width="w-72" tall>
      <PickerList
        label={TASKS_COPY.assignee}
        searchLabel={PANEL_COPY.searchAssignee}
        noMatch={PANEL_COPY.noMatch}
        groups={[
          { label: PANEL_COPY.people, options: people.map(option) },
          { label: PANEL_COPY.agents, options: listed.map(option) },
          { label: null, options: [option(null)] },
        ]}
        onPick={(key) => onPick([...people, ...listed].find((person) => keyOf(person) === key) ?? null)}
      />
      {agents.status === 'failed' && <PickerNote role="status">{PANEL_COPY.agentsUnread}</PickerNote>}
    </PickerCard>
  )
}

type PersonMenuProps = Anchored & {
  readonly people: readonly TaskPerson[]
  /** Null marks nobody, and undefined marks no option. */
  readonly currentId: string | null | undefined
  readonly onPick: (person: TaskPerson | null) => void
  /** Stands in place of the list. */
  readonly note?: ReactNode
}

/** People only. */
export function TaskPersonMenu({ people, currentId, onPick, note, ...card }: PersonMenuProps) {
  // The added null becomes the unassigned row. Its id is turned into null before the comparison,
  // so a null `currentId` checks it, while undefined equals neither an id nor null and leaves all
  // rows unchecked.
  const options = [...people, null].map((person) => personOption(person, people, (person?.id ?? null) === currentId))
  return (
    <PickerCard {...card} label={TASKS_COPY.assignee}>
      {note ?? (
        <PickerList
          label={TASKS_COPY.assignee}
          groups={[{ label: null, options }]}
          onPick={(key) => onPick(people.find((person) => keyOf(person) === key) ?? null)}
        />
      )}
    </PickerCard>
  )
}

type StatusMenuProps = Anchored & {
  readonly statuses: readonly TaskStatus[]
  /** A status key. */
  readonly current: string | null
  readonly onPick: (status: TaskStatus) => void
}

/**
 * Each row shows a pill but is searched by the status label, and the key from the list is turned
 * back into the whole status for the caller.
 */
export function TaskStatusMenu({ statuses, current, onPick, ...card }: StatusMenuProps) {
  const options = statuses.map((status) => ({
    key: status.key,
    text: status.label,
    content: <StatusPill status={status} />,
    selected: status.key === current,
  }))
  // There is no row for an empty status, so a key that matches none is dropped instead of being
  // reported as null.
  function pick(key: string) {
    const status = statuses.find((candidate) => candidate.key === key)
    if (status) onPick(status)
  }
  return (
    <PickerCard {...card} label={TASKS_COPY.status}>
      <PickerList
        label={TASKS_COPY.status}
        searchLabel={TASKS_COPY.searchStatuses}
        noMatch={TASKS_COPY.noStatusesMatch}
        groups={[{ label: null, options }]}
        onPick={pick}
      />
    </PickerCard>
  )
}

type PriorityMenuProps = Anchored & {
  readonly current: TaskPriority | null
  readonly onPick: (priority: TaskPriority) => void
}

export function TaskPriorityMenu({ current, onPick, ...card }: PriorityMenuProps) {
  // The row for no priority has padded text in place of a flag.
  const options = TASK_PRIORITIES.map((priority) => ({
    key: priority,
    text: PRIORITY_LABELS[priority],
    content:
      priority === 'none' ? (
        <span className="pl-4">{PRIORITY_LABELS.none}</span>
      ) : (
        <PriorityFlag priority={priority} className="type-body" />
      ),
    selected: priority === current,
  }))
  return (
    <PickerCard {...card} label={TASKS_COPY.priority} width="w-48">
      <PickerList
        label={TASKS_COPY.priority}
        groups={[{ label: null, options }]}
        onPick={(key) => onPick(TASK_PRIORITIES.find((priority) => priority === key) ?? 'none')}
      />
    </PickerCard>
  )
}

/** The place's people, led by an assignee who isn't one of them. */
export function rosterWith(assignee: TaskPerson | null, people: readonly TaskPerson[]): readonly TaskPerson[] {
  // Matches by id. The same array comes back when there is nobody to add; otherwise a new one is
  // made, and the given roster isn't changed.
  return !assignee || people.some(({ id }) => id === assignee.id) ? people : [assignee, ...people]
}

/**
 * The one source of row keys: rows are built, checked and looked up with it, so a change here
 * reaches all three together.
 */
function keyOf(person: TaskPerson | null): string {
  if (!person) return UNASSIGNED_KEY
  return person.agent ? `${AGENT_KEY_PREFIX}${person.id}` : person.id
}

/**
 * The name goes in twice: as `text`, which is searched and spoken, and inside `content`, which is
 * what the row shows beside the face.
 */
function personOption(person: TaskPerson | null, people: readonly TaskPerson[], selected: boolean): PickerOption {
  const text = person?.name ?? TASKS_COPY.unassigned
  const content = (
    <>
      <AssigneeFace person={person} people={people} />
      <CutText>{text}</CutText>
    </>
  )
  return { key: keyOf(person), text, content, selected }
}
