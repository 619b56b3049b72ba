/*
 * Reads which model a chat uses and lets the person choose another. The read gives a catalog, and
 * the last save is laid over it, so the new choice shows without reading again. With a thread,
 * `pick` goes through `saveModel`, one save at a time; without one, it only hands the choice to
 * `onDraft`. A save is tied to the identity of the read it was made on, and loses its effect when
 * a newer read takes that one's place.
 */
import { useState } from 'react'
import type { ModelCatalog } from '../../../../bridge/chat/model-catalog'
import { useSayAfterLeaving } from '../../../shared/navigation/late-notes'
import { type Loading, useRead } from '../../../shared/reads/use-read'
import { useLatest } from '../../../shared/use-latest'
import { useWorkspaceChange } from '../../../shared/workspace/use-workspace-change'
import { useWorkspaces, workspaceToRead } from '../../../shared/workspace/use-workspaces'
import { settleWrite } from '../../../shared/writes/settle'
import { CHAT_COPY } from '../../chat-copy'

type Answered =
  | { readonly status: 'ready'; readonly catalog: ModelCatalog }
  | { readonly status: 'unsupported' }
  | { readonly status: 'failed' }
export type ModelRead = Answered | Loading

export type ModelChoice = {
  readonly read: ModelRead
  readonly reload: () => void
  readonly saving: boolean
  readonly error: string | null
  /** Null is the default model. Says whether the choice was taken. */
  readonly pick: (modelId: string | null) => Promise<boolean>
}

/** How the last save ended. It counts only as long as the read that it was made on. */
type Save = { readonly read: ModelRead; readonly modelId: string | null; readonly error: string | null }

/** A thread's model is saved at once. A chat without a thread holds its choice as `draft`, until its first message. */
export function useChatModel(
  threadId: string | null,
  draft: string | null,
  onDraft: (modelId: string | null) => void,
): ModelChoice {
  const { state: read, retry } = useRead<Answered>({
    key: threadId ?? '',
    async read() {
      const answer = await vemra.chat.getModel(threadId)
      if (answer.status === 'ok') return { status: 'ready', catalog: answer.catalog }
      // Every answer other than 'ok' and 'unsupported' becomes 'failed', so callers have fewer
      // cases to tell apart.
      return answer.status === 'unsupported' ? answer : { status: 'failed' }
    },
    rejected: { status: 'failed' },
    logName: 'chat.model_read_failed',
  })
  // A thread stays in its workspace. A chat without one follows the chosen workspace.
  useWorkspaceChange(workspaceToRead(useWorkspaces()), () => threadId === null && retry())
  const [saving, setSaving] = useState(false)
  const [lastSave, setLastSave] = useState<Save | null>(null)
  const newestRead = useLatest(read)
  const sayAfterLeaving = useSayAfterLeaving()

  const save = lastSave?.read === read ? lastSave : null
  // The fallback is between the two objects, not their ids. A save of null, the default model,
  // therefore wins over a catalog that still says 'old'.
  const savedId = (save ?? (read.status === 'ready' ? read.catalog : null))?.modelId ?? null

  async function pick(modelId: string | null) {
    if (read.status !== 'ready' || saving) return false
    if (threadId === null) {
      onDraft(modelId)
      return true
    }
    // Clears the error of the previous try, but keeps showing the model that is known to be saved
    // until the answer comes.
    setLastSave({ read, modelId: savedId, error: null })
    setSaving(true)
    const outcome = await saveModel(threadId, modelId)
    // Must come before the check of the read below. Otherwise a change of thread during the save
    // would leave `saving` on and block every later pick.
    setSaving(false)
    if (outcome.error) sayAfterLeaving(outcome.error)
    // `read` is the one from when the person picked. If another has replaced it, the outcome
    // belongs to an older state and must not be shown on the new one.
    if (newestRead.current !== read) return false
    // The outcome has either `modelId` or `error` and overrides just that one. If 'deep' is saved
    // and 'swift' is then refused, `modelId` stays 'deep' beside the error.
    setLastSave({ read, modelId: savedId, error: null, ...outcome })
    // Tests for the key, not its value, because null is a valid choice.
    return 'modelId' in outcome
  }

  return {
    read: read.status === 'ready' ? withModel(read.catalog, threadId === null ? draft : savedId) : read,
    reload: retry,
    saving,
    error: save?.error ?? null,
    pick,
  }
}

async function saveModel(threadId: string, modelId: string | null) {
  const answer = await settleWrite('chat.model_save_failed', vemra.chat.setModel(threadId, modelId), {
    // Used to find out what became of a save whose answer was lost: it counts as done only if the
    // thread now has the requested model.
    async readAgain() {
      const read = await vemra.chat.getModel(threadId)
      if (read.status !== 'ok') return 'not-known'
      return read.catalog.modelId === modelId ? 'done' : 'not-done'
    },
  })
  if (answer.status === 'saved') return { modelId: answer.modelId }
  if (answer.status === 'unanswered') {
    if (answer.found === 'done') return { modelId }
    return { error: answer.found === 'not-known' ? CHAT_COPY.modelMaybe : CHAT_COPY.modelSaveFailed }
  }
  if (answer.status === 'not-found') return { error: CHAT_COPY.threadGone }
  return { error: answer.status === 'refused' ? answer.message : CHAT_COPY.modelSaveFailed }
}

/** Another choice also ends the notice about a model that is gone. */
function withModel(catalog: ModelCatalog, modelId: string | null): ModelRead {
  // An unchanged model keeps the catalog as it is, with its notice about a model that is gone.
  const isSame = modelId === catalog.modelId
  return { status: 'ready', catalog: isSame ? catalog : { ...catalog, modelId, unavailableModelLabel: null } }
}
