// Every write shows at once and is rolled back if it fails. The sync generation counts the reads that replaced the
// list: a write that finds it changed neither merges nor rolls back, since the list is no longer the one it changed.
// After a write without an answer, the list is read again, and tells whether it was made.

import type { ToastOptions } from '../../../renderer/shared/overlays/toast-list'
import { type BegunWork, beginWork } from '../../../renderer/shared/unsent/begin-work'
import { isNetworkFailure } from '../../../renderer/shared/web/web-response'
import {
  createLearning,
  deleteLearning,
  fetchLearnings,
  type Learning,
  type LearningChange,
  type Learnings,
  memoryErrorMessage,
  patchLearning,
} from './learnings-api'
import { MEMORY_WRITE_COPY } from './memory-copy'

export const TEMPORARY_PREFIX = 'optimistic:'
export const NO_LEARNINGS: Learnings = { learnings: [], counts: { pending: 0, approved: 0, rejected: 0 } }

type Host = {
  readonly onList: (list: Learnings) => void
  readonly onBusy: (id: string, isBusy: boolean) => void
  readonly showToast: (toast: ToastOptions) => void
  readonly onFailed: (message: string, content: string) => void
}

type Write = {
  readonly id: string
  /** What the learning becomes at once. Nothing, for a delete. */
  readonly optimistic?: Learning
  readonly content: string
  readonly send: () => Promise<Learning | undefined>
  /** Whether a list that was read afterwards shows the write. */
  readonly isMade: (list: Learnings) => boolean
  readonly messages: { readonly done: string; readonly failed: string }
}

/** The list of learnings with its reads and writes. A write resolves true when it was saved. */
export function createMemoryStore({ onList, onBusy, showToast, onFailed }: Host) {
  let list = NO_LEARNINGS
  let syncGeneration = 0
  let savedWrites = 0
  let reading = new AbortController()

  function show(next: Learnings) {
    list = next
    onList(next)
  }

  async function read(workspaceId?: string): Promise<void> {
    reading.abort()
    reading = new AbortController()
    const { signal } = reading
    const writesBefore = savedWrites
    const fresh = await fetchLearnings(signal, workspaceId)
    if (signal.aborted) return
    if (writesBefore !== savedWrites) return read(workspaceId) // The list may be older than a write that ended meanwhile.
    syncGeneration += 1
    show(fresh)
  }

  /** A failure leaves the list as it is, and `fetchLearnings` has logged it. */
  const readAfterWrite = () => void read().catch(() => {})

  /** Another workspace may be chosen by now, whose list would say nothing of the write. */
  async function wasMade(isMade: Write['isMade'], begun: BegunWork): Promise<boolean> {
    if (begun.isOver()) return false
    const generation = syncGeneration
    await read(begun.workspaceId).catch(() => {})
    return generation !== syncGeneration && isMade(list)
  }

  async function write({ id, optimistic, content, send, isMade, messages }: Write): Promise<boolean> {
    const begun = beginWork()
    const generation = syncGeneration
    const position = list.learnings.findIndex((learning) => learning.id === id)
    const before = list.learnings[position]
    const put = (learning: Learning | undefined) => show(withLearning(list, id, learning, Math.max(position, 0)))
    onBusy(id, true)
    put(optimistic)
    try {
      const stored = await send()
      savedWrites += 1
      if (generation !== syncGeneration) readAfterWrite()
      else if (stored) put(stored)
      showToast({ message: messages.done, tone: 'success' })
      return true
    } catch (failure) {
      if (generation === syncGeneration) put(before)
      if (isNetworkFailure(failure) && (await wasMade(isMade, begun))) {
        showToast({ message: messages.done, tone: 'success' })
        return true
      }
      onFailed(memoryErrorMessage(failure, messages.failed), content)
      return false
    } finally {
      onBusy(id, false)
    }
  }

  const find = (id: string) => list.learnings.find((learning) => learning.id === id)

  async function change(id: string, fields: LearningChange, messages: Write['messages']) {
    const learning = find(id)
    if (!learning) return false
    const changed = { ...learning, ...fields }
    return write({
      id,
      optimistic: changed,
      content: learning.content,
      send: () => patchLearning(id, fields),
      isMade: ({ learnings }) =>
        learnings.some((now) => {
          return now.id === id && now.content === changed.content && now.reviewStatus === changed.reviewStatus
        }),
      messages,
    })
  }

  async function createFact(text: string) {
    const content = text.trim()
    if (!content) return false
    const optimistic = temporaryLearning(content)
    const known = new Set(list.learnings.map(({ id }) => id))
    return write({
      id: optimistic.id,
      optimistic,
      content,
      send: () => createLearning(content),
      isMade: ({ learnings }) => learnings.some((now) => now.content === content && !known.has(now.id)),
      messages: MEMORY_WRITE_COPY.create,
    })
  }

  async function deleteRow(id: string) {
    const learning = find(id)
    if (!learning) return
    await write({
      id,
      content: learning.content,
      send: () => deleteLearning(id),
      isMade: ({ learnings }) => !learnings.some((now) => now.id === id),
      messages: MEMORY_WRITE_COPY.delete,
    })
  }

  return {
    read: () => read(),
    stopReading: () => reading.abort(),
    writes: {
      createFact,
      deleteRow,
      onApprove: (id: string) => change(id, { reviewStatus: 'approved' }, MEMORY_WRITE_COPY.approve),
      rejectRow: (id: string) => change(id, { reviewStatus: 'rejected' }, MEMORY_WRITE_COPY.reject),
      restoreRow: (id: string) => change(id, { reviewStatus: 'pending' }, MEMORY_WRITE_COPY.restore),
      editRow: (id: string, content: string) => change(id, { content }, MEMORY_WRITE_COPY.edit),
    },
  }
}

/** Replaces or removes the learning with this id, or inserts it at `position`. The counts follow. */
function withLearning(list: Learnings, id: string, next: Learning | undefined, position: number): Learnings {
  const index = list.learnings.findIndex((learning) => learning.id === id)
  const previous = list.learnings[index]
  const counts = { ...list.counts }
  if (previous) counts[previous.reviewStatus] -= 1
  if (next) counts[next.reviewStatus] += 1
  const added = next ? [next] : []
  const learnings = previous
    ? list.learnings.toSpliced(index, 1, ...added)
    : list.learnings.toSpliced(position, 0, ...added)
  return { learnings, counts }
}

function temporaryLearning(content: string): Learning {
  const id = `${TEMPORARY_PREFIX}${Date.now()}:${Math.random().toString(36).slice(2)}`
  const now = new Date().toISOString()
  return { id, content, confidence: 'high', reviewStatus: 'approved', reviewedAt: now, createdAt: now, updatedAt: now }
}
