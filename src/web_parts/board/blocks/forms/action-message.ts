/*
 * Builds the body that is posted for a pressed button, and turns a refused response into one
 * sentence for the user. The form provider calls the first before sending and the second only when
 * the response isn't ok.
 */
import { isRecord } from '../../contract/bound-answer'
import { A2UI_SUBMIT_FAILED_MESSAGE, A2UI_SUBMIT_INVALID_MESSAGE, A2UI_SUBMIT_NOT_FOUND_MESSAGE } from './form-copy'

/** How a board's form is sent, and how a refusal reads. */

export const A2UI_ACTIONS_URL = '/api/a2ui/actions'
const A2UI_PROTOCOL_VERSION = 'v0.9'
export const A2UI_SUBMIT_ACTION_NAME = 'submit'
const ACTION_NOT_PENDING = 'action_not_pending_or_not_found'

type ActionInput = {
  readonly name: string
  readonly surfaceId: string | undefined
  readonly sourceComponentId: string
  readonly actionId: string
  readonly context: Readonly<Record<string, string>>
}

export function buildA2uiActionMessage({ name, surfaceId, sourceComponentId, actionId, context }: ActionInput) {
  const timestamp = new Date().toISOString()
  return {
    version: A2UI_PROTOCOL_VERSION,
    action: { name, surfaceId, sourceComponentId, timestamp, context },
    actionId,
  }
}

export async function refusalMessage(response: Response): Promise<string> {
  // A body that isn't JSON counts as no answer, so this function still returns a message chosen by
  // the status.
  const answer: unknown = await response.json().catch(() => null)
  const { error, message } = isRecord(answer) ? answer : {}
  const words = typeof message === 'string' && message.trim() ? message : null
  // Has to come before the status checks: with this code the server's own words win even on a 404,
  // whose general message would hide them.
  if (isActionNotPendingErrorCode(error) && words) return words
  if (response.status === 404) return A2UI_SUBMIT_NOT_FOUND_MESSAGE
  if (response.status === 400) return A2UI_SUBMIT_INVALID_MESSAGE
  return words ?? A2UI_SUBMIT_FAILED_MESSAGE
}

function isActionNotPendingErrorCode(code: unknown): boolean {
  return code === ACTION_NOT_PENDING
}
