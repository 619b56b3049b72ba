/*
 * Answers what a new chat in the caller's workspace can be started with. The thread routes use the
 * same two lookups, for agents and for clients, to check a request for a new chat. So what is
 * offered here and what is accepted there come from one source.
 */
import type { Workspace } from '../company/create-company'
import { stableId } from '../company/stable-id'
import { json, type ProductRoute } from '../route'
import type { PlatformState } from '../state'
import { presetAvatar } from '../web_app/resizer-routes'
import { agentsOf } from './chat-store'

/** Only the company's main workspace has clients. */
export function clientsOf({ company }: PlatformState, workspace: Workspace) {
  // In other workspaces the list is empty, so a request there that names a client is refused.
  const clients = workspace === company.workspaces.tidewell ? company.clients : []
  return clients.map(({ id, name }) => ({ id, name, color: null }))
}

/** What a chat can be started with: agents and clients. */
export function choiceRoutes(state: PlatformState): ProductRoute[] {
  const { company } = state
  return [
    {
      method: 'GET',
      path: '/api/desktop/agents',
      answer: ({ workspace }) =>
        json({
          agents: agentsOf(state, workspace).map(({ id, name, purpose }) => ({
            id,
            name,
            description: purpose,
            initials: name.slice(0, 2).toUpperCase(),
            avatarUrl: presetAvatar(name),
            isManager: id === company.manager.id,
          })),
          severalAgents: workspace === company.workspaces.tidewell,
        }),
    },
    {
      method: 'GET',
      path: '/api/desktop/chat/clients',
      answer({ workspace }) {
        // The one space is sent even when it has no clients.
        const clients = clientsOf(state, workspace).map((client) => ({ ...client, isClient: true }))
        return json({ spaces: [{ id: stableId('space', 'Clients'), name: 'Clients', clients }] })
      },
    },
  ]
}
