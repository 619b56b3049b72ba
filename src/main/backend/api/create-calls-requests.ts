import { type ZodType, z } from 'zod'
import { Workspace } from '../../../bridge/account/workspace-choice'
import { readableList } from '../../../bridge/readable-list'
import { refusedRequest } from '../../../bridge/refused-request'
import type { Refusal } from '../../../bridge/service-answer'
import { errorMessage } from '../error-message'
import type { Log } from '../logger'
import type { WorkspaceChoiceStore } from '../workspace/create-workspace-choice'
import type { ApiAnswer, ApiFailure, ApiRequest, Refused } from './api-answer'
import { createWorkUnderWay, type WorkUnderWay } from './create-work-under-way'

const TRY_LATER_CODES = new Set(['auth_unavailable', 'rate_limited', 'upstream_error'])
const UNREADABLE = "Vemra sent a reply that this version of the app can't read."

/** The workspace and sign-in under which a request was sent. It decides what a late refusal may still change. */
export type RequestScope = { readonly workspaceId: string | null; readonly signIn: number }
type Begun = RequestScope & { readonly signal: AbortSignal }
type Asked = RequestScope & { readonly answer: ApiAnswer }

export type Requests = {
  /** Sent for the chosen workspace unless another is given. Null when the app was built without an API address. */
  readonly ask: (request: ApiRequest, workspace?: { readonly id?: string | null }) => Promise<Asked | null>
  readonly read: <Reply>(route: string, schema: ZodType<Reply>, status: number, body: unknown) => Reply
  /** The feature's `own` rule runs before the shared ones. Null for "not_found": the caller chooses that status. */
  readonly refusal: <Own = never>(
    route: string,
    answer: ApiFailure,
    asked: RequestScope,
    own?: (refused: Refused) => Own | null,
  ) => Own | Refusal | null
  /**
   * After a 403: the chosen workspace is lost if it is closed to the person, and stays if only this was refused. Answers
   * whether it is lost.
   */
  readonly forgetPick: (asked: RequestScope) => Promise<boolean>
  readonly current: () => RequestScope
  /** Aborts when the person who is signed in now signs out. For streams, downloads and uploads to the storage. */
  readonly signal: () => AbortSignal
  /**
   * Runs requests that belong together. `run` gets this same helper, bound to the workspace of this moment, or to the
   * one in which the page's work began. A sign-out ends the chain, and a quit waits for it.
   */
  readonly chain: <Result>(run: (bound: Requests) => Promise<Result>, workspaceId?: string | null) => Promise<Result>
  /**
   * The refusal of a request without a workspace while one is lost. `ask` heeds it; whoever streams must ask here first.
   * Null: the request may go out.
   */
  readonly refusedAfterLoss: (workspaceId: string | null) => Refused | null
  /** The bound helper alone, for reads: a quit doesn't wait for them. */
  readonly bound: (workspaceId?: string | null) => Requests
  /** Returns whether the value changed, in which case the service must drop what it cached for the person. */
  readonly setActive: (next: boolean) => boolean
}

export type RequestsOptions = {
  readonly log: Log
  /** Names the service in log events and error messages. */
  readonly subject?: string
  /** The labels of the routes that change data: their refusals are logged as "not_done", others as "not_read". */
  readonly changingRoutes?: ReadonlySet<string>
  /** Replaces the default log entry of a refusal. */
  readonly logRefusal?: (route: string, refused: Refused) => void
}
type Deps = RequestsOptions & {
  /** Null when the app was built without an API address. */
  readonly vemra: {
    readonly send: (request: ApiRequest, options: { readonly until: AbortSignal }) => Promise<ApiAnswer>
  } | null
  readonly workspace: WorkspaceChoiceStore
  /** The app has one for all services. */
  readonly work?: WorkUnderWay
}

