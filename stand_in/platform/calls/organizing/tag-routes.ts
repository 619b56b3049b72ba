/*
 * Manages a workspace's call tags and tags its older calls in batches. Creating a tag can fill a
 * queue of untagged calls, olderCallIds, and each POST to older-calls takes the next 20 from it
 * until none remain. Calls carry a summary of their tag, so changing or deleting a tag also has to
 * rewrite the calls that hold it.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout as sleep } from 'node:timers/promises'
import { z } from 'zod'
import { TAG_DESCRIPTION_MAX, TAG_NAME_MAX } from '../../../../src/bridge/calls/call-limits'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { callStore } from '../call-store'
import { CALL_TAGS, type RecordedCall } from '../create-call-history'
import { mayManageTags, type StoredTag, summaryOfTag, tagsOf } from './tag-store'

const TAGS = '/api/desktop/call-tags'
const BATCH_SIZE = 20
const BATCH_MS = 1_000
/** How far back a new tag is looked for. */
const OLDER_CALLS_PER_TAG = 40

/**
 * Trimming comes first, so a text of spaces fails as empty. The upper limits are left to
 * refusalOf, which can name the fields that are too long.
 */
const draft = z.object({ name: z.string().trim().min(1), description: z.string().trim().min(1) })
const batchBody = z.object({ after: z.object({ createdAt: z.string(), id: z.string() }).optional() })

