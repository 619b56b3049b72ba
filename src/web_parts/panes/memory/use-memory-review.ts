// Every write shows at once and is rolled back if it fails. The sync generation counts the reads that replaced the
// list: a write that finds it changed neither merges nor rolls back, since the list is no longer the one it changed.
import { useEffect, useRef, useState } from 'react'
import { useWindowReturn } from '../../../renderer/shared/reads/use-window-return'
import { useToast } from '../../kit/overlays/toasts'
import { useAsync } from '../../runtime/query/use-async'
import {
  createLearning,
  deleteLearning,
  fetchLearnings,
  type Learning,
  type LearningChange,
  type Learnings,
  memoryErrorMessage,
  patchLearning,
  type ReviewStatus,
} from './learnings-api'
import { MEMORY_WRITE_COPY, memoryCappedNote } from './memory-copy'

const TEMPORARY_PREFIX = 'optimistic:'
const NO_LEARNINGS: Learnings = { learnings: [], counts: { pending: 0, approved: 0, rejected: 0 } }

type Write = {
  readonly id: string
  /** What the learning becomes at once. Nothing, for a delete. */
  readonly optimistic?: Learning
  readonly send: () => Promise<Learning | undefined>
  readonly messages: { readonly done: string; readonly failed: string }
}

export function useMemoryReview() {
  const [list, setList] = useState<Learnings | null>(null)
  const [filter, setFilter] = useState<ReviewStatus>('pending')
  const [busyIds, setBusyIds] = useState<readonly string[]>([])
  const { showToast } = useToast()
  const live = useRef({ list: NO_LEARNINGS, syncGeneration: 0, savedWrites: 0, reading: new AbortController() }).current

  function show(next: Learnings) {
    live.list = next
    setList(next)
  }

  async function read(): Promise<void> {
    live.reading.abort()
    live.reading = new AbortController()
    const { savedWrites, reading } = live
    const fresh = await fetchLearnings(reading.signal)
    if (reading.signal.aborted) return
    if (savedWrites !== live.savedWrites) return read() // The list may be older than a write that ended meanwhile.
    live.syncGeneration += 1
    show(fresh)
  }
  const { isLoading, error, refetch } = useAsync(read)
  useWindowReturn(refetch)
  useEffect(() => () => live.reading.abort(), [live])

  async function write({ id, optimistic, send, messages }: Write): Promise<boolean> {
    const { syncGeneration } = live
    const position = live.list.learnings.findIndex((learning) => learning.id === id)
    const before = live.list.learnings[position]
    const put = (learning: Learning | undefined) => show(withLearning(live.list, id, learning, Math.max(position, 0)))
    setBusyIds((ids) => [...ids, id])
    put(optimistic)
    try {
      const stored = await send()
      live.savedWrites += 1
      if (syncGeneration !== live.syncGeneration) void refetch()
      else if (stored) put(stored)
      showToast({ message: messages.done, tone: 'success' })
      return true
    } catch (failure) {
      if (syncGeneration === live.syncGeneration) put(before)
      showToast({ message: memoryErrorMessage(failure, messages.failed), tone: 'error' })
      return false
    } finally {
      setBusyIds((ids) => ids.filter((busyId) => busyId !== id))
    }
  }

  const find = (id: string) => live.list.learnings.find((learning) => learning.id === id)

  async function change(id: string, fields: LearningChange, messages: Write['messages']) {
    const learning = find(id)
    if (!learning) return false
    return write({ id, optimistic: { ...learning, ...fields }, send: () => patchLearning(id, fields), messages })
  }

  async function createFact(text: string) {
    const content = text.trim()
    if (!content) return false
    const optimistic = temporaryLearning(content)
    return write({
      id: optimistic.id,
      optimistic,
      send: () => createLearning(content),
      messages: MEMORY_WRITE_COPY.create,
    })
  }

  async function deleteRow(id: string) {
    if (find(id)) await write({ id, send: () => deleteLearning(id), messages: MEMORY_WRITE_COPY.delete })
  }

  const { learnings, counts } = list ?? NO_LEARNINGS
  const visible = learnings.filter(({ reviewStatus }) => reviewStatus === filter)
  const isCapped = filter === 'rejected' && visible.length < counts.rejected
  return {
    ...{ counts, filter, setFilter, visible, busyIds, refetch, createFact, deleteRow },
    isLoading: isLoading && !list,
    isRefreshing: isLoading && list !== null,
    /** A failed refresh leaves the list, and whatever is being typed in it. */
    error: list ? null : error,
    isCreating: busyIds.some((id) => id.startsWith(TEMPORARY_PREFIX)),
    rejectedCappedNote: isCapped ? memoryCappedNote(visible.length, counts.rejected) : null,
    onApprove: (id: string) => change(id, { reviewStatus: 'approved' }, MEMORY_WRITE_COPY.approve),
    rejectRow: (id: string) => change(id, { reviewStatus: 'rejected' }, MEMORY_WRITE_COPY.reject),
    restoreRow: (id: string) => change(id, { reviewStatus: 'pending' }, MEMORY_WRITE_COPY.restore),
    editRow: (id: string, content: string) => change(id, { content }, MEMORY_WRITE_COPY.edit),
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
