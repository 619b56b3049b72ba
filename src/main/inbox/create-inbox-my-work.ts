/*
 * Reads one view of the person's work, with an optional filter, as of today in the person's time
 * zone. The schema both checks the reply and turns its tasks into the flat form that the page
 * uses, so an accepted reply needs no further mapping. A server that doesn't have the route leads
 * to `not-available`, whichever way `askRoute` reports it.
 */
import { z } from 'zod'
import { personName } from '../../bridge/account/person-name'
import type { InboxRefusal } from '../../bridge/inbox/inbox-answers'
import type { MyWorkData, MyWorkQuery, MyWorkTask } from '../../bridge/inbox/my-work'
import { orNull } from '../../bridge/or-null'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapInboxRefusal } from '../backend/api/inbox-refusal'
import { statusTone } from '../backend/status-tone'
import { INBOX_PATH, optionalText } from './inbox-requests'

const MY_WORK_PATH = `${INBOX_PATH}/my-work`
const NOT_AVAILABLE = { status: 'not-available' } as const

const place = z.object({ id: z.string() })
const figures = orNull(z.record(z.string(), z.number()))
const taskSchema = z
  .object({
    id: z.string(),
    title: z.string(),
    priority: optionalText,
    due: orNull(z.object({ text: z.string(), tone: z.string() })),
    contextLabel: optionalText,
    parentTaskId: optionalText,
    status: z.object({ key: z.string(), label: z.string(), color: optionalText, category: optionalText }),
    completedAt: optionalText,
    space: place,
    folder: place.nullish(),
    list: place,
    assignee: z.object({ name: personName }).nullish(),
  })
  .transform(({ status, completedAt, space, folder, list, assignee, ...task }): MyWorkTask => {
    const isCancelled = status.category === 'cancelled'
    // A completion time counts as done unless the task is cancelled. With category `cancelled` and
    // a `completedAt`, `done` is false and `closed` is true; with no category and a `completedAt`,
    // both are true.
    const done = status.category === 'done' || (completedAt !== null && !isCancelled)
    return {
      ...task,
      status: { key: status.key, label: status.label, tone: statusTone(status.key, status.color) },
      spaceId: space.id,
      folderId: folder?.id ?? null,
      listId: list.id,
      assigneeName: assignee?.name ?? null,
      done,
      closed: done || isCancelled,
    }
  })
/**
 * A single task that doesn't fit its schema makes the whole reply fail to parse.
 */
const myWorkSchema = z.object({
  today: z.string(),
  view: z.string(),
  filter: optionalText,
  glance: figures,
  views: figures,
  notice: optionalText,
  empty: orNull(z.object({ title: z.string(), description: z.string() })),
  sections: z.object({ key: z.string(), label: optionalText, tone: optionalText, tasks: taskSchema.array() }).array(),
})

/**
 * Both are functions, read anew for each request, so a changed time zone or a new day counts from
 * the next read on.
 */
type Clock = { readonly now: () => number; readonly timeZone: () => string }
type MyWorkAnswer = { readonly status: 'ok'; readonly myWork: MyWorkData } | InboxRefusal

export function createInboxMyWork(requests: Requests, clock: Clock) {
  return {
    async myWork({ view, filter }: MyWorkQuery): Promise<MyWorkAnswer> {
      // The server works out what is due today by the person's clock, not its own.
      const timeZone = clock.timeZone()
      // At 23:30 UTC on 1 March, a person in Berlin gets the day of 2 March, written as
      // year-03-02, while one in London gets 03-01.
      const today = new Intl.DateTimeFormat('sv-SE', { timeZone }).format(clock.now()) // Swedish days are ISO days.
      const answer = await askRoute(requests, {
        route: 'inbox-my-work',
        request: { method: 'GET', path: MY_WORK_PATH, query: { today, timeZone, view, ...(filter && { filter }) } },
        reply: myWorkSchema,
        refused: mapInboxRefusal(requests, ({ status }) => (status === 404 ? NOT_AVAILABLE : null)),
      })
      if (answer.status === 'ok') return { status: 'ok', myWork: answer.reply }
      // Other refusals go to the page unchanged.
      return answer.status === 'not-found' ? NOT_AVAILABLE : answer
    },
  }
}
