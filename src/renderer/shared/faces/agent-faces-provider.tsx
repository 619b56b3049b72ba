import { createContext, type ReactNode, useCallback, useContext, useEffect, useRef, useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { Refusal } from '../../../bridge/service-answer'
import { type AgentWho, type Face, faceOf } from './face-of'

type AgentRoster = {
  /** The manager comes first. */
  readonly agents: readonly ChatAgent[]
  readonly status: 'loading' | 'ready' | 'failed'
  readonly reload: () => void
}
const FacesContext = createContext<AgentRoster>({ agents: [], status: 'ready', reload: () => {} })

export const useAgentRoster = () => useContext(FacesContext)
export const useAgentFace = (who: AgentWho): Face => faceOf(who, useAgentRoster().agents)

type Props = {
  readonly listAgents: () => Promise<
    { readonly status: 'ok'; readonly agents: readonly ChatAgent[] } | { readonly status: 'manager-only' } | Refusal
  >
  /** Changing it reloads the agents. */
  readonly epoch: unknown
  readonly children: ReactNode
}

/** Provides the workspace's agents to all avatars inside it. A failed read keeps those already known. */
export function AgentFacesProvider({ listAgents, epoch, children }: Props) {
  const [agents, setAgents] = useState<readonly ChatAgent[]>([])
  const [status, setStatus] = useState<AgentRoster['status']>('loading')
  const newestRead = useRef(0)

  const read = useCallback(async () => {
    const readNumber = ++newestRead.current
    const answer = await listAgents().catch((error) => {
      console.warn('chat.agent_faces_failed', error)
      return { status: 'unavailable' } as const
    })
    if (readNumber !== newestRead.current) return
    if (answer.status === 'ok') setAgents(answer.agents)
    setStatus(answer.status === 'ok' || answer.status === 'manager-only' ? 'ready' : 'failed')
  }, [listAgents])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the epoch is what asks for another read.
  useEffect(() => {
    void read()
    return () => {
      newestRead.current += 1
    }
  }, [read, epoch])

  const reload = () => {
    setStatus('loading')
    void read()
  }
  return <FacesContext value={{ agents, status, reload }}>{children}</FacesContext>
}
