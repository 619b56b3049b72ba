import { actionsOf, inboxOf } from '../../../inbox/inbox-store'
import { ledgerAnswer } from '../../agent-ledger'
import type { BoardSource } from '../../board-source'

/** What agents proposed to the reader, and what became of it: the same actions as in their inbox. */
export const SOURCE: BoardSource = {
  id: 'agent.actions',
  read(read) {
    const actions = actionsOf(read.state, inboxOf(read.state, read.caller))
    const entries = actions.map(({ id, title, agentName, status }) => {
      return { id, title, agent: agentName, status: status === 'needs_account_choice' ? 'pending' : status }
    })
    return ledgerAnswer(read, 'agent.actions', entries)
  },
}
