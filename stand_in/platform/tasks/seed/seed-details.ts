/*
 * Fills in custom fields, descriptions, tracked time and history for a few tasks that are already
 * in the store. It finds lists by name and the three tasks by their order in "Main hall", so it
 * must run after those are created. Ids are derived from the list or task and a name, which lets
 * field definitions and field values be written apart and still match. Dates are counted from the
 * start time.
 */
import { SWATCH_HEX, type TaskSwatch } from '../../../../src/bridge/tasks/task-colors'
import { MINUTE_MS } from '../../../../src/bridge/time/time-units'
import { PEOPLE, type Person } from '../../company/people'
import { stableId } from '../../company/stable-id'
import { localDay } from '../local-day'
import type { Field, TimeEntry, WorkspaceTasks } from '../task-model'
import { seedHistory } from './seed-history'

/**
 * The value is the label in lower case: "Survey" becomes `survey`, the form in which the tasks
 * below store their choice.
 */
const option = (label: string, swatch: TaskSwatch) => ({ value: label.toLowerCase(), label, color: SWATCH_HEX[swatch] })

// biome-ignore format: one field per line
const HALL_FIELDS: readonly Omit<Field, 'id'>[] = [
  { name: 'Phase', type: 'dropdown', config: { options: [option('Survey', 'blue'), option('Design', 'purple'), option('Tuning', 'green')] } },
  { name: 'Areas', type: 'labels', config: { options: [option('Stage', 'amber'), option('Stalls', 'green'), option('Balcony', 'red')] } },
  { name: 'Progress', type: 'number', config: { min: 0, max: 100, precision: 0, display: 'progress' } },
  { name: 'Budget', type: 'money', config: { currency: 'EUR' } },
  { name: 'Site visit', type: 'date', config: {} },
  { name: 'Reviewer', type: 'person', config: {} },
  { name: 'Approved', type: 'checkbox', config: {} },
  { name: 'Drawing', type: 'text', config: { maxLength: 20 } },
  { name: 'Findings', type: 'long_text', config: {} },
  { name: 'Location', type: 'location', config: {} },
  { name: 'Model', type: 'url', config: { linear: true } },
  { name: 'Reports', type: 'files', config: {} },
]

const ECHO_DESCRIPTION = `Listeners in rows 14 to 16 hear the brass **twice**. The second arrival comes about 95 ms late.

## What to try

- Trace it back from seat 15-22
- Cover the balcony front for one measurement
- Compare with the [first survey](https://harbour-hall.example.com/survey)`

/** Gives the tasks of "Main hall" what only the panel shows: custom fields, a description, time, a history and further lists. */
export function seedDetails(store: WorkspaceTasks, startedAt: number) {
  // Of the type that automations can't set tags in.
  const rooms = store.lists.find(({ name }) => name === 'Guest rooms')
  // If there is no such list, the optional chain skips the arguments as well, so `rooms.id` is
  // never read from undefined.
  rooms?.fields.push({ id: stableId('task-field', `${rooms.id}/Tags`), name: 'Tags', type: 'text', config: {} })

  const hall = store.lists.find(({ name }) => name === 'Main hall')
  // The first three top-level tasks are taken by position. Another order of the seeds would give
  // these details to other tasks.
  const [echo, shapes, estimate] = [...store.tasks.values()].filter((task) => task.list === hall && !task.parentId)
  // A store without this list or with fewer than three such tasks is left as it is, apart from the
  // field added above.
  if (!hall || !echo || !shapes || !estimate) return

  // Definitions and values both get their id here. A name that is spelt differently in the two
  // places gives a value that belongs to no field.
  const fieldId = (name: string) => stableId('task-field', `${hall.id}/${name}`)
  const byId = (byName: object) =>
    Object.fromEntries(Object.entries(byName).map(([name, value]) => [fieldId(name), value]))
  // The id rests on the task and the day, so two entries of one day would share it. The start is
  // always noon in UTC; 90 minutes become 5,400,000 ms.
  const entry = (person: Person, daysAgo: number, minutes: number, description: string | null): TimeEntry => ({
    id: stableId('time-entry', `${echo.id}/${daysAgo}`),
    durationMs: minutes * MINUTE_MS,
    startedAt: `${localDay(startedAt, -daysAgo)}T12:00:00.000Z`,
    description,
    userName: person.name,
    synced: false,
  })

  hall.fields = HALL_FIELDS.map((field) => ({ ...field, id: fieldId(field.name) }))
  echo.description = ECHO_DESCRIPTION
  // The shape of a value follows the type of its field: one option for a dropdown, an array for
  // labels, a day for a date, an id for a person.
  echo.fields = byId({
    Phase: 'survey',
    Areas: ['stalls', 'balcony'],
    Progress: 60,
    Budget: 4800,
    'Site visit': localDay(startedAt, 3),
    Reviewer: PEOPLE.noor.id,
    Approved: true,
    Drawing: 'HH-204 rev. C',
    Findings: 'Strongest between 1 and 2 kHz.\nGone when the balcony is full.',
    Location: 'Stalls, rows 14 to 16',
    Model: 'https://models.tidewell.example.com/harbour-hall',
    Reports: [{ name: 'Impulse responses.pdf', url: 'https://files.tidewell.example.com/impulse-responses.pdf' }],
  })
  echo.timeEntries = [
    entry(PEOPLE.lucia, 1, 90, 'Traced the first reflections'),
    entry(PEOPLE.idris, 2, 45, null),
    { ...entry(PEOPLE.tomasz, 3, 240, 'Measured on site'), synced: true },
  ]
  // Comes after the task is in its final state, as the history takes its latest values from the
  // task.
  seedHistory(echo, startedAt)
  // Fields that are left out here stay without a value.
  shapes.fields = byId({ Phase: 'design', Areas: ['balcony'], Progress: 25, Budget: 2200 })
  estimate.fields = byId({
    Phase: 'design',
    Progress: 90,
    // Entered before the field was in euros.
    Budget: { amount: 900, currency: 'GBP' },
    Reviewer: PEOPLE.daniel.id,
  })
  // The task still belongs to "Main hall" and also appears in "Rehearsal rooms". Without that list
  // the result is an empty array.
  shapes.otherLists = store.lists.filter(({ name }) => name === 'Rehearsal rooms')
}
