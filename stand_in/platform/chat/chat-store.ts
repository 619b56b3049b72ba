import type { ThreadMessage } from '../agents/agent-run'
import type { Company, Workspace } from '../company/create-company'
import type { Person } from '../company/people'
import { type Answer, type ProductRequest, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import { seedChats } from './seed-chats'

export type Agent = Company['manager']

export type ChatThread = {
  readonly id: string
  readonly workspace: Workspace
  /** Null until the first message names it. */
  title: string | null
  titleIsCustom: boolean
  readonly lead: Agent
  readonly otherAgents: Agent[]
  /** The owner first. */
  readonly members: Person[]
  readonly clientId: string | null
  modelId: string | null
  readonly createdAt: string
  readonly messages: ThreadMessage[]
}

/** The threads of all workspaces, by id. */
export const chatStore = defineStore((state) => new Map(seedChats(state).map((thread) => [thread.id, thread])))

/** The manager first. The smaller workspaces have one agent besides it. */
export function agentsOf({ company }: PlatformState, workspace: Workspace): readonly Agent[] {
  const { manager, agents, workspaces } = company
  return [manager, ...(workspace === workspaces.tidewell ? agents : agents.slice(0, 1))]
}

/** Finds the thread of the path's `:id`. For other workspaces and for people outside it, a thread doesn't exist. */
export function withThread<Request extends ProductRequest>(
  state: PlatformState,
  answer: (thread: ChatThread, request: Request) => Answer,
) {
  return (request: Request): Answer => {
    const thread = chatStore(state).get(request.params.id ?? '')
    const isVisible = thread?.workspace === request.workspace && thread.members.includes(request.person)
    return isVisible ? answer(thread, request) : refuse(404, 'thread_not_found')
  }
}
