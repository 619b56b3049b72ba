import { actionStore } from '../../../actions/action-store'
import { ledgerAnswer } from '../../agent-ledger'
import type { BoardSource } from '../../board-source'

/** What agents propose to do, and what became of it. */
export const SOURCE: BoardSource = {
  id: 'agent.actions',
  read(read) {
    const actions = actionStore(read.state).all()
    const own = actions.filter(({ workspaceId }) => workspaceId === read.caller.workspace.id)
    const entries = own.map(({ id, title, agentName, status }) => {
      return { id, title, agent: agentName, status: status === 'needs_account_choice' ? 'pending' : status }
    })
    return ledgerAnswer(read, 'agent.actions', entries)
  },
}
