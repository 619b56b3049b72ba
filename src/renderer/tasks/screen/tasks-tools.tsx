import type { ReactNode } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { PersonFace } from '../common/person-face'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel, moreMembers } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'

const FACES_MAX = 4

type TasksToolsProps = {
  readonly people: readonly TaskPerson[]
  readonly onAddTask: (anchor: HTMLElement) => void
  /** The controls of the view. */
  readonly children?: ReactNode
}

/** The row above every view. */
export function TasksTools({ people, onAddTask, children }: TasksToolsProps) {
  return (
    <div data-tools-row className="flex shrink-0 flex-wrap items-center gap-2 px-4 py-2 sm:px-8">
      <Members people={people} />
      <Button size="bar" aria-haspopup="dialog" onClick={({ currentTarget }) => onAddTask(currentTarget)}>
        <TaskIcon name="plus" />
        {TASKS_COPY.addTask}
      </Button>
      {children}
    </div>
  )
}

function Members({ people }: { people: readonly TaskPerson[] }) {
  if (people.length === 0) return null
  const label = fieldLabel(TASKS_COPY.members, people.map(({ name }) => name).join(', '))
  return (
    <div role="img" aria-label={label} data-tip={label} className="mr-1 flex shrink-0 items-center gap-1.5">
      <span className="flex -space-x-1">
        {people.slice(0, FACES_MAX).map((person) => (
          <PersonFace key={person.id} person={person} people={people} ring />
        ))}
      </span>
      {people.length > FACES_MAX && (
        <span className="text-muted tabular-nums type-caption">{moreMembers(people.length - FACES_MAX)}</span>
      )}
    </div>
  )
}
