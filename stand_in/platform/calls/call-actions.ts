// The to-dos and decisions of a call, as actions that wait for approval.
import type { AgentAction } from '../actions/agent-action'
import { stableId } from '../company/stable-id'
import { refuse } from '../route'
import type { PlatformState } from '../state'
import { contentOf, type Found } from './call-scripts'
import { callStore } from './call-store'
import type { RecordedCall, Verdict } from './create-call-history'
import { addTodoTask, ownerAndDueOf } from './todo-tasks'

const WEEK_MS = 7 * 86_400_000
const HELD_WITHOUT_LIST = refuse(403, 'held_without_list', { userMessage: 'Choose a list for it on the call’s page.' })

type Staged = 'todos' | 'decisions'

export const actionIdOf = (call: RecordedCall, kind: Staged, at: number) =>
  stableId('action', `${call.id} ${kind} ${at}`)

/** The approval of one to-do or decision, or null when it was only raised. After a week, old calls count as approved. */
export function reviewOf(call: RecordedCall, kind: Staged, at: number, now: number) {
  const actionId = actionIdOf(call, kind, at)
  const verdict = call.verdicts[actionId]
  if (verdict) return { actionId, status: verdict }
  const staging = contentOf(call)[kind][at]?.staging
  if (staging === 'raised') return null
  // Nobody has approved anything yet in a call that the app has just recorded.
  if (staging === 'failed' && !call.readyAt) return { actionId, status: 'rejected', applyFailed: true }
  if (now - call.startedAt >= WEEK_MS) return { actionId, status: 'approved' }
  return { actionId, status: 'pending', heldWithoutList: staging === 'held' }
}

export function pendingCallActions(state: PlatformState): AgentAction[] {
  const now = state.now()
  const recent = callStore(state)
    .all()
    .filter((call) => now - call.startedAt < WEEK_MS && call.live !== 'processing')
  return recent.flatMap((call) =>
    (['todos', 'decisions'] as const).flatMap((kind) =>
      contentOf(call)[kind].flatMap((found, at) => {
        const review = reviewOf(call, kind, at, now)
        return review?.status === 'pending' ? [actionOf(state, call, kind, found, review.actionId)] : []
      }),
    ),
  )
}

function actionOf(state: PlatformState, call: RecordedCall, kind: Staged, found: Found, id: string): AgentAction {
  const isTodo = kind === 'todos'
  const endedAt = call.startedAt + call.durationMs
  const title = found.text.replaceAll('{client}', call.client?.name ?? 'the client')
  const record = (verdict: Verdict) =>
    callStore(state).change(call.id, { verdicts: { ...call.verdicts, [id]: verdict } })
  return {
    id,
    title,
    workspaceId: call.workspaceId ?? state.company.workspaces.tidewell.id,
    actionType: isTodo ? 'vemra_task_create' : 'record_decision',
    agentName: 'Minutes',
    createdAt: endedAt,
    // The seeded calls repeat a few scripts, so only one of them fills inboxes, besides those that the app records.
    waitsOn: (isTodo && call.hasEveryFinding && ownerAndDueOf(call, found).member) || null,
    payload: { title, folder_name: call.client?.name },
    status: 'pending',
    refuseApproval: () => (found.staging === 'held' ? HELD_WITHOUT_LIST : null),
    apply(caller) {
      if (isTodo) addTodoTask(state, caller, call, found)
      record('applied')
      return true
    },
    onRejected: () => record('rejected'),
  }
}
