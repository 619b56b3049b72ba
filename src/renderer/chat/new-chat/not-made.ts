/*
 * Turns the answer to a thread that wasn't made into the text shown to the person. A status
 * without a case of its own is tried as a workspace refusal and otherwise ends in the general
 * failure text.
 */
import { unanswered } from '../../shared/writes/settle'
import { CHAT_COPY, CHAT_ERROR_COPY } from '../chat-copy'
import type { ChatApi } from '../store/create-chat-state'

/** Why no thread was made. */
export function notMade(answer: Exclude<Awaited<ReturnType<ChatApi['createThread']>>, { status: 'created' }>): string {
  switch (answer.status) {
    case 'agent-not-available':
      // A blank message counts as missing: "  " trims to "", and `||` goes on to the app's own
      // text where `??` would keep the blank.
      return answer.message.trim() || CHAT_COPY.agentNotAvailable
    case 'out-of-credits':
      return answer.message.trim() || CHAT_ERROR_COPY.outOfCredits
    case 'client-not-available':
      return CHAT_COPY.projectNotAvailable
    case 'unavailable':
      return unanswered(answer) ? CHAT_COPY.startMaybe : CHAT_COPY.startUnavailable
    default:
      return workspaceProblem(answer.status) ?? CHAT_COPY.startFailed
  }
}

/** The message for a refusal that trying again won't cure. */
export function workspaceProblem(status: string): string | null {
  if (status === 'needs-workspace') return CHAT_ERROR_COPY.needsWorkspace
  // Null leaves the wording to the caller: `notMade` uses its general text, `agentsRead` reports a
  // plain failure.
  return ['forbidden', 'workspace-archived', 'not-provisioned'].includes(status) ? CHAT_COPY.agentsRefused : null
}
