import type { Workspace } from '../company/create-company'
import { type Answer, type ProductRequest, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import type { Agent, ChatThread } from './chat-thread'
import { seedChats } from './seed-chats'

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