/** The request helper: every service has one, despite the name. It adds the workspace and maps refusals to statuses. */
export function createCallsRequests({ vemra, workspace, work = createWorkUnderWay(), ...options }: Deps): Requests {
  const { log, subject = 'calls', changingRoutes, logRefusal } = options
  let active = false
  let signIn = 0
  let signedOut = new AbortController()

  const isCurrent = (asked: RequestScope) => active && asked.signIn === signIn

  /** A refusal that comes after a sign-out or another choice says nothing about the workspace chosen now. */
  const stillChosen = (asked: RequestScope) =>
    isCurrent(asked) && asked.workspaceId === workspace.get()?.id ? asked.workspaceId : null

  async function forgetPick(asked: RequestScope): Promise<boolean> {
    const workspaceId = stillChosen(asked)
    if (!vemra || !workspaceId) return isCurrent(asked) && asked.workspaceId === workspace.lost()?.id
    const until = signedOut.signal
    try {
      return await workspace.loseIfClosed(workspaceId, (request) => vemra.send(request, { until }))
    } catch (error) {
      log.warn('workspace.not_checked', { error: errorMessage(error) })
      return false
    }
  }

  /**
   * Without a workspace the platform takes the only one that the person has left. After a loss that is another company,
   * so the app asks first.
   */
  function refusedAfterLoss(workspaceId: string | null): Refused | null {
    if (workspaceId !== null || !workspace.lost()) return null
    // Without any on offer, nobody knows the name of what is left, if anything is.
    const body = { workspaces: workspace.options() }
    return { kind: 'refused', status: 422, code: 'workspace_required', retryAfterMs: null, body }
  }

  function logRefused(route: string, refused: Refused) {
    if (logRefusal) return logRefusal(route, refused)
    const event = `${subject}.${changingRoutes?.has(route) ? 'not_done' : 'not_read'}`
    log.warn(event, { route, status: refused.status, code: refused.code })
  }

  async function send(request: ApiRequest, workspaceId: string | null, bound: Begun): Promise<Asked | null> {
    if (!vemra) return null
    const query = { ...(workspaceId && { merchantId: workspaceId }), ...request.query }
    const { merchantId } = query
    const asked = { workspaceId: typeof merchantId === 'string' ? merchantId : null, signIn: bound.signIn }
    const held = refusedAfterLoss(asked.workspaceId)
    if (held) return { answer: held, ...asked }
    const sending = vemra.send(Object.keys(query).length > 0 ? { ...request, query } : request, { until: bound.signal })
    if (request.method !== 'GET') return { answer: await work.track(sending), ...asked }
    const answer = await sending
    // A read changes nothing, whether or not it arrived.
    if (answer.kind === 'unreachable') return { answer: { ...answer, neverSent: true }, ...asked }
    return { answer: answer.kind === 'refused' ? { ...answer, isRead: true } : answer, ...asked }
  }

  function read<Reply>(route: string, schema: ZodType<Reply>, status: number, body: unknown): Reply {
    const reply = schema.safeParse(body)
    if (reply.success) return reply.data
    log.error('calls.unexpected_reply', { route, status }) // The log's prefix names the service.
    // A key may be what somebody wrote, so only plain names are logged.
    const fields = reply.error.issues.map(({ path }) => path.filter((key) => /^[a-z]\w*$/i.test(String(key))).join('.'))
    log.warn('calls.unexpected_fields', { route, fields: [...new Set(fields)] })
    throw new Error(UNREADABLE)
  }

  function refusal<Own = never>(
    route: string,
    answer: ApiFailure,
    asked: RequestScope,
    own?: (refused: Refused) => Own | null,
  ): Own | Refusal | null {
    if (answer.kind === 'signed-out') return { status: 'signed-out' }
    if (answer.kind === 'unreachable') {
      return { status: 'unavailable', retryAfterMs: null, ...(!answer.neverSent && { mayBeDone: true }) }
    }
    logRefused(route, answer)
    const { status, code, retryAfterMs } = answer
    const owned = own?.(answer)
    if (owned) return owned
    if (code === 'not_found') return null
    if (code === 'workspace_required') {
      const workspaces = offeredWorkspaces(answer.body)
      if (workspaces.length > 0 && isCurrent(asked)) workspace.offer(workspaces)
      return { status: 'needs-workspace', workspaces }
    }
    if (code === 'workspace_archived') {
      const workspaceId = stillChosen(asked)
      if (workspaceId) workspace.lose(workspaceId)
      return { status: 'workspace-archived' }
    }
    if (code === 'not_provisioned') return { status: 'not-provisioned' }
    const isTemporary = status >= 500 || status === 429 || TRY_LATER_CODES.has(code ?? '')
    // A gateway gives up while the server behind it goes on.
    const mayBeDone = !answer.isRead && (status >= 500 || code === 'upstream_error')
    if (isTemporary) return { status: 'unavailable', retryAfterMs, ...(mayBeDone && { mayBeDone }) }
    throw refusedRequest(subject, status, code)
  }

  const chosenId = () => workspace.get()?.id ?? null
  const begun = (workspaceId = chosenId()): Begun => ({ workspaceId, signIn, signal: signedOut.signal })

  /** `begunAt` tells the moment whose workspace and sign-in a request belongs to. */
  function requestsAt(begunAt: () => Begun): Requests {
    const bound = (workspaceId?: string | null) => {
      const fixed = workspaceId === undefined ? begunAt() : { ...begunAt(), workspaceId: workspaceId || null }
      return requestsAt(() => fixed)
    }
    return {
      ask: (request, { id = null } = { id: begunAt().workspaceId }) => send(request, id, begunAt()),
      read,
      refusal,
      forgetPick,
      current() {
        const { workspaceId, signIn } = begunAt()
        return { workspaceId, signIn }
      },
      signal: () => begunAt().signal,
      refusedAfterLoss,
      chain: (run, workspaceId) => work.track(run(bound(workspaceId))),
      bound,
      setActive(next) {
        if (next === active) return false
        active = next
        signIn += 1
        if (!next) {
          signedOut.abort()
          signedOut = new AbortController()
        }
        return true
      },
    }
  }
  return requestsAt(begun)
}

/** What "workspace_required" lets the person choose from. */
export function offeredWorkspaces(body: unknown): readonly Workspace[] {
  const offer = z.object({ workspaces: readableList(Workspace) }).safeParse(body)
  return offer.success ? offer.data.workspaces : []
}