/** The workspace's tags, and tagging older calls. Everybody reads the tags; owners and admins manage them. */
export function tagRoutes(state: PlatformState): ProductRoute[] {
  // The role is checked before the wrapped answer runs, so somebody who may not manage tags gets
  // 403 whatever the body holds.
  const managed = (method: ProductRoute['method'], path: string, answer: ProductRoute['answer']): ProductRoute => ({
    method,
    path: `${TAGS}${path}`,
    answer: (request) => (mayManageTags(request) ? answer(request) : refuse(403, 'not_a_tag_manager')),
  })
  // Reaches every call in the store with this tag, not only those visible to the caller. Passing
  // null removes the tag.
  const replaceOnCalls = (tagId: string, tag: RecordedCall['tag']) =>
    callStore(state).changeEach((call) => (call.tag?.id === tagId ? { ...call, tag } : call))

  return [
    {
      method: 'GET',
      path: TAGS,
      answer(request) {
        const calls = callStore(state).visibleTo(request)
        // Without an id this counts the untagged calls, since their tag?.id is undefined too.
        const countOf = (tagId?: string) => calls.filter(({ tag }) => tag?.id === tagId).length
        const tags = tagsOf(state, request.workspace).tags.map(({ dashboard, ...tag }) => ({
          ...tag,
          readers: { dashboard: dashboard && { name: dashboard }, agents: [], hiddenDashboard: false },
          canDelete: dashboard === null,
          callCount: countOf(tag.id),
        }))
        return json({ tags, noTagCount: countOf(), dashboardsEnabled: true })
      },
    },
    managed(
      'POST',
      '',
      withBody(draft.extend({ alsoLookAtOlderCalls: z.boolean() }), (request) => {
        const { alsoLookAtOlderCalls, ...fields } = request.body
        const held = tagsOf(state, request.workspace)
        const problem = refusalOf(fields, held.tags)
        if (problem) return problem
        const tag = { ...fields, id: randomUUID(), defaultKind: null, dashboard: null }
        // New tags go to the end. tagThatFits relies on that order to find the newest one.
        held.tags = [...held.tags, tag]
        if (alsoLookAtOlderCalls) {
          const untagged = callStore(state)
            .visibleTo(request)
            .filter((call) => !call.tag && !call.live)
          // Replaces what was left in the queue of an earlier tag. Without alsoLookAtOlderCalls
          // the queue stays as it is.
          held.olderCallIds = untagged.slice(0, OLDER_CALLS_PER_TAG).map(({ id }) => id)
        }
        return json(tag, 201)
      }),
    ),
    managed(
      'PATCH',
      '/:id',
      withBody(draft, ({ workspace, params, body }) => {
        const held = tagsOf(state, workspace)
        const before = held.tags.find(({ id }) => id === params.id)
        if (!before) return refuse(404, 'not_found')
        // The tag itself is left out, so it can keep its name or change only its capitals without
        // counting as a duplicate.
        const others = held.tags.filter((tag) => tag !== before)
        const problem = refusalOf(body, others)
        if (problem) return problem
        // Only name and description come from the body; the id, the default kind and the dashboard
        // stay.
        const after = { ...before, ...body }
        held.tags = held.tags.map((tag) => (tag === before ? after : tag))
        replaceOnCalls(after.id, summaryOfTag(after))
        return json(after)
      }),
    ),
    managed('DELETE', '/:id', (request) => {
      const held = tagsOf(state, request.workspace)
      const tag = held.tags.find(({ id }) => id === request.params.id)
      if (!tag) return refuse(404, 'not_found')
      if (tag.dashboard) return refuse(409, 'tag_in_use')
      // Has to be collected before replaceOnCalls, after which no call would match. The answer
      // counts only the calls that the caller can see.
      const tagged = callStore(state)
        .visibleTo(request)
        .filter((call) => call.tag?.id === tag.id)
      held.tags = held.tags.filter((other) => other !== tag)
      replaceOnCalls(tag.id, null)
      return json({ untaggedCalls: tagged.length })
    }),
    managed('GET', '/older-calls', ({ workspace }) =>
      json({ remaining: tagsOf(state, workspace).olderCallIds.length }),
    ),
    managed(
      'POST',
      '/older-calls',
      withBody(batchBody, async ({ workspace }) => {
        // The wait comes before the queue is read. From here on nothing is awaited, so two
        // overlapping requests can't take the same batch.
        await sleep(BATCH_MS)
        const held = tagsOf(state, workspace)
        // Calls deleted since they were queued drop out, but their ids still leave the queue. With
        // 40 queued and two of the first 20 deleted, 18 are examined and 20 remain.
        const batch = held.olderCallIds.slice(0, BATCH_SIZE).flatMap((id) => callStore(state).find(id) ?? [])
        held.olderCallIds = held.olderCallIds.slice(BATCH_SIZE)
        let tagged = 0
        for (const call of batch) {
          // A call may have been given a tag while it was queued, and that tag is kept.
          const tag = !call.tag && tagThatFits(call, held.tags)
          if (!tag) continue
          callStore(state).change(call.id, { tag: summaryOfTag(tag), tagSource: 'agent' })
          tagged += 1
        }
        const [remaining, last] = [held.olderCallIds.length, batch.at(-1)]
        const next = remaining > 0 && last ? { createdAt: new Date(last.startedAt).toISOString(), id: last.id } : null
        return json({ examined: batch.length, tagged, noTag: batch.length - tagged, failed: 0, remaining, next })
      }),
    ),
  ]
}

function refusalOf({ name, description }: z.infer<typeof draft>, others: readonly StoredTag[]) {
  // Spreading counts code points, so a simple emoji counts as one where length would say two. Both
  // fields are checked before answering, so the app learns of both at once.
  const tooLong = [
    ...([...name].length > TAG_NAME_MAX ? ['name'] : []),
    ...([...description].length > TAG_DESCRIPTION_MAX ? ['description'] : []),
  ]
  if (tooLong.length > 0) return refuse(400, 'invalid_body', { tooLong })
  return others.some((tag) => tag.name.toLowerCase() === name.toLowerCase()) ? refuse(409, 'duplicate_name') : null
}

/** The newest tag whose name is in the call's title; otherwise by whether a client was there. */
function tagThatFits({ title, client }: RecordedCall, tags: readonly StoredTag[]) {
  // With the tags "Sales" and then "Kickoff", the title "Sales kickoff" gets "Kickoff". If no name
  // matches and the usual tag was deleted, the result is undefined and the call stays untagged.
  const usual = client ? CALL_TAGS.project : CALL_TAGS.team
  return (
    tags.findLast(({ name }) => title?.toLowerCase().includes(name.toLowerCase())) ??
    tags.find(({ id }) => id === usual.id)
  )
}
