import { type ZodType, z } from 'zod'
import type { ChatRefusal } from '../../bridge/chat/chat-answers'
import { keepNewest } from '../../bridge/keep-newest'
import type { ApiFailure, ApiRequest, Refused } from '../backend/api/api-answer'
import type { RequestScope, Requests, RequestsOptions } from '../backend/api/create-calls-requests'
import { isUnknownRoute } from '../backend/api/refusals'
import type { Log } from '../backend/logger'
import { threadRefusal } from '../backend/streams/agent-request'

export const THREADS_PATH = '/api/desktop/chat/threads'
/** The server's message when a "forbidden" is about the whole workspace, not about one chat or proposal. */
export const DOOR_FORBIDDEN = 'You do not have access to this workspace.'

const READING_STEPS = [
  'messages',
  'list',
  'agents',
  'model',
  'clients',
  'people',
  'members',
  'addable',
  'attachment',
  'slack',
  'action',
  'assignees',
] as const
type ChangingStep = 'create' | 'upload' | 'stream' | 'model-save' | 'transcribe' | 'rename' | 'delete' | 'add-member'
type ProposalStep = 'approve' | 'reject' | 'edit' | 'decks'
/** Names a request in the log. */
type Step = (typeof READING_STEPS)[number] | ChangingStep | ProposalStep

/** Many times the list that is read. An open chat is remembered anew with each of its reads. */
const KEPT_THREADS = 2_000

/** Anything else in a refusal's code may be somebody's words. */
const PLAIN_CODE = /^[a-z][a-z\d_]{0,63}$/
const refusalText = z.string().trim().min(1).max(1_000).optional().catch(undefined)
const refusalTexts = z.object({ message: refusalText, userMessage: refusalText }).catch({})

export type ChatRequests = ReturnType<typeof createChatRequests>

type OwnRule<Own> = (refused: Refused) => Own | null
type Ask<Reply, Own> = {
  readonly step: Step
  readonly request: ApiRequest
  /** Sends the request to this thread's workspace in place of the chosen one. */
  readonly threadId?: string | null
  /** The same for what has no thread yet. */
  readonly workspaceId?: string
  readonly reply: ZodType<Reply>
  /** The step's own statuses, which come before the shared ones. */
  readonly own?: OwnRule<Own>
}
type Replied<Reply> = { readonly status: 'ok'; readonly reply: Reply; readonly scope: RequestScope }

type Deps = { readonly createRequests: (options: RequestsOptions) => Requests; readonly log: Log }

/**
 * The request helper that all parts of the chat service share. It remembers each thread's workspace, so that an open
 * chat goes on working after the person has chosen another one.
 */
export function createChatRequests({ createRequests, log }: Deps) {
  const threadScopes = new Map<string, RequestScope>()
  const requests = createRequests({
    log,
    subject: 'the chat',
    logRefusal(step, { status, code }) {
      const event = READING_STEPS.some((reading) => reading === step) ? 'chat.not_read' : 'chat.not_done'
      log.warn(event, { step, status, code: code !== null && PLAIN_CODE.test(code) ? code : null })
    },
  })

  const workspaceOf = (threadId: string) => threadScopes.get(threadId.toLowerCase()) ?? requests.current()

  function refusal<const Own = never>(
    step: Step,
    answer: ApiFailure,
    asked: RequestScope,
    own?: OwnRule<Own>,
  ): Own | ChatRefusal {
    const rules = (refused: Refused) => own?.(refused) ?? threadRefusal(requests, refused, asked)
    const mapped = requests.refusal<Own | ChatRefusal>(step, answer, asked, rules) ?? { status: 'not-found' }
    return mapped as Own | ChatRefusal // "not-available" only ever comes from an own rule.
  }

  async function ask<Reply, const Own = never>(options: Ask<Reply, Own>): Promise<Replied<Reply> | Own | ChatRefusal> {
    const { step, request, threadId, workspaceId, reply, own } = options
    const where = threadId ? requests.bound(workspaceOf(threadId).workspaceId) : requests.bound(workspaceId)
    const asked = await where.ask(request)
    if (!asked) return { status: 'not-configured' }
    const { answer, ...scope } = asked
    if (answer.kind !== 'ok') return refusal(step, answer, scope, own)
    const parsed = reply.safeParse(answer.body)
    if (parsed.success) return { status: 'ok', reply: parsed.data, scope }
    log.error('chat.unexpected_reply', { step, status: answer.status })
    throw new Error('Vemra sent an answer about the chat that the app could not read')
  }

  return {
    requests,
    ask,
    refusal,
    workspaceOf,

    /** The ids of the threads that were listed, read or made so far. */
    knownThreads: (): ReadonlySet<string> => new Set(threadScopes.keys()),
    remember(threadId: string, scope: RequestScope) {
      if (scope.signIn === requests.current().signIn) {
        keepNewest(threadScopes, threadId.toLowerCase(), scope, KEPT_THREADS)
      }
    },

    /** Checks each row by itself, so that one odd row doesn't take the list with it. */
    readRows<Row>(schema: ZodType<Row>, rows: readonly unknown[], skippedEvent: string): Row[] {
      const read = readableRows(schema, rows)
      if (read.length < rows.length) log.warn(skippedEvent, { skipped: rows.length - read.length })
      return read
    },

    /** Says whether the sign-in has changed. */
    setActive(active: boolean): boolean {
      const hasChanged = requests.setActive(active)
      if (hasChanged) threadScopes.clear()
      return hasChanged
    },
  }
}

export function threadPath(threadId: string, segment?: string): string {
  const path = `${THREADS_PATH}/${encodeURIComponent(threadId)}`
  return segment ? `${path}/${segment}` : path
}

export function readableRows<Row>(schema: ZodType<Row>, rows: readonly unknown[]): Row[] {
  return rows.flatMap((row) => schema.safeParse(row).data ?? [])
}

/** An own rule. */
export function unsupportedRoute(refused: Refused) {
  return isUnknownRoute(refused) ? ({ status: 'unsupported' } as const) : null
}

/** `userMessage` is meant for the person; `message` may be. */
export const textsOf = ({ body }: Refused) => refusalTexts.parse(body)

/** The pages compare ids, and the server doesn't always spell them alike. */
export const lowerCaseId = z.string().min(1).toLowerCase()
export const textOrNull = z.string().nullable().default(null)
