// The small pictures of a task's values, the same in menus, rows, cards and the panel.
import type { Task, TaskPerson, TaskStatus } from '../../../bridge/tasks/task'
import type { FieldChoice } from '../../../bridge/tasks/task-fields'
import { Pill } from '../../shared/controls/pill'
import { cx } from '../../shared/cx'
import { PersonFace } from '../common/person-face'
import { TaskIcon } from '../common/task-icon'
import { pictureOf } from '../common/task-labels'
import { TASKS_COPY } from '../common/tasks-copy'
import { TONE_FILL } from '../structure/place-marks'
import { CutText } from './picker-list'

export function StatusPill({ status }: { status: TaskStatus }) {
  return <Pill tone={status.tone}>{status.label}</Pill>
}

/** An empty dashed circle stands for nobody. */
export function AssigneeFace({ person, people }: { person: TaskPerson | null; people: readonly TaskPerson[] }) {
  if (person) return <PersonFace person={person} people={people} />
  return <span aria-hidden className="size-5.5 shrink-0 rounded-full border border-edge border-dashed" />
}

export function ToneDot({ tone }: { tone: FieldChoice['tone'] }) {
  return <span aria-hidden className={cx('size-2 shrink-0 rounded-full', tone ? TONE_FILL[tone] : 'bg-edge')} />
}

/** An option of a dropdown or labels field. */
export function Choice({ option: { label, tone } }: { option: FieldChoice }) {
  return (
    <span className="inline-flex min-w-0 items-center gap-1.5">
      <ToneDot tone={tone} />
      <CutText>{label}</CutText>
    </span>
  )
}

/** The task's first picture and how many more it has. Without that picture, only their number. */
export function PictureThumb({ task: { title, picture, pictureCount } }: { task: Task }) {
  if (picture === null) {
    return (
      <span data-tip={TASKS_COPY.picturesOnWeb} className="inline-flex">
        <Pill tone="gray">
          <TaskIcon name="image" />
          {pictureCount}
        </Pill>
      </span>
    )
  }
  return (
    <span className="inline-flex items-center gap-1.5 text-muted type-caption">
      <img src={picture} alt={pictureOf(title)} draggable={false} className="h-6 w-9 rounded-tick object-cover" />
      {pictureCount > 1 && `+${pictureCount - 1}`}
    </span>
  )
}
