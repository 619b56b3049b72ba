// What the lists of "Website launch" need beyond their tasks: earlier dates, blocking links and a repeat.

import { DAY_MS } from '../../../../src/bridge/time/time-units'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { ExtrasStore } from '../conversation/extras-model'
import { localDay } from '../local-day'
import type { StoredTask, WorkspaceTasks } from '../task-model'

/** Each blocks the next. The build starts before the design ends, which is the one conflict. */
const CHAIN = ['Write the case studies', 'Design the pages', 'Build the site', 'Test with screen readers', 'Launch day']
/** Who put off which task, how many days ago, and by how many days. */
const DELAYS = [
  [PEOPLE.noor, 'Design the pages', 5, 2],
  [PEOPLE.daniel, 'Launch day', 2, 4],
] as const
/** In the long list, every so many tasks one blocks its neighbour. */
const LONG_LIST_LINK_EVERY = 5

const titled = (store: WorkspaceTasks, title: string) => [...store.tasks.values()].find((task) => task.title === title)

export function seedLaunchDelays(store: WorkspaceTasks, startedAt: number) {
  for (const [person, title, daysAgo, delay] of DELAYS) {
    const task = titled(store, title)
    if (!task?.dueDay) continue
    const before = localDay(Date.parse(`${task.dueDay}T12:00`), -delay)
    task.changes.push({
      id: stableId('change', `${task.id}/delay`),
      at: startedAt - daysAgo * DAY_MS,
      actorName: person.name,
      origin: 'web',
      text: { field: 'Due date', before, after: task.dueDay },
      values: { before: { dueDay: before }, after: { dueDay: task.dueDay } },
      undoes: null,
    })
  }
}

export function seedLaunchLinks(store: WorkspaceTasks, { of, links }: ExtrasStore) {
  function block(source: StoredTask | undefined, target: StoredTask | undefined) {
    if (!source || !target) return
    const id = stableId('task-link', `${source.id}/${target.id}`)
    links.set(id, { id, linkType: 'blocks', sourceIssueId: source.id, targetIssueId: target.id })
  }
  const chain = CHAIN.map((title) => titled(store, title))
  for (const [at, task] of chain.entries()) block(task, chain[at + 1])

  const seats = [...store.tasks.values()].filter(({ list, dueDay }) => list.name === 'Seat measurements' && dueDay)
  for (let at = 0; at < seats.length; at += LONG_LIST_LINK_EVERY) block(seats[at], seats[at + 1])

  const update = titled(store, 'Send the weekly launch update')
  if (update) of(update).repeat = { freq: 'weekly', interval: 1, weekday: new Date(update.dueDay ?? 0).getUTCDay() }
}
