/*
 * Holds the state behind starting a chat: separate reads of agents, people and projects, the picks
 * made so far, and the request that creates the thread. The read functions turn the bridge's
 * answers into small status unions that the dialog can show. `start` sends the picked agents in
 * pick order; a created thread goes to `onStart` together with the picked people, and another
 * answer becomes the text in `startError`.
 */
import { useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import {
  CHAT_MAX_OTHER_AGENTS,
  type ChatClient,
  type ChatPerson,
  type ClientSpace,
} from '../../../bridge/chat/chat-thread'
import { DEFAULT_AGENT_NAME } from '../../shared/faces/face-of'
import { typeAhead } from '../../shared/focus/type-ahead'
import { useAction } from '../../shared/reads/use-action'
import { useRead } from '../../shared/reads/use-read'
import { CHAT_COPY } from '../chat-copy'
import type { StartedChat } from '../store/chat-desk'
import { chosenWorkspace } from '../store/chat-workspace'
import type { ChatApi } from '../store/create-chat-state'
import { notMade, workspaceProblem } from './not-made'

/** The one row offered in a workspace that has only its manager. Its id is never sent. */
const MANAGER_ONLY: ChatAgent = {
  id: 'manager-only',
  name: DEFAULT_AGENT_NAME,
  description: null,
  initials: DEFAULT_AGENT_NAME.charAt(0),
  picture: null,
  isManager: true,
}
const FAILED = { status: 'failed' } as const

type AgentsRead =
  | typeof FAILED
  | { readonly status: 'refused'; readonly message: string }
  | { readonly status: 'ready'; readonly agents: readonly ChatAgent[]; readonly severalAgents: boolean }
type PeopleRead = typeof FAILED | { readonly status: 'ready'; readonly people: readonly ChatPerson[] }
type ProjectsRead =
  { readonly status: 'failed' | 'unsupported' } | { readonly status: 'ready'; readonly spaces: readonly ClientSpace[] }

export type Picked = ChatAgent | ChatPerson
export type NewChat = ReturnType<typeof useNewChat>

/**
 * A person is known by `userId` and an agent by `isManager`. The hook's filters rest on the same
 * two fields, so neither type may gain the other's.
 */
export const pickId = (pick: Picked) => ('userId' in pick ? pick.userId : pick.id)

/** The new-chat dialog's reads, its picks and its start. */
export function useNewChat(viewerId: string, onStart: (started: StartedChat) => void) {
  const agents = useRead({
    key: true,
    read: async () => agentsRead(await vemra.chat.listAgents()),
    rejected: FAILED,
    logName: 'chat.list_agents_failed',
  })
  const projects = useRead({ key: true, read: readProjects, rejected: FAILED, logName: 'chat.list_clients_failed' })
  const people = useRead({
    key: viewerId,
    read: () => readPeople(viewerId),
    rejected: FAILED,
    logName: 'chat.list_people_failed',
  })
  /** The one whose agents and people are offered. */
  const [workspace] = useState(chosenWorkspace)
  /** In the order in which they were made: the first agent is the lead. */
  const [picks, setPicks] = useState<readonly Picked[]>([])
  const [project, setProject] = useState<ChatClient | null>(null)
  const [refusal, setRefusal] = useState<string | null>(null)

  const pickedAgents = picks.filter((pick) => 'isManager' in pick)
  // The lead plus the others. Until the agents are read, or when the workspace doesn't take
  // several, the limit is 1.
  const agentLimit = agents.state.status === 'ready' && agents.state.severalAgents ? 1 + CHAT_MAX_OTHER_AGENTS : 1
  const isPicked = (pick: Picked) => picks.some((picked) => pickId(picked) === pickId(pick))

  const create = useAction(
    async () => {
      // Otherwise the refusal of the last try would still show while this one runs.
      setRefusal(null)
      // The filter keeps the pick order, so people don't affect who leads: the picks person, A, B
      // give the lead A and the others [B].
      const [lead, ...others] = pickedAgents
      // Compared by identity, which works because `agentsRead` offers this very object and
      // `toggle` keeps it as it is. A copy would get its made-up id sent. The lead is also null
      // when only people are picked.
      const leadId = lead && lead !== MANAGER_ONLY ? lead.id : null
      // The picked people aren't part of this request. They are passed on through `onStart`.
      const creating = vemra.chat.createThread(leadId, others.map(pickId), project?.id ?? null, workspace.id)
      // Called before the await, so that it has the promise while the request is still running.
      // The promise gives true only for a thread that was made.
      typeAhead(creating.then(({ status }) => status === 'created'))
      const answer = await creating
      if (answer.status !== 'created') return setRefusal(notMade(answer))
      // A manager's id is given as null here even when it was sent as the lead. `withOthers` is
      // false for a lead alone, but true for a single person, because `lead` is undefined then and
      // no pick equals it.
      onStart({
        conversation: { threadId: answer.threadId, webLink: answer.webLink },
        agentName: lead?.name ?? null,
        agentId: lead?.isManager ? null : leadId,
        people: picks.filter((pick) => 'userId' in pick),
        withOthers: picks.some((pick) => pick !== lead),
        workspace,
      })
    },
    { failed: CHAT_COPY.startFailed, logName: 'chat.create_thread_failed' },
  )

  return {
    ...{ agents, people, projects, picks, project, setProject, isPicked },
    // Picks are matched by id, so one is still found after a new read has replaced the objects.
    // The agent limit isn't checked here: ask `agentBlocked` before adding an agent.
    toggle: (pick: Picked) =>
      setPicks(isPicked(pick) ? picks.filter((picked) => pickId(picked) !== pickId(pick)) : [...picks, pick]),
    // A picked agent is never blocked, or it couldn't be taken off once the limit is reached. With
    // a limit of 1, the first agent blocks the others until it is removed.
    agentBlocked: (agent: ChatAgent) => !isPicked(agent) && pickedAgents.length >= agentLimit,
    start: () => picks.length > 0 && create.run(),
    starting: create.busy,
    startError: create.error ?? refusal,
  }
}

function agentsRead(answer: Awaited<ReturnType<ChatApi['listAgents']>>): AgentsRead {
  // `status` has to come after the spread, which would otherwise put "ok" back.
  if (answer.status === 'ok') return { ...answer, status: 'ready' }
  if (answer.status === 'manager-only') return { status: 'ready', agents: [MANAGER_ONLY], severalAgents: false }
  const message = workspaceProblem(answer.status)
  return message ? { status: 'refused', message } : FAILED
}

async function readPeople(viewerId: string): Promise<PeopleRead> {
  const answer = await vemra.chat.listPeople()
  if (answer.status === 'ok') {
    // Leaves out the viewer. Only the viewer's id is put in lower case; the listed ids are
    // compared as they come.
    return { status: 'ready', people: answer.people.filter(({ userId }) => userId !== viewerId.toLowerCase()) }
  }
  // A refusal is an answer and not a rejection, so it is logged here under a name of its own.
  console.warn('chat.list_people_refused', answer.status)
  return FAILED
}

async function readProjects(): Promise<ProjectsRead> {
  const answer = await vemra.chat.listClients()
  if (answer.status === 'ok') return { status: 'ready', spaces: answer.spaces }
  // Kept apart from a failure, and not logged as a refusal.
  if (answer.status === 'unsupported') return answer
  console.warn('chat.list_clients_refused', answer.status)
  return FAILED
}
