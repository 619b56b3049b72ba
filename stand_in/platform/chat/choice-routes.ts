import { z } from 'zod'
import type { Workspace } from '../company/create-company'
import { stableId } from '../company/stable-id'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { presetAvatar } from '../web_app/resizer-routes'
import { agentsOf, withThread } from './chat-store'

const CLIENT_COLOURS = ['#4a7c8c', '#c48452', '#708058', '#8e688a', '#5b7db1', '#b5654a']
const MODELS = [
  { id: 'alder-swift', provider: 'alder', label: 'Alder Swift', costTooltip: 'About 1 credit an answer' },
  { id: 'alder-deep', provider: 'alder', label: 'Alder Deep', costTooltip: 'About 5 credits an answer' },
]
const THREAD_MODEL = '/api/desktop/chat/threads/:id/model'

/** Only the company's main workspace has clients. */
export function clientsOf({ company }: PlatformState, workspace: Workspace) {
  const clients = workspace === company.workspaces.tidewell ? company.clients : []
  return clients.map(({ id, name }, index) => ({ id, name, color: CLIENT_COLOURS[index % CLIENT_COLOURS.length] }))
}

/** What a chat can be started with: agents, clients and models. */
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
        const clients = clientsOf(state, workspace).map((client) => ({ ...client, isClient: true }))
        return json({ spaces: [{ id: stableId('space', 'Clients'), name: 'Clients', clients }] })
      },
    },
    { method: 'GET', path: '/api/desktop/chat/model', answer: () => catalog(null) },
    { method: 'GET', path: THREAD_MODEL, answer: withThread(state, ({ modelId }) => catalog(modelId)) },
    {
      method: 'PATCH',
      path: THREAD_MODEL,
      answer: withBody(
        z.object({ modelId: z.string().nullable() }),
        withThread(state, (thread, { body: { modelId } }) => {
          if (modelId !== null && !MODELS.some(({ id }) => id === modelId)) return refuse(400, 'unknown_model')
          thread.modelId = modelId
          return json({ modelId })
        }),
      ),
    },
  ]
}

function catalog(modelId: string | null) {
  return json({
    modelId,
    defaultLabel: 'Alder Swift',
    catalog: [{ provider: 'alder', models: MODELS }],
    providerLabels: { alder: 'Alder' },
  })
}
