import type { ChatRefusal } from './chat-answers'
import type { ProposalBody } from './proposal-body'

export const REJECT_REASON_MAX_LENGTH = 500

/** Only "pending" waits for a decision. */
export const PROPOSAL_STATUSES = [
  'pending',
  'approved',
  'applying',
  'rejected',
  'applied',
  'failed',
  'superseded',
  'needs_account_choice',
] as const
export type ProposalStatus = (typeof PROPOSAL_STATUSES)[number] | 'unknown'

export type ApproveBlocked = 'owner_or_admin' | 'guest' | 'unknown'

/** One read of an action that an agent has proposed. */
export type ProposalAction = {
  readonly status: ProposalStatus
  readonly actionType: string
  /** The person asked for it, and only confirms. */
  readonly selfConfirm: boolean
  /** Why the viewer may not approve. */
  readonly approveBlocked: ApproveBlocked | null
  readonly approveWaitsOn: 'recap-recipient' | null
  readonly body: ProposalBody | null
  readonly approval: Approval
  /** Names this read. An edit must name the latest one. */
  readonly revision: number
}

/** The values that the person saw. The server refuses an approval once they no longer hold. */
export type Approval = {
  readonly expectedEmail?: { readonly recipient: string; readonly subject: string; readonly body: string }
  readonly expectedText?: string
  readonly expectedDestination?: { readonly channel: string | null; readonly threadTs: string | null }
  readonly expectedRecapRecipient?: string
  readonly expectedAssigneeUserId?: string | null
  readonly expectedScorecardRecipe?: unknown
}

export type ProposalEdit =
  | { readonly kind: 'assignee'; readonly userId: string | null; readonly name: string | null }
  | { readonly kind: 'slack-text'; readonly text: string }
  /** `recipient` is null unless the agent's draft lacked one. */
  | { readonly kind: 'recap'; readonly subject: string; readonly body: string; readonly recipient: string | null }
  | { readonly kind: 'status-field'; readonly fieldGid: string | null }

/** `message` is the server's text for the person. */
type NotDone =
  | ChatRefusal
  | { readonly status: 'unsupported' }
  | { readonly status: 'already-decided'; readonly message: string | null }
  | { readonly status: 'refused'; readonly message: string }

export type DecisionAnswer = NotDone | { readonly status: 'done' | 'reason-required' }

export type EditAnswer =
  NotDone | { readonly status: 'saved' } | { readonly status: 'changed'; readonly message: string | null }

export type DecksAnswer =
  | ChatRefusal
  | { readonly status: 'unsupported' }
  | { readonly status: 'staged'; readonly actionId: string; readonly title: string }
  /** "not-updated": the deck was staged, but the chat still shows the choice. */
  | { readonly status: 'refused'; readonly reason: 'not-updated' | 'gone' | 'decided' | 'invalid' }
