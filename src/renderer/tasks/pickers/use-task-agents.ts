import type { TaskPerson } from '../../../bridge/tasks/task'
import { useRead } from '../../shared/reads/use-read'

export type AgentsState =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly agents: readonly TaskPerson[] }

/** The agents that can be given a task. They are read each time `on` turns true, and the last answer shows meanwhile. */
export function useTaskAgents(on: boolean): AgentsState {
  return useRead<AgentsState>({
    key: on ? 'agents' : null,
    read: readAgents,
    rejected: { status: 'failed' },
    logName: 'tasks.agents_unread',
  }).latest
}

async function readAgents(): Promise<AgentsState> {
  const answer = await vemra.chat.listAgents()
  if (answer.status === 'manager-only') return { status: 'ready', agents: [] }
  if (answer.status !== 'ok') return { status: 'failed' }
  return { status: 'ready', agents: answer.agents.map(({ id, name, picture }) => ({ id, name, agent: { picture } })) }
}
