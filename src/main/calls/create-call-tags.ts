/*
 * Reads and edits the workspace's tags for calls, and applies them to older calls in batches. A
 * saved tag comes back as a bare success, so a caller has to ask `list` again to see it. The
 * older-calls work is a loop on the caller's side: one function counts what is left, the other
 * handles one batch from a cursor. Refusals pass through `callRefusal`, with additions for drafts,
 * for tags in use and for the older-calls routes.
 */
import { z } from 'zod'
import { count, id } from '../../bridge/calls/call-fields'
import { TAG_OLDER_CALLS_LIMIT_MS } from '../../bridge/calls/call-limits'
import { type OlderCursor, olderBatch, tagsRead } from '../../bridge/calls/call-tags'
import type { Refused } from '../backend/api/api-answer'
import { askFields } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import type { RefusalMapping } from '../backend/api/refusals'
import { callRefusal } from './call-refusal'

const TAGS_PATH = '/api/desktop/call-tags'
const OLDER_CALLS_PATH = `${TAGS_PATH}/older-calls`
/**
 * `pathSegment` throws for an id such as "..", so a bad id ends here and no request goes out.
 */
const tagPath = (tagId: string) => `${TAGS_PATH}/${pathSegment(tagId)}`

/** The saved tag is checked, and not passed on: the page reads the list again. */
const savedTag = z.object({ id }).transform(() => ({}))
/**
 * A body without a readable `tooLong` list counts as an empty list, so parsing a refusal can't
 * itself throw.
 */
const tooLongFields = z.object({ tooLong: z.string().array() }).catch({ tooLong: [] })

type TagDraft = { readonly name: string; readonly description: string }

/** The workspace's tags for calls. A 403 on a change means that the person may not manage them. */
export function createCallTags(requests: Requests) {
  // Made once, because `olderRefused` runs it first and then looks at its result.
  const managerRefusal = callRefusal(requests)
  /** These routes name no record that could be missing. */
  const olderRefused: RefusalMapping<ReturnType<typeof managerRefusal>> = (route, answer, asked) => {
    const refusal = managerRefusal(route, answer, asked)
    // Throwing here takes "not-found" out of the statuses that callers of the two older-calls
    // functions have to handle.
    if (refusal.status === 'not-found') throw new Error('Vemra refused a request for calls: not_found')
    return refusal
  }

  return {
    list: () => askFields(requests, { route: 'tags', request: { method: 'GET', path: TAGS_PATH }, reply: tagsRead }),

    create: (body: TagDraft & { readonly alsoLookAtOlderCalls: boolean }) =>
      askFields(requests, {
        route: 'tag-create',
        request: { method: 'POST', path: TAGS_PATH, body },
        reply: savedTag,
        refused: callRefusal(requests, draftRefused),
      }),

    // `tagId` is split off for the path, so the body holds just the draft. Name and description
    // are both sent, even if only one changed.
    update: ({ tagId, ...body }: TagDraft & { readonly tagId: string }) =>
      askFields(requests, {
        route: 'tag-update',
        request: { method: 'PATCH', path: tagPath(tagId), body },
        reply: savedTag,
        refused: callRefusal(requests, draftRefused),
      }),

    // The reply counts the calls that lost the tag. A tag that is still in use gives "in-use"
    // instead, and other refusals keep their general meaning.
    remove: (tagId: string) =>
      askFields(requests, {
        route: 'tag-delete',
        request: { method: 'DELETE', path: tagPath(tagId) },
        reply: z.object({ untaggedCalls: count }),
        refused: callRefusal(requests, ({ code }) => (code === 'tag_in_use' ? ({ status: 'in-use' } as const) : null)),
      }),

    // Reads the count from the same address to which `tagOlderCalls` posts; only the method
    // differs.
    olderCallsLeft: () =>
      askFields(requests, {
        route: 'tags-older-left',
        request: { method: 'GET', path: OLDER_CALLS_PATH },
        reply: z.object({ remaining: count }),
        refused: olderRefused,
      }),

    /** One batch. After "unavailable" it may still have been applied. */
    tagOlderCalls: ({ after }: { readonly after: OlderCursor | null }) =>
      askFields(requests, {
        route: 'tags-older',
        request: {
          method: 'POST',
          path: OLDER_CALLS_PATH,
          body: after ? { after: { createdAt: after.createdAt, id: after.id } } : {},
          timeoutMs: TAG_OLDER_CALLS_LIMIT_MS,
        },
        reply: olderBatch,
        refused: olderRefused,
      }),

    // `void` drops whatever `requests.setActive` returns, so callers get nothing to wait for.
    setActive: (signedIn: boolean) => void requests.setActive(signedIn),
  }
}

/**
 * Tells which fields of a draft were too long. With `tooLong: ['name']` the result is `name: true,
 * description: false`; an "invalid_body" without that list gives false for both, so a caller can't
 * count on one of them being true.
 */
function draftRefused({ code, body }: Refused) {
  if (code === 'duplicate_name') return { status: 'duplicate-name' } as const
  if (code !== 'invalid_body') return null
  const { tooLong } = tooLongFields.parse(body)
  return { status: 'invalid', name: tooLong.includes('name'), description: tooLong.includes('description') } as const
}
