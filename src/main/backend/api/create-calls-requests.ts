import { type ZodType, z } from 'zod'
import { Workspace } from '../../../bridge/account/workspace-choice'
import type { Refusal } from '../../../bridge/service-answer'
import type { Log } from '../logger'
import type { WorkspaceChoiceStore } from '../workspace/create-workspace-choice'
import type { ApiAnswer, ApiFailure, ApiRequest, Refused } from './api-answer'

const TRY_LATER_CODES = new Set(['auth_unavailable', 'rate_limited', 'upstream_error'])
const UNREADABLE = "Vemra sent a reply that this version of the app can't read."

/** The workspace and sign-in under which a request was sent. It decides what a late refusal may still change. */
export type RequestScope = { readonly workspaceId: string | null; readonly signIn: number }
export type Requests = ReturnType<typeof createCallsRequests>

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
  readonly vemra: { readonly send: (request: ApiRequest) => Promise<ApiAnswer> } | null
  readonly workspace: WorkspaceChoiceStore
}

/** The request helper: every service has one, despite the name. It adds the workspace and maps refusals to statuses. */
export function createCallsRequests({ vemra, workspace, log, subject = 'calls', changingRoutes, logRefusal }: Deps) {
  let active = false
  let signIn = 0

  const isCurrent = (asked: RequestScope) => active && asked.signIn === signIn

  /** A refusal that comes after a sign-out or another choice says nothing about the workspace chosen now. */
  function forgetPick(asked: RequestScope) {
    const isStillChosen = asked.workspaceId !== null && asked.workspaceId === workspace.get()?.id
    if (isStillChosen && isCurrent(asked)) workspace.clear()
  }

  function logRefused(route: string, refused: Refused) {
    if (logRefusal) return logRefusal(route, refused)
    const event = `${subject}.${changingRoutes?.has(route) ? 'not_done' : 'not_read'}`
    log.warn(event, { route, status: refused.status, code: refused.code })
  }

  return {
    /** Null when the app was built without an API address. */
    async ask(request: ApiRequest, { id }: { readonly id?: string | null } = workspace.get() ?? {}) {
      if (!vemra) return null
      const query = { ...(id && { merchantId: id }), ...request.query }
      const { merchantId } = query
      const asked: RequestScope = { workspaceId: typeof merchantId === 'string' ? merchantId : null, signIn }
      const answer = await vemra.send(Object.keys(query).length > 0 ? { ...request, query } : request)
      return { answer, ...asked }
    },

    read<Reply>(route: string, schema: ZodType<Reply>, status: number, body: unknown): Reply {
      const reply = schema.safeParse(body)
      if (reply.success) return reply.data
      log.error('calls.unexpected_reply', { route, status }) // The log's prefix names the service.
      throw new Error(UNREADABLE)
    },

    /** The feature's `own` rule runs before the shared ones. Null for "not_found": the caller chooses that status. */
    refusal<Own = never>(
      route: string,
      answer: ApiFailure,
      asked: RequestScope,
      own?: (refused: Refused) => Own | null,
    ): Own | Refusal | null {
      if (answer.kind === 'signed-out') return { status: 'signed-out' }
      if (answer.kind === 'unreachable') return { status: 'unavailable', retryAfterMs: null }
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
        forgetPick(asked)
        return { status: 'workspace-archived' }
      }
      if (code === 'not_provisioned') return { status: 'not-provisioned' }
      const isTemporary = status >= 500 || status === 429 || TRY_LATER_CODES.has(code ?? '')
      if (isTemporary) return { status: 'unavailable', retryAfterMs }
      throw new Error(`Vemra refused a request for ${subject}: ${status} ${code ?? 'no code'}`)
    },

    forgetPick,
    current: (): RequestScope => ({ workspaceId: workspace.get()?.id ?? null, signIn }),

    /** Returns whether the value changed, in which case the service must drop what it cached for the person. */
    setActive(next: boolean): boolean {
      if (next === active) return false
      active = next
      signIn += 1
      return true
    },
  }
}

/** What "workspace_required" lets the person choose from. */
export function offeredWorkspaces(body: unknown): readonly Workspace[] {
  const offer = z.object({ workspaces: Workspace.array() }).safeParse(body)
  return offer.success ? offer.data.workspaces : []
}
