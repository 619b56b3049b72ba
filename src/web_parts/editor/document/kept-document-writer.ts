// Keeps a document's details in the query cache true while it is edited. Nothing here starts a read: an entry that is
// marked out of date is read again when a screen next asks for it.
import { useMemo } from 'react'
import { z } from 'zod'
import type { AppQueryCache } from '../../runtime/query/create-app-query-cache'
import { queryKeys, type WorkspaceKey } from '../../runtime/query/query-keys'
import { useOptionalAppQueryCache } from '../../runtime/query/use-app-query'
import type { DocumentDetail } from './document-schema'

const savedDocumentAnswer = z.object({
  document: z.object({
    id: z.string(),
    title: z.string(),
    updatedAt: z.string(),
    category: z.string(),
    summary: z.string(),
    contentMarkdown: z.string(),
    rules: z.string().array(),
    agentMaintained: z.boolean(),
    indexingStatus: z.string().optional(),
    indexingError: z.string().nullish(),
  }),
})

export type KeptDocumentWriter = {
  readonly saved: (answer: unknown) => void
  /** The editor goes while this text is still on its way to the server. */
  readonly leaving: (contentMarkdown: string) => void
  readonly outOfDate: () => void
}

type KeptDetail = { readonly status: 'found'; readonly doc: DocumentDetail } | { readonly status: 'missing' }

/** The entries that are out of date only because of this page's own leaving text, each with its read time. */
const leavingMarks = new Map<string, number>()

export function useKeptDocumentWriter(documentId: string | null | undefined): KeptDocumentWriter {
  const cache = useOptionalAppQueryCache()
  return useMemo(
    () => ({
      saved: (answer) => isLive(cache) && writeSavedDocument(cache, answer, documentId),
      leaving: (text) => isLive(cache) && documentId && writeLeavingText(cache, documentId, text),
      outOfDate: () => isLive(cache) && documentId && markDocument(cache, documentId),
    }),
    [cache, documentId],
  )
}

/** For screens that change a document outside the editor. `mark` without an id marks them all. */
export function useCortexDocumentMarks() {
  const cache = useOptionalAppQueryCache()
  return useMemo(() => {
    function markAll() {
      if (!isLive(cache)) return
      for (const key of leavingMarks.keys()) if (key.startsWith(markKey(cache, ''))) leavingMarks.delete(key)
      markOutOfDate(cache, queryKeys.documents.all(cache.workspaceId))
    }
    function mark(documentId: string | null | undefined) {
      if (!documentId) markAll()
      else if (isLive(cache)) markDocument(cache, documentId)
    }
    return { mark, markAll }
  }, [cache])
}

function writeSavedDocument(cache: AppQueryCache, answer: unknown, documentId: string | null | undefined) {
  const saved = savedDocumentAnswer.safeParse(answer).data?.document
  if (!saved || (documentId && saved.id !== documentId)) {
    if (documentId) markDocument(cache, documentId)
    return
  }
  const { id, indexingStatus, indexingError = null, ...fields } = saved
  const { key, doc, state } = entryOf(cache, id)
  if (!doc || !state || Date.parse(fields.updatedAt) < Date.parse(doc.updatedAt)) return

  const isOwnMark = leavingMarks.get(markKey(cache, id)) === state.dataUpdatedAt
  leavingMarks.delete(markKey(cache, id))
  void cache.cancelQueries(key)
  const indexing = indexingStatus === undefined ? {} : { indexingStatus, indexingError }
  writeDetail(cache, key, { ...doc, ...fields, ...indexing }, state.dataUpdatedAt)
  if (state.isInvalidated && !isOwnMark) markOutOfDate(cache, key)
}

function writeLeavingText(cache: AppQueryCache, documentId: string, contentMarkdown: string) {
  const { key, doc, state } = entryOf(cache, documentId)
  if (!state) return
  void cache.cancelQueries(key)
  if (doc) {
    writeDetail(cache, key, { ...doc, contentMarkdown }, state.dataUpdatedAt)
    if (state.isInvalidated) leavingMarks.delete(markKey(cache, documentId))
    else leavingMarks.set(markKey(cache, documentId), state.dataUpdatedAt)
  }
  markOutOfDate(cache, key)
}

function entryOf(cache: AppQueryCache, documentId: string) {
  const key = queryKeys.documents.detail(cache.workspaceId, documentId)
  const kept = cache.getQueryData<KeptDetail>(key)
  return { key, doc: kept?.status === 'found' ? kept.doc : null, state: cache.getQueryState(key) }
}

/** Clears the entry's mark. It keeps its read time, so that the write doesn't count as a fresh read. */
function writeDetail(cache: AppQueryCache, key: WorkspaceKey, doc: DocumentDetail, readAt: number) {
  cache.setQueryData(key, { ...cache.getQueryData<KeptDetail>(key), doc }, { updatedAt: readAt })
}

function markDocument(cache: AppQueryCache, documentId: string) {
  leavingMarks.delete(markKey(cache, documentId))
  markOutOfDate(cache, queryKeys.documents.detail(cache.workspaceId, documentId))
}

function markOutOfDate(cache: AppQueryCache, key: WorkspaceKey) {
  void cache.invalidateQueries(key, { refetchType: 'none' })
}

const markKey = ({ workspaceId }: AppQueryCache, documentId: string) => `${workspaceId}\0${documentId}`

const isLive = (cache: AppQueryCache | null): cache is AppQueryCache => cache !== null && !cache.isReleased()
