/*
 * Wraps the clips API so that callers get a `kind` to switch on instead of HTTP statuses. Each
 * route goes through `ask`, which sends the request, reads the reply with the route's schema and
 * turns a refusal into one of the shared kinds or the route's own. A clip begins with `create`,
 * whose `ref` names it to `renew`, `complete` and `remove`.
 */
import { type ZodType, z } from 'zod'
import type { ClipSourceKind } from '../../../bridge/clips/clip'
import type { ApiRequest, Refused } from '../../backend/api/api-answer'
import { unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { pathSegment } from '../../backend/api/path-segment'

const CLIPS_PATH = '/api/desktop/clips'
/** A piece is held in memory while it is sent. */
const MAX_CHUNK_BYTES = 64 * 1024 * 1024

/**
 * A `chunkSize` of zero, a fraction or more than 67,108,864 bytes doesn't match, which bounds the
 * memory that one piece can take.
 */
const clipUploadGrant = z.object({
  endpoint: z.string(),
  token: z.string().min(1),
  bucket: z.string().min(1),
  objectName: z.string().min(1),
  contentType: z.string().min(1),
  chunkSize: z.int().positive().max(MAX_CHUNK_BYTES),
})
/** An object, so that the page of a Wi-Fi portal doesn't pass for a yes. */
const anyObject = z.object({})

/** Lets the app write one object into the storage, for a while. */
export type ClipUploadGrant = z.infer<typeof clipUploadGrant>
export type ClipRemoteRoutes = ReturnType<typeof createClipRemoteRoutes>

/** What every route may answer. */
export type RouteRefusal =
  | { readonly kind: 'signed-out' | 'needs-workspace' | 'not-a-member' | 'not-configured' }
  | { readonly kind: 'offline'; readonly retryAfterMs: number | null }

/** A clip in the product, and the workspace that it was created in. */
type ClipRef = { readonly clipId: string; readonly workspaceId: string | null }

type ClipFacts = {
  readonly title: string
  readonly durationMs: number | null
  readonly sizeBytes: number
  readonly mimeType: string
  readonly source: ClipSourceKind | null
  readonly recordedAt: string
  readonly width: number | null
  readonly height: number | null
}

/**
 * `Kind` gathers the route's own refusals from `notFound` and `refusals`, so that each method's
 * result lists exactly those it can give.
 */
type Route<Reply, Kind> = {
  readonly route: string
  readonly request: ApiRequest
  /** Without it the request names the chosen workspace. */
  readonly ref?: Pick<ClipRef, 'workspaceId'>
  readonly reply: ZodType<Reply>
  /**
   * The kind for a 404, and also for any refusal that `ask` can't place.
   */
  readonly notFound: Kind
  /** The route's own refusals, by status and code. */
  readonly refusals?: Readonly<Record<`${number} ${string}`, Kind>>
}

/** The product API's clips routes. */
export function createClipRemoteRoutes(requests: Requests) {
  async function ask<Reply, const Kind extends string>(options: Route<Reply, Kind>) {
    const { route, request, ref, reply, notFound, refusals } = options
    // No `ref` passes undefined, while a `ref` whose workspace is null passes `{ id: null }`. The
    // two aren't the same request.
    const asked = await requests.ask(request, ref && { id: ref.workspaceId })
    if (!asked) return refused<Kind>({ kind: 'not-configured' })
    const { answer, workspaceId } = asked
    if (answer.kind === 'ok') {
      return { isOk: true, reply: requests.read(route, reply, answer.status, answer.body), workspaceId } as const
    }

    // Tried in order: a 404 and a `403 forbidden` are settled before the route's table is read, so
    // entries for them there would have no effect. A 409 with the code `clip_failed` looks up `409
    // clip_failed`. Null means that the route has no meaning of its own for the answer.
    function own({ status, code }: Refused) {
      if (status === 404) return { status: 'own', kind: notFound } as const
      if (status === 403 && code === 'forbidden') return { status: 'forbidden' } as const
      const kind = refusals?.[`${status} ${code}`]
      return kind ? ({ status: 'own', kind } as const) : null
    }
    const refusal = requests.refusal(route, answer, asked, own)
    switch (refusal?.status) {
      case 'own':
        return refused({ kind: refusal.kind })
      case 'unavailable':
        return refused<Kind>({ kind: 'offline', retryAfterMs: refusal.retryAfterMs })
      case 'signed-out':
      case 'needs-workspace':
        return refused<Kind>({ kind: refusal.status })
      // An archived or unprovisioned workspace is told to the caller as if the person weren't a
      // member.
      case 'forbidden':
      case 'workspace-archived':
      case 'not-provisioned':
        return refused<Kind>({ kind: 'not-a-member' })
      default:
        return refused({ kind: notFound })
    }
  }

  return {
    chosenWorkspace: () => requests.current().workspaceId,

    async sharing() {
      const request = { method: 'GET', path: CLIPS_PATH } as const
      // Without a `ref` this asks about the chosen workspace. Any object as the reply means on,
      // and a 404 means off.
      const answer = await ask({ route: 'clips-sharing', request, reply: anyObject, notFound: 'off' })
      return answer.isOk ? ({ kind: 'on' } as const) : answer.refusal
    },

    /** In the workspace in which the link was asked for. */
    async create(facts: ClipFacts, workspaceId: string | null) {
      const answer = await ask({
        route: 'clips-create',
        request: { method: 'POST', path: CLIPS_PATH, body: facts },
        ref: { workspaceId },
        reply: z.object({ clipId: z.string().min(1), upload: clipUploadGrant }),
        notFound: 'off',
      })
      if (!answer.isOk) return answer.refusal
      const { reply } = answer
      // The `ref` keeps the workspace that was passed in, so later calls for this clip go there
      // even after the person chooses another.
      return { kind: 'created', ref: { clipId: reply.clipId, workspaceId }, grant: reply.upload } as const
    },

    // Asks for a fresh grant for a clip that exists already. A null grant is a success too:
    // nothing is left to send.
    async renew(ref: ClipRef) {
      const answer = await ask({
        route: 'clips-upload',
        request: { method: 'POST', path: `${clipRoute(ref)}/upload` },
        ref,
        reply: z.object({ upload: clipUploadGrant.nullable() }),
        notFound: 'gone',
        refusals: { '403 not_clip_creator': 'not-creator', '409 clip_failed': 'clip-failed' },
      })
      if (!answer.isOk) return answer.refusal
      const grant = answer.reply.upload
      return grant ? ({ kind: 'grant', grant } as const) : ({ kind: 'nothing-to-send' } as const)
    },

    // Tells the server that the upload is done. `incomplete` and `mismatch` are kept apart from
    // `clip-failed`, so that the caller can treat each differently.
    async complete(ref: ClipRef) {
      const answer = await ask({
        route: 'clips-complete',
        request: { method: 'POST', path: `${clipRoute(ref)}/complete` },
        ref,
        reply: unreadReply,
        notFound: 'gone',
        refusals: {
          '403 not_clip_creator': 'not-creator',
          '409 upload_incomplete': 'incomplete',
          '409 upload_mismatch': 'mismatch',
          '409 clip_failed': 'clip-failed',
        },
      })
      return answer.isOk ? ({ kind: 'ready' } as const) : answer.refusal
    },

    // A clip that is no longer there comes back as `gone`, apart from `deleted`. The reply's body
    // doesn't matter, so any is accepted.
    async remove(ref: ClipRef) {
      const answer = await ask({
        route: 'clips-delete',
        request: { method: 'DELETE', path: clipRoute(ref) },
        ref,
        reply: z.unknown(),
        notFound: 'gone',
        refusals: { '403 not_clip_creator': 'not-creator' },
      })
      return answer.isOk ? ({ kind: 'deleted' } as const) : answer.refusal
    },
  }
}

/**
 * The id comes from a server's reply, so it goes through `pathSegment` before it joins the path.
 */
const clipRoute = ({ clipId }: ClipRef) => `${CLIPS_PATH}/${pathSegment(clipId)}`

/**
 * `const Kind` keeps the literal, such as `gone`, where a plain type parameter could widen it to
 * string.
 */
function refused<const Kind>(refusal: { readonly kind: Kind } | RouteRefusal) {
  return { isOk: false, refusal } as const
}
