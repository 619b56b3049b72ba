/*
 * Serves the catalog of models and keeps a thread's choice. The catalog differs between threads
 * only in the chosen id and the label of a retired model. A choice is valid if the label lookup
 * finds it, and the thread routes use the same lookup to name the model in an answer.
 */
import { z } from 'zod'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { withThread } from './chat-store'

const THREAD_MODEL = '/api/desktop/chat/threads/:id/model'

/**
 * The order of the keys is the order of the groups in the catalog. A model whose provider has no
 * key here would show up in no group.
 */
const PROVIDERS = { 'smart-routing': 'Vemra', alder: 'Alder', birch: 'Birch Labs', rowan: 'Rowan' }
const MODELS = [
  { id: 'smart-routing', provider: 'smart-routing', label: 'Smart routing' },
  { id: 'alder-swift', provider: 'alder', label: 'Alder Swift', costTooltip: 'About 1 credit an answer' },
  { id: 'alder-deep', provider: 'alder', label: 'Alder Deep', costTooltip: 'About 5 credits an answer' },
  { id: 'birch-4', provider: 'birch', label: 'Birch Labs: Birch 4', costTooltip: 'About 3 credits an answer' },
  { id: 'birch-4-mini', provider: 'birch', label: 'Birch Labs: Birch 4 mini' },
  { id: 'rowan-long', provider: 'rowan', label: 'Rowan Long (preview)', costTooltip: 'About 8 credits an answer' },
]
/**
 * A preset is chosen by its id, like a model. Ids have to differ across both lists, because the
 * lookup searches the models first and stops at the first match.
 */
const PRESETS = [
  { id: 'fast', label: 'Fast', description: 'For quick questions', modelLabel: 'Birch Labs: Birch 4 mini' },
  { id: 'thorough', label: 'Thorough', description: 'For research and long texts', modelLabel: 'Alder Deep' },
  { id: 'max', label: 'Max', description: 'The most capable model', modelLabel: 'Rowan Long (preview)', badge: '8×' },
]
/** No longer offered. One seeded chat still has it. */
const RETIRED = { id: 'alder-classic', label: 'Alder Classic' }

/** Undefined for the default, and for a model that isn't offered. */
export const modelLabel = (modelId: string | null) => [...MODELS, ...PRESETS].find(({ id }) => id === modelId)?.label

export function modelRoutes(state: PlatformState): ProductRoute[] {
  return [
    { method: 'GET', path: '/api/desktop/chat/model', answer: () => catalog(null) },
    { method: 'GET', path: THREAD_MODEL, answer: withThread(state, ({ modelId }) => catalog(modelId)) },
    {
      method: 'PATCH',
      path: THREAD_MODEL,
      answer: withBody(
        z.object({ modelId: z.string().nullable() }),
        withThread(state, (thread, { body: { modelId } }) => {
          // Null passes and brings back the default. The retired id is in neither list, so a
          // thread that has left it can't return to it.
          if (modelId !== null && !modelLabel(modelId)) return refuse(400, 'unknown_model')
          thread.modelId = modelId
          return json({ modelId })
        }),
      ),
    },
  ]
}

function catalog(modelId: string | null) {
  // The retired model is in no group, so its label is sent separately for a thread that still has
  // it.
  const isRetired = modelId === RETIRED.id
  return json({
    modelId,
    unavailableModelLabel: isRetired ? RETIRED.label : null,
    defaultLabel: 'Alder Swift',
    catalog: Object.keys(PROVIDERS).map((provider) => ({
      provider,
      models: MODELS.filter((model) => model.provider === provider),
    })),
    providerLabels: PROVIDERS,
    presets: PRESETS,
  })
}
