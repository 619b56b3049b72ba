/*
 * Ties an action in the shared store to the chat that proposed it. stageProposal builds one action
 * object and puts it into both stores, so a decision or an edit made through either is seen in
 * both. The action brings its own rules: refuseApproval says who may approve and when, and apply
 * carries out the approval.
 */
import { randomUUID } from 'node:crypto'
import { TASK_PRIORITIES } from '../../../../src/bridge/tasks/task'
import { actionStore } from '../../actions/action-store'
import type { AgentAction } from '../../actions/agent-action'
import { writableLists } from '../../calls/todo-tasks'
import { type Caller, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { addTask } from '../../tasks/task-model'
import { taskStore } from '../../tasks/task-store'
import type { ChatThread } from '../chat-thread'
import type { ProposalSeed } from './proposal-seeds'

/** An action of the shared store, with what only a chat knows of it. */
export type ChatProposal = {
  readonly action: AgentAction
  readonly seed: ProposalSeed
  readonly thread: ChatThread
  /**
   * Set once a rejection from the chat has gone through.
   */
  rejectionReason?: string
}

/** By action id, oldest first. */
export const proposalStore = defineStore(() => new Map<string, ChatProposal>())

/** Stages the action, and returns the tool call that tells of it. */
export function stageProposal(state: PlatformState, thread: ChatThread, seed: ProposalSeed, id: string = randomUUID()) {
  const { tool, actionType, title, payload, selfConfirm } = seed
  const action: AgentAction = {
    ...{ id, actionType, title, payload },
    workspaceId: thread.workspace.id,
    agentName: thread.lead.name,
    createdAt: state.now(),
    waitsOn: null,
    status: 'pending',
    // Reads the action when someone approves, not when it is staged, so an edit counts. A recap is
    // refused with 400 until its payload has a recipient_email that isn't empty.
    refuseApproval(caller) {
      if (approveBlocked(action, caller))
        return refuse(403, 'not_allowed', { userMessage: 'Ask an owner or an admin.' })
      const lacksRecipient = action.payload.recipient_missing && !action.payload.recipient_email
      return lacksRecipient ? refuse(400, 'recipient_missing', { userMessage: 'This email has no recipient.' }) : null
    },
    // Only a task has an effect here. Other types report success without doing anything.
    apply: (caller) => actionType !== 'vemra_task_create' || createTask(state, caller, action),
  }
  actionStore(state).add(action)
  proposalStore(state).set(id, { action, seed, thread })
  return { tool, args: payload, result: { ok: true, actionId: id, summary: title, selfConfirm } }
}

/**
 * Null means that the role may approve. Otherwise the word is the reason that the app receives.
 */
export function approveBlocked({ actionType }: AgentAction, { role }: Caller) {
  if (role === 'guest') return 'guest'
  return role === 'member' && actionType === 'call_scorecard_change' ? 'owner_or_admin' : null
}

/**
 * Returns false, and adds nothing, if the approver can't write to a list of that name.
 */
function createTask(state: PlatformState, caller: Caller, { id, title, payload }: AgentAction): boolean {
  const list = writableLists(state, caller).find(({ name }) => name === payload.list_name)
  if (!list) return false
  // The task takes over the action's id. An unknown priority becomes 'none', and an assignee id
  // that isn't a string leaves the task unassigned.
  addTask(taskStore(state, caller.workspace), {
    ...{ id, title, list },
    description: String(payload.description ?? ''),
    priority: TASK_PRIORITIES.find((priority) => priority === payload.priority) ?? 'none',
    assignee: typeof payload.assignee_user_id === 'string' ? { type: 'user', id: payload.assignee_user_id } : null,
  })
  return true
}
