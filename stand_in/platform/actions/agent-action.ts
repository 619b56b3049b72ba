import type { Person } from '../company/people'
import type { Answer, Caller } from '../route'

export type Verb = 'approve' | 'reject'

/** Something that an agent proposes to do: in a call's review, in a chat or in the inbox. */
export type AgentAction = {
  readonly id: string
  readonly workspaceId: string
  readonly actionType: string
  readonly title: string
  readonly agentName: string
  readonly createdAt: number
  /** Whose inbox lists it. */
  readonly waitsOn: Person | null
  /** The values that it would write. */
  payload: Readonly<Record<string, unknown>>
  status: 'pending' | 'needs_account_choice' | 'applied' | 'rejected' | 'failed'
  /** Set once an applied action was undone. */
  revertStatus?: 'reverted'
  /** Refuses an approval for a reason of this action's own. */
  readonly refuseApproval?: (caller: Caller) => Answer | null
  /** Carries it out. False when that failed. */
  readonly apply?: (caller: Caller) => boolean
  readonly onRejected?: () => void
}

export const isOpen = ({ status }: AgentAction) => status === 'pending' || status === 'needs_account_choice'
