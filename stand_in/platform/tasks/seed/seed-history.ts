/*
 * Writes a past for one task, from its creation to its present state, as 23 changes in order of
 * time. The latest values are read from the task, so it has to be complete before this runs.
 */
import type { ChangeOrigin } from '../../../../src/bridge/tasks/task-detail'
import { HOUR_MS } from '../../../../src/bridge/time/time-units'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { Change, StoredTask, TaskValues } from '../task-model'
import { capitalized, durationText } from '../writes/task-changes'

/** Enough to make the history longer than one page. */
const TIME_ENTRIES = 18

const { noor, idris, tomasz } = PEOPLE

/** The changes that brought an urgent task of Idris's, in progress and estimated, to where it is. */
export function seedHistory(task: StoredTask, startedAt: number) {
  // The id rests on the hour, so no two changes of a task may share one.
  function add(
    hoursAgo: number,
    actorName: string,
    origin: ChangeOrigin,
    [field, before, after]: Texts,
    values?: Values,
  ) {
    const text: Change['text'] = { field, before, after }
    const id = stableId('change', `${task.id}/${hoursAgo}`)
    const at = startedAt - hoursAgo * HOUR_MS
    task.changes.push({ id, at, actorName, origin, text, values: values ?? null, undoes: null })
  }
  // Only the old value is given; the new one is whatever the task holds now.
  const from = <Key extends keyof TaskValues>(key: Key, value: TaskValues[Key]): Values => ({
    before: { [key]: value },
    after: { [key]: task[key] },
  })

  add(96, noor.name, 'web', ['Created', null, task.title])
  add(95, noor.name, 'web', ['Assignee', null, idris.name], from('assignee', null))
  add(94, idris.name, 'desktop', ['Status', 'To do', 'In progress'], from('status', 'open'))
  // Runs from 72 to 55 hours back, clear of the other changes, with 10 to 27 minutes each.
  for (let entry = 0; entry < TIME_ENTRIES; entry++) {
    add(72 - entry, tomasz.name, 'api', ['Tracked time', null, durationText((10 + entry) * 60_000)])
  }
  // A task without an estimate would show a duration of zero here.
  add(21, 'Survey', 'agent', ['Estimate', null, durationText(task.estimateMs ?? 0)], from('estimateMs', null))
  add(9, 'Deadline rule', 'automation', ['Priority', 'High', capitalized(task.priority)], from('priority', 'high'))
}

type Texts = readonly [field: string, before: string | null, after: string]
type Values = NonNullable<Change['values']>
