/*
 * Reads the agents of the current workspace and shares them, with a status and a reload, through
 * one context that the two hooks consume. Each read takes a number from a shared counter, and its
 * answer counts only while that number is the newest. A new epoch empties the list during the
 * render, and the effect then starts the read for it.
 */
import { createContext, type ReactNode, useCallback, useContext, useEffect, useMemo, useRef, useState } from 'react'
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
  /**
   * Needs a stable identity: a new function makes a new `read`, which runs the effect and asks
   * again.
   */
  readonly listAgents: () => Promise<
    { readonly status: 'ok'; readonly agents: readonly ChatAgent[] } | { readonly status: 'manager-only' } | Refusal
  >
  /** The workspace, or null until it is known. When it changes, the old agents are gone at once and the new ones are read. */
  readonly epoch: unknown
  readonly children: ReactNode
}

/** Provides the workspace's agents to all avatars inside it. A failed read keeps those already known. */
export function AgentFacesProvider({ listAgents, epoch, children }: Props) {
  const [agents, setAgents] = useState<readonly ChatAgent[]>([])
  const [status, setStatus] = useState<AgentRoster['status']>('loading')
  const [shownEpoch, setShownEpoch] = useState(epoch)
  const newestRead = useRef(0)

  // Setting state during the render makes React render again before the children, so they don't
  // see the old workspace's agents under the new epoch. An effect would come too late for that.
  if (epoch !== shownEpoch) {
    setShownEpoch(epoch)
    setAgents([])
    setStatus('loading')
  }

  const read = useCallback(async () => {
    const readNumber = ++newestRead.current
    const answer = await listAgents().catch((error) => {
      console.warn('chat.agent_faces_failed', error)
      return { status: 'unavailable' } as const
    })
    // Outdated by a later read or by the cleanup below. After a change of epoch the counter goes
    // from 1 to 2 in the cleanup and to 3 in the new read, so an answer numbered 1 is dropped.
    if (readNumber !== newestRead.current) return
    if (answer.status === 'ok') setAgents(answer.agents)
    // `manager-only` is a valid answer without a list, so it is ready and leaves the agents as
    // they are.
    setStatus(answer.status === 'ok' || answer.status === 'manager-only' ? 'ready' : 'failed')
  }, [listAgents])

  useEffect(() => {
    // While the epoch is null nothing is read here, and the status stays at loading.
    if (epoch !== null) void read()
    return () => {
      newestRead.current += 1
    }
  }, [read, epoch])

  const roster = useMemo(() => {
    const reload = () => {
      setStatus('loading')
      void read()
    }
    return { agents, status, reload }
  }, [agents, status, read])
  return <FacesContext value={roster}>{children}</FacesContext>
}
