import type { ReactNode, Ref } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { Bone } from '../../shared/states/skeleton'
import { PersonFace } from '../common/person-face'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel, moreMembers } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'

const FACES_MAX = 3
const BOX_CLASS = '@container/tools shrink-0'
const ROW_CLASS = 'flex flex-wrap items-center gap-2 px-4 py-2 sm:px-8'

type TasksToolsProps = {
  readonly people: readonly TaskPerson[]
  readonly onAddTask: (anchor: HTMLElement) => void
  /** The controls of the view. */
  readonly children?: ReactNode
  /** Gets the element at the row's end, for what the view itself puts there. */
  readonly endRef: Ref<HTMLDivElement>
  /** The view still shows the last place. */
  readonly isEndInert: boolean
}

/** The row above every view. */
export function TasksTools({ people, onAddTask, children, endRef, isEndInert }: TasksToolsProps) {
  return (
    <div data-tools-row className={BOX_CLASS}>
      <div className={ROW_CLASS}>
        <MembersPlace>
          <Members people={people} />
        </MembersPlace>
        <Button size="bar" aria-haspopup="dialog" onClick={({ currentTarget }) => onAddTask(currentTarget)}>
          <TaskIcon name="plus" />
          {TASKS_COPY.addTask}
        </Button>
        {children}
        <div ref={endRef} inert={isEndInert} className="ml-auto flex items-center gap-2 empty:hidden" />
      </div>
    </div>
  )
}

/** Keeps the faces' room before they are known, so that no button moves. In a narrow row the tools need it more. */
function MembersPlace({ children }: { readonly children?: ReactNode }) {
  return <div className="w-22 shrink-0 @max-3xl/tools:hidden">{children}</div>
}

function Members({ people }: { people: readonly TaskPerson[] }) {
  if (people.length === 0) return null
  const label = fieldLabel(TASKS_COPY.members, people.map(({ name }) => name).join(', '))
  return (
    <div role="img" aria-label={label} data-tip={label} className="flex w-fit items-center gap-1.5">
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

export function TasksToolsSkeleton() {
  return (
    <div aria-hidden data-tools-row className={BOX_CLASS}>
      <div className={ROW_CLASS}>
        <MembersPlace />
        <Bone className="h-8 w-28" />
      </div>
    </div>
  )
}
