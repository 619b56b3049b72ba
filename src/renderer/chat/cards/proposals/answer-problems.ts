// What the person is told about the answer to a decision, an edit or a folder choice. "threw": the call was rejected.
import type { DecisionAnswer, DecksAnswer, EditAnswer } from '../../../../bridge/chat/proposal-action'
import { EDIT_COPY, PROPOSAL_COPY } from './proposal-copy'

/** `inVemra`: the line offers to open the chat in the web app. */
export type EditProblem = { readonly message: string; readonly inVemra: boolean }

export type Threw = { readonly status: 'threw' }

const DECKS_REFUSALS = {
  gone: EDIT_COPY.decksGone,
  decided: EDIT_COPY.decksDecided,
  invalid: EDIT_COPY.decksInvalid,
  'not-updated': EDIT_COPY.decksNotUpdated,
}

const told = (message: string): EditProblem => ({ message, inVemra: false })

export function afterDecision(answer: DecisionAnswer | Threw): { reread: boolean; problem: string | null } {
  switch (answer.status) {
    case 'done':
    case 'not-found':
      return { reread: true, problem: null }
    case 'already-decided':
      return { reread: true, problem: answer.message ?? PROPOSAL_COPY.decided }
    case 'refused':
      return { reread: true, problem: answer.message }
    case 'reason-required':
      return { reread: false, problem: PROPOSAL_COPY.reasonRequired }
    case 'unsupported':
      return { reread: false, problem: null }
    case 'unavailable':
    case 'threw': // Main also throws when it can't read the reply to a decision that went through.
      return { reread: true, problem: PROPOSAL_COPY.unconfirmed }
    default:
      return { reread: false, problem: PROPOSAL_COPY.notDone }
  }
}

/** `headline` is the form's own first sentence for a failed save. */
export function editProblem(answer: EditAnswer | Threw, headline: string): EditProblem | null {
  switch (answer.status) {
    case 'saved':
      return null
    case 'unsupported':
      return { message: EDIT_COPY.unsupported, inVemra: true }
    case 'already-decided':
      return told(answer.message ?? PROPOSAL_COPY.decided)
    case 'changed':
      return told(answer.message ?? EDIT_COPY.changed)
    case 'refused':
      return told(`${headline} ${answer.message}`)
    case 'not-found':
      return told(PROPOSAL_COPY.notFound)
    case 'threw':
    case 'unavailable':
      return told(EDIT_COPY.unconfirmed)
    default:
      return told(`${headline} ${EDIT_COPY.tryAgain}`)
  }
}

export function choiceProblem(answer: DecksAnswer | Threw): EditProblem | null {
  switch (answer.status) {
    case 'staged':
      return null
    case 'refused':
      return told(DECKS_REFUSALS[answer.reason])
    case 'not-found':
      return told(EDIT_COPY.decksGone)
    case 'unsupported':
      return { message: EDIT_COPY.decksInVemra, inVemra: true }
    case 'threw':
    case 'unavailable':
      return told(EDIT_COPY.decksUnconfirmed)
    default:
      return told(EDIT_COPY.decksNotDone)
  }
}

/** For a bridge call's `catch`. */
export const threw =
  (logName: string) =>
  (error: unknown): Threw => {
    console.error(logName, error)
    return { status: 'threw' }
  }
