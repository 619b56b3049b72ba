/*
 * Carries requests from the task pages to the server and shapes the replies into web answers.
 * `webRequest` first has `checkedCall` match the route and validate the body, then runs `relay`:
 * directly for a GET, through `requests.chain` for other methods. `relay` sends the call, checks
 * the reply against the schema of its route and may fall back to an older way of adding a task.
 * `canAutomate` stands apart and just asks whether one endpoint answers.
 */
import { z } from 'zod'
import { parseJson } from '../../../bridge/parse-json'
import {
  type AutomationPlace,
  type TaskPageRequest,
  type TaskWebTarget,
  taskWebTargetOf,
} from '../../../bridge/tasks/task-web-routes'
import { WEB_NOT_AVAILABLE, type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { Requests } from '../../backend/api/create-calls-requests'
import { missingRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import { tasksPath } from '../tasks-path'
import { createWebRelay } from '../web-relay'
import { begunIn } from '../writes/write-arguments'
import { TASK_WEB_ANSWERS, TASK_WEB_CHANGES, TASK_WEB_UNWRAP, taskWebRefusalWordsSchema } from './task-web-answers'
import { taskWebBodyOf } from './task-web-bodies'

const pageRequestSchema = z.object({ method: z.string(), path: z.string(), body: z.string().nullable() })
/**
 * Catches to null because the task has been added by the time this is read: an unreadable reply
 * must not turn the add into a failure.
 */
const olderAddSchema = z
  .object({ task: z.looseObject({ id: z.string() }) })
  .nullable()
  .catch(null)

type CheckedCall = { readonly target: TaskWebTarget; readonly body: unknown }

/** Relays the requests of the task pages: forms, saved views, recurring work and the others in `TASK_WEB_ROUTES`. */
export function createTaskPages({ requests, log }: { readonly requests: Requests; readonly log: Log }) {
  async function relay(bound: Requests, call: CheckedCall): Promise<WebAnswer> {
    const { route, ...target } = call.target
    const isChange = TASK_WEB_CHANGES.has(route)
    const send = createWebRelay({
      requests: bound,
      log,
      refusedEvent: isChange ? 'tasks.page_not_saved' : 'tasks.page_not_read',
      isMissingRoute: (refused) => missingRoute(refused) !== null,
      refusalWords: taskWebRefusalWordsSchema,
    })
    // The reply is taken as unknown because reads and changes treat an unreadable one differently
    // below. `body` is left out altogether when the call has none.
    const sent = await send(route, { ...target, ...(call.body !== null && { body: call.body }) }, z.unknown())
    if (sent.kind === 'failed') {
      // Only an add that the server has no route for is sent again. Other failures, such as an
      // unreachable server, are returned as they are, since a repeat could add the task twice.
      const isOlder = route === 'list-task-create' && sent.answer === WEB_NOT_AVAILABLE
      return isOlder ? addOnOlderVemra(send, call) : sent.answer
    }
    const { status, reply } = sent
    if (status === 204 || reply === null) return { kind: 'answer', status, body: null }
    // The server has accepted the change by now, so an unreadable reply is logged and not thrown.
    // For `form-create`, `{ form: {} }` lacks the id and ends here.
    if (isChange && !TASK_WEB_ANSWERS[route].safeParse(reply).success) {
      log.error('tasks.page_answer_unreadable', { route, status })
      // Without a body, a page says that it can't confirm the change.
      return { kind: 'answer', status, body: null }
    }

    // An unreadable reply to a read throws here. A change has already passed the same schema
    // above.
    const checked = bound.read('tasks-web-page', TASK_WEB_ANSWERS[route], status, reply)
    if (isChange) log.info('tasks.page_saved', { route, status })
    const member = TASK_WEB_UNWRAP[route]
    // For `task-change`, `{ task, changeId }` is cut down to the task. A reply without the member,
    // such as `{ changeId: 'c' }`, is handed on whole.
    const unwrapped = member && z.looseObject({}).safeParse(checked).data?.[member]
    return webJson(status, unwrapped ?? checked)
  }

  /** For a server that lacks the newer add. It can't assign the task to the caller. */
  async function addOnOlderVemra(send: ReturnType<typeof createWebRelay>, { target, body }: CheckedCall) {
    // `assignToMe` is taken out before sending, and the path ending `tasks-wire` becomes `tasks`.
    const { assignToMe: _, ...task } = z.looseObject({}).parse(body)
    const request = { method: 'POST', path: target.path.replace(/tasks-wire$/, 'tasks'), body: task } as const
    const sent = await send(target.route, request, olderAddSchema)
    if (sent.kind === 'failed') return sent.answer
    log.info('tasks.page_saved', { route: target.route, status: sent.status, older: true })
    return webJson(sent.status, sent.reply?.task ?? null)
  }

  return {
    /** Throws for a request that the pages don't make. `workspaceId` is that of a change that has waited in the page. */
    async webRequest(request: TaskPageRequest, workspaceId?: string): Promise<WebAnswer> {
      // Runs before anything is sent, so a request that fails the check never reaches the server.
      const call = checkedCall(request)
      const begun = begunIn.parse(workspaceId)
      if (call.target.method === 'GET') return relay(requests.bound(begun), call)
      return requests.chain((bound) => relay(bound, call), begun)
    },

    /** Whether the person may set up automations in this place. */
    async canAutomate(place: AutomationPlace): Promise<boolean> {
      const request = { method: 'GET', path: tasksPath('task-automations'), query: place } as const
      const answer = (await requests.ask(request))?.answer
      if (!answer) return false
      if (answer.kind === 'ok') return true
      // A refusal logs its status and code; other failures have neither, so their kind is logged
      // as the reason.
      const why = answer.kind === 'refused' ? { status: answer.status, code: answer.code } : { reason: answer.kind }
      log.info('tasks.automate_not_offered', why)
      return false
    },
  }
}

/** The messages never quote what the page sent. */
function checkedCall(given: unknown): CheckedCall {
  // A malformed request and an unknown method or path both leave `target` empty, and so share one
  // error.
  const request = pageRequestSchema.safeParse(given).data
  const target = request && taskWebTargetOf(request.method, request.path)
  if (!target) throw new Error('Not a request the web pages make')

  const expected = taskWebBodyOf(target.route)
  if (request.body === null) {
    if (expected?.isRequired) throw new Error('This request sends a body')
    return { target, body: null }
  }
  if (!expected) throw new Error('This request sends no body')
  // Text that isn't JSON fails at this schema as well. The call carries `body.data`, the parsed
  // result, so trimmed names and dropped keys are what gets sent.
  const body = expected.schema.safeParse(parseJson(request.body))
  if (!body.success) throw new Error('Not a body this request sends')
  return { target, body: body.data }
}
