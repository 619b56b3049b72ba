/*
 * Reads which models a chat can use and saves the choice for a thread. `getModel` works with or
 * without a thread and passes the reply to `readCatalog`, which drops odd rows and puts labels on
 * the groups. `setModel` needs a thread and answers with the choice that the server reports back.
 */
import { z } from 'zod'
import type { ModelCatalog } from '../../bridge/chat/model-catalog'
import type { Refused } from '../backend/api/api-answer'
import type { Log } from '../backend/logger'
import { type ChatRequests, textOrNull, threadPath, unsupportedRoute } from './create-chat-requests'

const MODEL_REFUSALS = new Map([
  ['unknown_model', 'That model is no longer offered. Choose another one.'],
  ['invalid_body', 'That model can’t be chosen for this chat.'],
])

/**
 * Models and presets stay unknown here and are checked one by one later. A group without a
 * `provider` fails the whole reply instead, and `ask` then throws.
 */
const catalogReply = z.object({
  modelId: textOrNull,
  unavailableModelLabel: textOrNull,
  defaultLabel: textOrNull,
  catalog: z.object({ provider: z.string(), models: z.unknown().array() }).array(),
  providerLabels: z.record(z.string(), textOrNull).nullish(),
  presets: z.unknown().array().nullish(),
})
const modelRow = z.object({ id: z.string(), provider: z.string(), label: z.string(), costTooltip: textOrNull })
const presetRow = z.object({
  id: z.string(),
  label: z.string(),
  description: z.string(),
  modelLabel: textOrNull,
  badge: textOrNull,
})

/** The language model of a thread, or of a chat that has none yet. */
export function createChatModel({ api, log }: { readonly api: ChatRequests; readonly log: Log }) {
  async function getModel(threadId: string | null) {
    const answer = await api.ask({
      step: 'model',
      request: { method: 'GET', path: threadId ? threadPath(threadId, 'model') : '/api/desktop/chat/model' },
      threadId: threadId ?? undefined,
      reply: catalogReply,
      own: unsupportedRoute,
    })
    if (answer.status === 'ok') return { status: 'ok', catalog: readCatalog(answer.reply, api) } as const
    // Without a thread nothing can be missing but the route, so "not found" means `unsupported`.
    // With a thread it may be the thread that is gone, and the answer is passed on as it is.
    return answer.status === 'not-found' && !threadId ? ({ status: 'unsupported' } as const) : answer
  }

  async function setModel(threadId: string, modelId: string | null) {
    const answer = await api.ask({
      step: 'model-save',
      request: { method: 'PATCH', path: threadPath(threadId, 'model'), body: { modelId } },
      threadId,
      reply: z.object({ modelId: textOrNull }),
      // The refusals with a text for the person come first, then the unknown route. If both give
      // null, the shared thread rules apply.
      own: (refused) => modelRefusal(refused) ?? unsupportedRoute(refused),
    })
    if (answer.status !== 'ok') return answer
    log.info('chat.model_saved', { onDefault: answer.reply.modelId === null })
    // A null `modelId` means that the thread is on the default model.
    return { status: 'saved', modelId: answer.reply.modelId } as const
  }

  return { getModel, setModel }
}

function readCatalog(reply: z.infer<typeof catalogReply>, api: ChatRequests): ModelCatalog {
  // `choice` holds what is left of the reply: the chosen model and the two labels. A field added
  // to `catalogReply` ends up in the returned catalog too, unless it is taken out here.
  const { catalog, providerLabels, presets, ...choice } = reply
  const labels = new Map(Object.entries(providerLabels ?? {}))
  const groups = catalog.map(({ provider, models }) => ({
    provider,
    label: labels.get(provider) ?? provider,
    models: api.readRows(modelRow, models, 'chat.model_rows_skipped'),
  }))
  return {
    ...choice,
    groups: groups.filter(({ models }) => models.length > 0),
    presets: api.readRows(presetRow, presets ?? [], 'chat.preset_rows_skipped'),
  }
}

function modelRefusal({ code }: Refused) {
  // A code that isn't in the table gives null, so the caller's next rule gets its turn.
  const message = MODEL_REFUSALS.get(code ?? '')
  return message ? ({ status: 'refused', message } as const) : null
}
