import type { ProposalBody, ScorecardBody } from '../../../bridge/chat/proposal-body'
import { deckBody } from './deck-body'
import { emailBody, recapBody } from './email-bodies'
import { readImportBody } from './import-body'
import { readPandaDocBody } from './pandadoc-body'
import { type Payload, recordOf, textOf } from './payload-fields'
import { slackBody } from './slack-body'
import { taskBody } from './task-body'

/** A scorecard that is made from one of these comes with a board. */
const BOARD_STARTERS: readonly unknown[] = ['sales', 'discovery', 'onboarding', 'account_review']

type Proposed = {
  readonly actionType: string
  readonly payload: unknown
  readonly rationale: string | null
  readonly importUndoEnabled: boolean
}

/** Null for a type that has no body. No payload makes it fail. */
export function readProposalBody({
  actionType,
  rationale,
  importUndoEnabled,
  ...proposed
}: Proposed): ProposalBody | null {
  const payload = recordOf(proposed.payload)
  const why = rationale?.trim() || null
  switch (actionType) {
    case 'send_email_message':
      return emailBody(payload, why)
    case 'send_client_recap_email':
      return recapBody(actionType, payload)
    case 'send_slack':
      return slackBody(payload)
    case 'vemra_task_create':
    case 'create_issue':
      return taskBody(actionType, payload)
    case 'call_scorecard_change':
      return scorecardBody(payload, why)
    case 'create_slide_deck':
      return deckBody(payload, why)
    case 'propose_import_clickup':
    case 'propose_import_asana':
    case 'propose_import_monday':
      return readImportBody(actionType, payload, importUndoEnabled)
    case 'propose_import_pandadoc':
      return readPandaDocBody(payload)
    default:
      return null
  }
}

function scorecardBody(payload: Payload, why: string | null): ScorecardBody {
  const create = payload.mode === 'create'
  return {
    kind: 'scorecard',
    name: textOf(payload.scorecard_name)?.trim() ?? null,
    summary: textOf(payload.change_summary)?.trim() ?? null,
    why,
    create,
    boardCreate: create && BOARD_STARTERS.includes(payload.starter),
  }
}
