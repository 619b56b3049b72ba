import { useEffect, useState } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'

export type AgentsState =
  { readonly status: 'loading' | 'failed' } | { readonly status: 'ready'; readonly agents: readonly TaskPerson[] }

/** The agents that can be given a task. They are read each time `on` turns true, and the last answer shows meanwhile. */
export function useTaskAgents(on: boolean): AgentsState {
  const [state, setState] = useState<AgentsState>({ status: 'loading' })
  useEffect(() => {
    if (!on) return
    let isWanted = true
    void readAgents().then((read) => isWanted && setState(read))
    return () => {
      isWanted = false
    }
  }, [on])
  return state
}

async function readAgents(): Promise<AgentsState> {
  try {
    const answer = await vemra.chat.listAgents()
    if (answer.status === 'manager-only') return { status: 'ready', agents: [] }
    if (answer.status !== 'ok') return { status: 'failed' }
    return { status: 'ready', agents: answer.agents.map(({ id, name, picture }) => ({ id, name, agent: { picture } })) }
  } catch (error) {
    console.error('tasks.agents_unread', error)
    return { status: 'failed' }
  }
}
