/*
 * Reads briefs and carries the editor's saves, renames and version requests to the API.
 * `createTaskBriefs` picks the requests for the right workspace, and `briefsOf` does the work on
 * them. An ask is checked against its action first and throws if it doesn't fit; what the server
 * says, including a refusal, comes back as a web answer. Folder and list saves take a longer path,
 * because a stale one may have to be caught here.
 */
import { type ZodType, z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import type { ServiceAnswer } from '../../../bridge/service-answer'
import {
  BRIEF_MAX_LENGTH,
  BRIEF_TITLE_MAX_LENGTH,
  type BriefPlace,
  type BriefRecord,
  type BriefRequest,
  briefSchema,
  type TypedIn,
} from '../../../bridge/tasks/brief'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { ApiRequest } from '../../backend/api/api-answer'
import { askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import { textOrNull } from '../records/task-replies'
import { pathOf } from '../tasks-path'
import { checkedBody, createWebRelay } from '../web-relay'

/**
 * A 404 with one of these codes means that the thing is gone. With another code or none, it is
 * taken to mean that the server doesn't have the route.
 */
const VEMRA_NOT_FOUND = new Set(['not_found', 'brief_not_found', 'revision_not_found'])
const BRIEF_MOVED = 'This brief was changed somewhere else.'
const SAVE_ROUTE = 'tasks-brief-save'

/**
 * Accepts an offset such as `+01:00` as well as `Z`, so two moments must be compared parsed and
 * not as strings.
 */
const moment = z.iso.datetime({ offset: true })
const title = z.string().trim().min(1).max(BRIEF_TITLE_MAX_LENGTH)
const spaceSaveBody = z.object({
  contentMarkdown: z.string().max(BRIEF_MAX_LENGTH),
  baseLastEditedAt: moment.nullish(),
})
/** Of a folder or list. */
const scopedSaveBody = spaceSaveBody.extend({ title }).partial()
const titleBody = z.object({ title })
/**
 * The key must be there, but may be null. A body that leaves it out is refused.
 */
const restoreBody = z.object({ expectedLastEditedAt: moment.nullable() })

const briefReply = z.object({ brief: briefSchema })
const revisionSchema = z.object({
  id: z.string(),
  createdAt: z.string(),
  isCurrent: z.boolean(),
  source: z.string(),
  authorName: textOrNull,
})
const revisionsReply = z.object({ brief: orNull(briefSchema), revisions: revisionSchema.array() })
const revisionReply = z.object({ revision: revisionSchema.extend({ contentMarkdown: z.string() }) })
const restoreReply = z.object({ status: z.string(), brief: briefSchema.optional() })

type Deps = { readonly requests: Requests; readonly log: Log }

/** Reads the brief of a space, folder or list, and relays the brief editor's requests. */
export function createTaskBriefs({ requests, log }: Deps) {
  // Serves the places that name no workspace. The others get an instance bound to theirs, made
  // anew for each call.
  const chosen = briefsOf({ requests, log })
  const briefsIn = ({ workspaceId }: TypedIn) =>
    workspaceId === undefined ? chosen : briefsOf({ requests: requests.bound(workspaceId), log })
  return {
    brief: (place: BriefPlace & TypedIn) => briefsIn(place).brief(place),
    /** Throws for a request that the editor doesn't make. */
    briefRequest: (request: BriefRequest) => briefsIn(request).briefRequest(request),
  }
}

function briefsOf({ requests, log }: Deps) {
  const send = createWebRelay({
    requests,
    log,
    refusedEvent: 'tasks.brief_refused',
    // Decides between telling the editor that the feature isn't available and passing on the
    // server's own 404.
    isMissingRoute: ({ status, code }) => status === 404 && !VEMRA_NOT_FOUND.has(code ?? ''),
  })

  // Sends one request and answers with its reply. `onDone` runs on success only, so the log lines
  // passed in here don't claim a change that failed.
  async function relay<Reply>(
    route: string,
    request: ApiRequest,
    reply: ZodType<Reply>,
    onDone?: (reply: Reply) => void,
  ): Promise<WebAnswer> {
    const sent = await send(route, request, reply)
    if (sent.kind === 'failed') return sent.answer
    onDone?.(sent.reply)
    return webJson(sent.status, sent.reply)
  }

  function save(place: BriefPlace, body: object) {
    const request = { method: 'PUT', path: briefPath(place), body } as const
    return relay(SAVE_ROUTE, request, briefReply, () => log.info('tasks.brief_saved', { kind: place.kind }))
  }

  /** The server refuses a stale save of a folder's brief only if it names its base, and that of a list's never. */
  async function saveScoped(place: BriefPlace, body: z.infer<typeof scopedSaveBody>): Promise<WebAnswer> {
    // `unfenced` is the body without its base. It is what goes out when the server isn't the one
    // to compare.
    const { baseLastEditedAt: base, ...unfenced } = body
    // A save of the title alone overwrites no text, so it needs no comparison.
    if (body.contentMarkdown === undefined) return save(place, unfenced)
    // Here the base stays in the body and the server does the comparing, which saves the read
    // below.
    if (place.kind === 'folder' && base) return save(place, body)

    const read = await send(SAVE_ROUTE, { method: 'GET', path: briefPath(place) }, briefReply)
    if (read.kind === 'failed') return read.answer
    const { contentMarkdown, lastEditedAt } = read.reply.brief
    // With a base, the two moments are compared as instants: 11:00 at +01:00 matches 10:00 UTC and
    // the save goes on. A missing edit time parses to NaN, which equals nothing, so it counts as
    // moved. Without a base, any text already there counts as a change the editor hasn't seen.
    const hasMoved = base ? Date.parse(lastEditedAt ?? '') !== Date.parse(base) : contentMarkdown !== ''
    if (!hasMoved) return save(place, unfenced)
    log.warn('tasks.brief_refused', { route: SAVE_ROUTE, status: 409, code: 'conflict', by: 'app' })
    // Has the same status and error code as a conflict from the server, so the editor can treat
    // both alike. The server's edit time is left out if there is none.
    return webJson(409, { error: 'conflict', message: BRIEF_MOVED, serverLastEditedAt: lastEditedAt ?? undefined })
  }

  return {
    async brief({ kind, placeId }: BriefPlace): Promise<ServiceAnswer<{ readonly brief: BriefRecord }>> {
      const answer = await askRoute(requests, {
        route: 'tasks-brief',
        request: { method: 'GET', path: briefPath({ kind, placeId }) },
        reply: briefReply,
        refused: mapWorkspaceRefusal(requests, missingRoute),
      })
      // The kind and id come from the request and are set last, so they win over anything of that
      // name in the reply.
      return answer.status === 'ok' ? { status: 'ok', brief: { ...answer.reply.brief, kind, placeId } } : answer
    },

    async briefRequest({ action, revisionId, body, kind, placeId }: BriefRequest): Promise<WebAnswer> {
      const place = { kind, placeId }
      // These two need a version, and `revisionPath` throws if it is null. The other actions must
      // not name one, and the next line refuses them if they do.
      const takesRevision = action === 'revision' || action === 'restore'
      if (!takesRevision && revisionId !== null) throw new Error('This ask names no version')
      if ((action === 'revisions' || action === 'revision') && body !== null) throw new Error('This ask takes no body')

      switch (action) {
        case 'save':
          // A space's save goes out at once, with the base in its body if the editor gave one.
          if (kind === 'space') return save(place, requiredBody(spaceSaveBody, body))
          return saveScoped(place, requiredBody(scopedSaveBody, body))
        case 'title':
          // Folders and lists send their title in the save body, as `scopedSaveBody` allows.
          if (kind !== 'space') throw new Error('A Folder or List names its Brief with its text')
          return relay(
            'tasks-brief-title',
            { method: 'PUT', path: briefPath(place, 'title'), body: requiredBody(titleBody, body) },
            briefReply,
            () => log.info('tasks.brief_renamed', { kind }),
          )
        case 'revisions':
          return relay('tasks-brief-revisions', { method: 'GET', path: briefPath(place, 'revisions') }, revisionsReply)
        case 'revision':
          return relay('tasks-brief-revision', { method: 'GET', path: revisionPath(place, revisionId) }, revisionReply)
        case 'restore':
          return relay(
            'tasks-brief-restore',
            { method: 'POST', path: revisionPath(place, revisionId, 'restore'), body: requiredBody(restoreBody, body) },
            restoreReply,
            ({ status }) => log.info('tasks.brief_restored', { kind, status }),
          )
      }
    },
  }
}

/**
 * Builds the paths of all brief requests. Further segments follow `brief`, as in `brief`,
 * `revisions`, the version's id and `restore`.
 */
function briefPath({ kind, placeId }: BriefPlace, ...segments: string[]): string {
  return pathOf({ kind, id: placeId }, 'brief', ...segments)
}

function revisionPath(place: BriefPlace, revisionId: string | null, ...segments: string[]): string {
  if (revisionId === null) throw new Error('A version is needed')
  return briefPath(place, 'revisions', revisionId, ...segments)
}

/**
 * Gives a missing body its own message; `checkedBody` handles text that is broken or doesn't fit
 * the schema.
 */
function requiredBody<Body>(schema: ZodType<Body>, text: string | null): Body {
  if (text === null) throw new Error('A body is needed')
  return checkedBody(schema, text)
}
