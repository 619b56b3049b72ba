import type { ChatAgent } from '../../../bridge/chat/chat-agent'

/** The manager agent's name, unless the workspace gives another. */
export const DEFAULT_AGENT_NAME = 'Vemra'

/** The agent as a message or a task names it. Without a name it is the manager agent. */
export type AgentWho = {
  readonly agentId?: string | null
  readonly agentName: string | null
  readonly picture?: string | null
}
export type Face = { readonly name: string; readonly picture: string | null }

export function faceOf(who: AgentWho, agents: readonly ChatAgent[]): Face {
  const agent = (who.agentId && agents.find(({ id }) => id === who.agentId)) || onlyNamesake(who.agentName, agents)
  return {
    name: who.agentName ?? agent?.name ?? DEFAULT_AGENT_NAME,
    picture: who.picture ?? agent?.picture ?? null,
  }
}

/** Two agents with the same name can't be told apart, so neither matches. */
function onlyNamesake(name: string | null, agents: readonly ChatAgent[]): ChatAgent | undefined {
  const found = agents.filter((agent) => (name === null ? agent.isManager : agent.name === name))
  return found.length === 1 ? found[0] : undefined
}
