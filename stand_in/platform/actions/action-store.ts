import { pendingCallActions } from '../calls/call-actions'
import { type Answer, type Caller, json, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import { type AgentAction, isOpen, type Verb } from './agent-action'

/** Every agent action, wherever it was proposed. Those of calls follow from the calls until they are decided. */
export const actionStore = defineStore((state) => {
  const stored = new Map<string, AgentAction>()
  const all = () => [...stored.values(), ...pendingCallActions(state).filter(({ id }) => !stored.has(id))]
  return {
    all,
    find: (id = '') => stored.get(id) ?? all().find((action) => action.id === id),
    add: (action: AgentAction) => void stored.set(action.id, action),
  }
})

/** The one way to decide an action, so that every screen that shows it agrees. */
export function decideAction(state: PlatformState, caller: Caller, id: string | undefined, verb: Verb): Answer {
  if (caller.role === 'guest') return refuse(403, 'not_allowed', { userMessage: 'Guests can’t decide for the team.' })
  const found = actionStore(state).find(id)
  const action = found?.workspaceId === caller.workspace.id ? found : undefined
  if (!action || !isOpen(action)) {
    const details = { message: 'This was decided already.', status: action?.status }
    return refuse(409, 'action_not_pending_or_not_found', details)
  }

  if (verb === 'reject') {
    action.onRejected?.()
    action.status = 'rejected'
  } else {
    const refusal = action.refuseApproval?.(caller)
    if (refusal) return refusal
    action.status = action.apply?.(caller) === false ? 'failed' : 'applied'
  }
  actionStore(state).add(action)
  return json({ actionId: action.id })
}
