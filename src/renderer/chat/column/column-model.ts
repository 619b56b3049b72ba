// Where everything stands in the column. A chat with one agent and nobody else isn't listed as a chat: it is that
// agent's "place", shown as the agent's row or tile. Opening a place opens its chat, or starts one.
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { DEFAULT_AGENT_NAME } from '../../shared/faces/face-of'
import {
  agentPlacedKey,
  type ChatColumnPrefs,
  clientKey,
  GROUP_AGENTS,
  GROUP_AGENTS_KEY,
  GROUP_CHATS,
  GROUP_PINNED,
  isPinned,
} from '../preferences/chat-column-prefs'
import type { ChatTab } from '../store/create-chat-state'

/** The manager's place while the roster has no record of it. */
const MANAGER_PLACE = 'manager'

export type MoveTarget = { readonly key: string; readonly label: string }

export type ColumnGroup = MoveTarget & {
  readonly agents: readonly ChatAgent[]
  /** The open chats that the list doesn't have yet. */
  readonly openRows: readonly ChatTab[]
  readonly threads: readonly ChatThreadRow[]
}

type AgentWho = Pick<ChatThreadRow, 'agentId' | 'agentName'>

const AGENTS_TARGET: MoveTarget = { key: GROUP_AGENTS_KEY, label: GROUP_AGENTS }

export const placeIdOf = (agent: ChatAgent | null) => agent?.id ?? MANAGER_PLACE

/** `own`: each place's newest thread. Its earlier ones show only in the history. `rows`: the threads without a place. */
export function agentPlaces(threads: readonly ChatThreadRow[], agents: readonly ChatAgent[]) {
  const own = new Map<string, ChatThreadRow>()
  const rows: ChatThreadRow[] = []
  for (const thread of threads) {
    const place = placeOfThread(thread, agents)
    if (place === null) rows.push(thread)
    else if (!own.has(place)) own.set(place, thread)
  }
  return { own, rows }
}

/** Of the open chats that aren't listed, one can stand for each place that has no thread. The others get a row. */
export function unlistedRows(
  unlisted: readonly ChatTab[],
  agents: readonly ChatAgent[],
  own: ReadonlyMap<string, unknown>,
) {
  const standIns = new Map<string, ChatTab>()
  const openRows: ChatTab[] = []
  for (const tab of unlisted) {
    const place = tab.elsewhere || tab.withOthers ? null : placeOfAgent(tab, agents)
    if (place === null || own.has(place) || standIns.has(place)) openRows.push(tab)
    else standIns.set(place, tab)
  }
  return { standIns, openRows }
}

/** Chats, a group for each client, then the person's sections. */
export function moveTargets(clients: ReadonlyMap<string, string>, { sections }: ChatColumnPrefs): MoveTarget[] {
  return [
    { key: GROUP_CHATS, label: GROUP_CHATS },
    ...[...clients].map(([key, label]) => ({ key, label })),
    ...sections.map((name) => ({ key: name, label: name })),
  ]
}

export const agentMoveTargets = (targets: readonly MoveTarget[]) => [...targets, AGENTS_TARGET]

/** The group that a thread is in while it isn't pinned. */
export function homeOf({ threadId, client }: ChatThreadRow, prefs: ChatColumnPrefs, targets: readonly MoveTarget[]) {
  return placedIn(threadId, prefs, targets) ?? (client ? clientKey(client.id) : GROUP_CHATS)
}

export function agentHome(agentId: string, prefs: ChatColumnPrefs, targets: readonly MoveTarget[]) {
  return placedIn(agentPlacedKey(agentId), prefs, targets) ?? GROUP_AGENTS_KEY
}

/** The groups that hold anything, in their order. `agents` are those without a tile. */
export function columnGroups(
  { threads, agents, openRows }: Omit<ColumnGroup, keyof MoveTarget>,
  prefs: ChatColumnPrefs,
  targets: readonly MoveTarget[],
): ColumnGroup[] {
  const pinned = prefs.pins.flatMap((id) => threads.find(({ threadId }) => threadId === id) ?? [])
  const unpinned = threads.filter(({ threadId }) => !isPinned(prefs, threadId))
  const groups: ColumnGroup[] = [
    { key: GROUP_PINNED, label: GROUP_PINNED, agents: [], openRows: [], threads: pinned },
    ...agentMoveTargets(targets).map((target) => ({
      ...target,
      agents: agents.filter(({ id }) => agentHome(id, prefs, targets) === target.key),
      openRows: target.key === GROUP_CHATS ? openRows : [],
      threads: unpinned.filter((thread) => homeOf(thread, prefs, targets) === target.key),
    })),
  ]
  return groups.filter((group) => group.agents.length + group.openRows.length + group.threads.length > 0)
}

/** By its id, or else by a name that only one agent has. Without a name it is the manager. */
export function soleAgentOf({ agentId, agentName }: AgentWho, agents: readonly ChatAgent[]): ChatAgent | undefined {
  const found = agents.filter((agent) => {
    if (agentId) return agent.id === agentId
    return agentName === null ? agent.isManager : agent.name === agentName
  })
  return found.length === 1 ? found[0] : undefined
}

function placeOfThread(thread: ChatThreadRow, agents: readonly ChatAgent[]): string | null {
  return thread.otherAgents?.length || thread.people?.length ? null : placeOfAgent(thread, agents)
}

function placeOfAgent(who: AgentWho, agents: readonly ChatAgent[]): string | null {
  const isManagers = (who.agentName ?? DEFAULT_AGENT_NAME) === DEFAULT_AGENT_NAME
  return (
    soleAgentOf(who, agents)?.id ?? (isManagers && !agents.some(({ isManager }) => isManager) ? MANAGER_PLACE : null)
  )
}

/** A group that the column no longer has doesn't count. */
function placedIn(key: string, { placed }: ChatColumnPrefs, targets: readonly MoveTarget[]): string | undefined {
  return targets.find((target) => target.key === placed[key])?.key
}
