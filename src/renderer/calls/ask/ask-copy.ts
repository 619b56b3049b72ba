/*
 * Holds the wording of a call's conversation, from labels and suggested questions to error lines,
 * and picks the message for a question that couldn't be sent.
 */
import type { AskStart } from '../../../main/calls/create-ask'
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'

/**
 * The shared wording is spread first, so an entry below replaces a shared one of the same name.
 */
export const ASK_COPY = {
  ...CONVERSATION_COPY,
  intro: 'Answers come from this call’s transcript and notes.',
  loadFailed: 'Couldn’t load your earlier questions.',
  logLabel: 'Conversation about this call',
  messageLabel: 'Your question',
  placeholder: 'Ask a follow-up',
  emptyPlaceholder: 'Ask anything about this call',
  suggestionsLabel: 'Suggested questions',
  nextStepsLabel: 'Follow-up questions',
}

export const ASK_BAR_COPY = { label: 'Ask about this call' }

export const ASK_SUGGESTIONS = ['What was decided?', 'Who does what next?', 'Were any concerns raised?']

export const ASK_ERROR_COPY = {
  outOfCredits: 'Your workspace is out of credits, so the question wasn’t sent.',
  openFailed: 'Couldn’t reach Vemra, so the question wasn’t sent. Try again.',
  unconfirmed: 'Couldn’t confirm that the question arrived. Check the conversation before you send it again.',
  notFound: 'This call is no longer available.',
  needsWorkspace: 'Choose a workspace, then ask again.',
  couldNotSend: 'Couldn’t send the question. Try again.',
}

export const welcomeLine = (firstName: string) => `Hi ${firstName}, what would you like to know?`

/**
 * Turns the status of a start into one line for the viewer. Only running out of credits can bring
 * its own message; one of nothing but spaces counts as missing.
 */
export function sendRefusalMessage(refusal: AskStart): string {
  switch (refusal.status) {
    case 'out-of-credits':
      return refusal.message.trim() || ASK_ERROR_COPY.outOfCredits
    case 'not-started':
      return ASK_ERROR_COPY.openFailed
    // Kept apart from 'not-started': the question may have arrived, so the viewer is told to check
    // before sending it again.
    case 'unavailable':
      return ASK_ERROR_COPY.unconfirmed
    case 'not-found':
      return ASK_ERROR_COPY.notFound
    case 'needs-workspace':
      return ASK_ERROR_COPY.needsWorkspace
    default:
      return ASK_ERROR_COPY.couldNotSend
  }
}
