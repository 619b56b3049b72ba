import { TASK_WEB_METHODS, type TaskPageRequest, taskWebTargetOf } from '../../../bridge/tasks/task-web-routes'
import type { WebAnswer } from '../../../bridge/web-answer'
import { beginUndoableChange } from '../../../renderer/shared/undo-offers'
import { abortError, responseOf, sendUnlessAborted } from '../../../renderer/shared/web/web-response'
import { webRefresh } from '../../../renderer/shared/web/web-signals'
import type { RequestFamily } from './request-family'

const primed = new Map<string, WebAnswer>()
/** How many changes haven't been answered. */
let changing = 0

/**
 * The requests of the task pages: forms, saved views, recurring work, the workload, the Overview and the Table. Each
 * change takes the undo key from older offers as it begins.
 */
export const taskPageFamily: RequestFamily = ({ method, address, body, signal, workspaceId, hasBegun }) => {
  const request = taskPageRequestOf(method, address, body)
  if (!request) return null
  if (!hasBegun && !signal?.aborted && isChange(request)) beginUndoableChange()
  return answerTaskPage(request, signal, workspaceId)
}

/**
 * Hands over the answer to a request that a page is about to make, which then takes it instead of asking again. The
 * function that it returns drops the answer, if no page has taken it: call it when the page's area closes.
 */
export function primeTaskPage(request: TaskPageRequest, answer: WebAnswer): () => void {
  const key = keyOf(request)
  primed.set(key, answer)
  return () => {
    if (primed.get(key) === answer) primed.delete(key)
  }
}

/** Whether a change is on its way. What is read meanwhile may lack it. */
export const isTaskPageChanging = () => changing > 0

/** For a change of a task page that goes another way than through its requests. */
export async function whileTaskPageChanges<Result>(change: Promise<Result>): Promise<Result> {
  changing += 1
  try {
    return await change
  } finally {
    changing -= 1
  }
}

function taskPageRequestOf(method: string, path: string, body: unknown): TaskPageRequest | null {
  const known = TASK_WEB_METHODS.find((candidate) => candidate === method)
  const text = body ?? null
  if (!known || !taskWebTargetOf(known, path) || (text !== null && typeof text !== 'string')) return null
  return { method: known, path, body: text }
}

async function answerTaskPage(request: TaskPageRequest, signal?: AbortSignal, workspaceId?: string): Promise<Response> {
  if (signal?.aborted) throw abortError()
  const answer =
    takePrimed(request) ??
    (await sendUnlessAborted(async () => {
      const sent = vemra.tasks.webRequest(request, workspaceId)
      const given = await (request.method === 'GET' ? sent : whileTaskPageChanges(sent))
      if (accepted(request, given)) webRefresh() // Also for a page that no longer waits.
      return given
    }, signal))
  return responseOf(answer)
}

function takePrimed(request: TaskPageRequest): WebAnswer | undefined {
  const key = keyOf(request)
  const answer = primed.get(key)
  primed.delete(key)
  return answer
}

/** A draft of a rule is only a proposal. */
const isChange = ({ method, path }: TaskPageRequest) =>
  method !== 'GET' && taskWebTargetOf(method, path)?.route !== 'automation-draft'

/** A change that was stored, or may have been: no answer came. A read that said so would start the next one, forever. */
function accepted({ method }: TaskPageRequest, answer: WebAnswer): boolean {
  if (method === 'GET') return false
  return answer.kind === 'answer'
    ? answer.status >= 200 && answer.status < 300
    : answer.kind === 'unreachable' && !answer.neverSent
}

function keyOf({ method, path, body }: TaskPageRequest): string {
  return JSON.stringify([method, path, body])
}
