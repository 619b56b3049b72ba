/*
 * The shape of one chat, whose title, model, members, other agents and messages change in place
 * while its id, workspace, lead and client stay fixed.
 */
import type { ThreadMessage } from '../agents/agent-run'
import type { Company, Workspace } from '../company/create-company'
import type { Person } from '../company/people'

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
