/*
 * Shows the icons, faces, priority flags and taskless states of the task screens side by side,
 * filled with fixed sample data. Icons and priorities are listed from the tables that define them,
 * so an entry added there appears here without an edit. The states have nothing behind them: the
 * retry of the failed one does nothing.
 */
import { TASK_PRIORITIES, type TaskPerson } from '../../../bridge/tasks/task'
import { Specimen } from '../../shared/gallery/specimen'
import { PriorityFlag } from '../../shared/tasks/priority-flag'
import { PersonFace } from './person-face'
import { TASK_ICONS, TaskIcon, type TaskIconName } from './task-icon'
import { TasksEmpty, TasksFailed, TasksNotAvailable, TasksSignedOut, TasksSkeleton } from './tasks-states'

const NAMES = ['Maren Solberg', 'Noor Haddad', 'Idris Okonjo', 'Lucía Ferrer', 'Aiko Hayashi', 'Priya Raman']
/**
 * The names double as ids, and the ids as React keys, so they must be unique. The last entry is an
 * agent without a picture.
 */
const PEOPLE: readonly TaskPerson[] = [
  ...NAMES.map((name) => ({ id: name, name })),
  { id: 'survey', name: 'Survey', agent: { picture: null } },
]
const ICON_NAMES = Object.keys(TASK_ICONS) as TaskIconName[] // The table has exactly these keys.

export const TITLE = 'Tasks'

export function Section() {
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="icons">
        {ICON_NAMES.map((name) => (
          <span key={name} data-tip={name} className="text-secondary">
            <TaskIcon name={name} />
          </span>
        ))}
      </Specimen>
      <Specimen title="faces and priorities">
        {PEOPLE.map((person) => (
          <PersonFace key={person.id} person={person} people={PEOPLE} named />
        ))}
        {TASK_PRIORITIES.map((priority) => (
          <PriorityFlag key={priority} priority={priority} />
        ))}
      </Specimen>
      <TasksFailed reason="unavailable" retrying={false} onRetry={() => {}} />
      <TasksSignedOut />
      <TasksNotAvailable />
      <TasksEmpty />
      <div className="md:col-span-2">
        <TasksSkeleton />
      </div>
    </div>
  )
}
