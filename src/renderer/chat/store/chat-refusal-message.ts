/*
 * Turns a chat start that isn't streaming into the sentence the person reads. The status picks the
 * words: fixed copy where it says enough, the answer's own message where one comes along, and a
 * second look at the reason for a hand-off or an attachment. Neither switch has a default, so
 * under strict null checks a new status or reason without a case fails to compile instead of
 * giving undefined.
 */
import type { NotAttached } from '../../../bridge/chat/attachments'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { CHAT_COPY, CHAT_ERROR_COPY } from '../chat-copy'

const HAND_OFF_MESSAGES = {
  'too-long': CHAT_ERROR_COPY.handOffTooLong,
  files: CHAT_ERROR_COPY.handOffFiles,
  'not-supported': CHAT_ERROR_COPY.handOffNotSupported,
}

/** Why a message got no answer. */
export function chatRefusalMessage(answer: Exclude<ChatStart, { status: 'streaming' }>): string {
  switch (answer.status) {
    case 'out-of-credits':
      // With `||` instead of `??`, a message of blanks alone is trimmed to nothing and gives way
      // to the fixed words.
      return answer.message.trim() || CHAT_ERROR_COPY.outOfCredits
    case 'agent-not-available':
      return `${answer.message.trim() || CHAT_COPY.agentNotAvailable} ${CHAT_COPY.agentGoneHint}`
    case 'not-started':
      return CHAT_ERROR_COPY.notStarted
    case 'not-sent':
      return CHAT_ERROR_COPY.notSent
    case 'card-answer-refused':
      return CHAT_ERROR_COPY.cardAnswerRefused
    case 'model-not-set':
      return CHAT_ERROR_COPY.modelNotSet
    case 'hand-off-refused':
      return HAND_OFF_MESSAGES[answer.reason]
    case 'not-attached':
      return notAttachedMessage(answer)
    case 'unavailable':
      return CHAT_ERROR_COPY.unconfirmed
    case 'not-found':
      return CHAT_ERROR_COPY.notFound
    case 'needs-workspace':
      return CHAT_ERROR_COPY.needsWorkspace
    case 'forbidden':
    case 'workspace-archived':
    case 'not-provisioned':
      return CHAT_ERROR_COPY.restart
    case 'signed-out':
    case 'not-configured':
    case 'cancelled':
      return CHAT_ERROR_COPY.couldNotSend
  }
}

function notAttachedMessage({ fileName, reason }: NotAttached): string {
  // Without a file name the sentence reads "Couldn't attach your files: …".
  const name = fileName ?? 'your files'
  switch (reason) {
    case 'unsupported':
      return `Couldn't attach ${name}: that file type isn't supported here yet, so your message wasn't sent.`
    case 'too-large':
      return `Couldn't attach ${name}: it's over the 20 MB limit, so your message wasn't sent.`
    case 'failed':
      return `Couldn't attach ${name}, so your message wasn't sent. Try again in a moment.`
  }
}
