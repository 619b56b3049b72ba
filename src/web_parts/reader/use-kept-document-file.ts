// A document's stored file, downloaded once per version and kept in the web part's cache. A copy that was read before
// this body opened shows at once only if access is confirmed and the copy named its document. Otherwise a fresh
// download, the check read, must first prove that the person may still have the file.
import { useEffect, useMemo, useRef, useState } from 'react'
import { sourceHref } from '../editor/viewer/document-addresses'
import { reportFailure } from '../runtime/failures/describe-failure'
import { RequestFailure } from '../runtime/failures/request-failure'
import type { AppQueryCache } from '../runtime/query/create-app-query-cache'
import { queryKeys, type WorkspaceKey } from '../runtime/query/query-keys'
import { useAppQuery, useAppQueryCache } from '../runtime/query/use-app-query'
import { webFetch } from '../runtime/relay/web-fetch'
import type { FileAccess, ReaderFetch } from './doc-body-context'
import type { DocReaderView } from './reader-view'

const CORTEX_DOCUMENT_ID_HEADER = 'x-cortex-document-id'
const KEPT_FILE_LIMIT = 3
const ACCESS_LOST_STATUSES = [401, 403, 404, 410]
const ACCESS_NOT_GIVEN: FileAccess = { confirmed: false, checkFailed: true }
const LOADING = { data: null, isLoading: true, error: null }

type KeptDocument = Pick<DocReaderView, 'id' | 'slug' | 'updatedAt'>

export type KeptFileOptions = {
  readonly doc: KeptDocument
  readonly access?: FileAccess
  readonly fetchSource?: ReaderFetch
}

type KeptFileRead<Value> = { readonly data: Value | null; readonly isLoading: boolean; readonly error: Error | null }

type KeptFile<Value> = {
  readonly value: Value
  /** A later read has a greater number. */
  readonly readNumber: number
  /** The answer named the document that the bytes belong to. */
  readonly verified: boolean
}

/** A download that was refused, or that answered for another document. */
class KeptFileReadError extends Error {
  override readonly name = 'KeptFileReadError'
  readonly status: number | null
  readonly refusal: RequestFailure | null

  constructor(code: string, refusal: RequestFailure | null = null) {
    super(code)
    this.status = refusal?.status ?? null
    this.refusal = refusal
  }
}

let readsSettled = 0

/** `read` turns the file into what is kept. */
export function useKeptDocumentFile<Value>(
  { doc, access = ACCESS_NOT_GIVEN, fetchSource = webFetch }: KeptFileOptions,
  read: (response: Response) => Promise<Value>,
): KeptFileRead<Value> {
  const cache = useAppQueryCache()
  const [startMark] = useState(readsSettled)
  const version = useVersionAtOpening(doc)
  const key = useMemo(
    () => queryKeys.documentFiles.source(cache.workspaceId, doc.id, version),
    [cache, doc.id, version],
  )
  const { data, error, isFetching, refetch } = useAppQuery({
    queryKey: key,
    queryFn: ({ signal }) => download(doc, fetchSource, read, signal),
    structuralSharing: false,
    networkMode: 'always',
  })

  const gate = useAccessGate(access)
  const isAccessLost = isKeptFileAccessLost(error)
  const file = isAccessLost ? undefined : data
  const isFresh = file !== undefined && file.readNumber > startMark
  const shown = file && (isFresh || (gate.released && file.verified)) ? file : null

  const fileKey = `${doc.id}:${version}:${gate.refusals}`
  const startedCheck = useRef<string | null>(null)
  const [lastCheck, setLastCheck] = useState<{ readonly failedFor: string | null }>({ failedFor: null })
  const isCheckDue = file !== undefined && !shown && (access.checkFailed || !file.verified) && !isFetching
  useEffect(() => {
    if (!isCheckDue || lastCheck.failedFor === fileKey || startedCheck.current === fileKey) return
    startedCheck.current = fileKey
    void refetch().then(({ isError }) => {
      // An earlier answer may have come back. The check is then still due, and starts again.
      if (!isError) startedCheck.current = null
      setLastCheck({ failedFor: isError ? fileKey : null })
    })
  }, [isCheckDue, lastCheck, fileKey, refetch])

  useKeepingRules({ cache, key, documentId: doc.id, shown, isFresh, isAccessLost })

  if (shown) return { data: shown.value, isLoading: false, error: null }
  const isWaiting = file !== undefined && lastCheck.failedFor !== fileKey
  return error && !isWaiting ? { data: null, isLoading: false, error } : LOADING
}

/** Logs the server's refusal, if there was one, rather than our wrapping of it. */
export function reportKeptFileFailure(error: Error, context: string): void {
  reportFailure((error instanceof KeptFileReadError && error.refusal) || error, { context })
}

/** A rename changes `updatedAt` too, and must not load the open file again. */
function useVersionAtOpening({ id, updatedAt }: KeptDocument): string {
  const [opened, setOpened] = useState({ id, updatedAt })
  if (opened.id === id) return opened.updatedAt
  setOpened({ id, updatedAt })
  return updatedAt
}

async function download<Value>(
  doc: KeptDocument,
  fetchSource: ReaderFetch,
  read: (response: Response) => Promise<Value>,
  signal: AbortSignal,
): Promise<KeptFile<Value>> {
  const response = await fetchSource(sourceHref(doc.slug), { signal })
  if (!response.ok) {
    const refusal = await RequestFailure.fromResponse(response)
    throw new KeptFileReadError(`cortex_source_fetch_failed_${response.status}`, refusal)
  }
  const namedId = response.headers.get(CORTEX_DOCUMENT_ID_HEADER)
  if (namedId !== null && namedId !== doc.id) throw new KeptFileReadError('cortex_source_document_mismatch')
  const value = await read(response)
  return { value, readNumber: ++readsSettled, verified: namedId !== null }
}

/** Opens when access is confirmed, and stays open until it is refused. Each refusal allows one more check read. */
function useAccessGate({ confirmed, checkFailed }: FileAccess) {
  const [gate, setGate] = useState({ released: confirmed, refusals: 0 })
  const released = confirmed || (gate.released && !checkFailed)
  if (released === gate.released) return gate
  const next = { released, refusals: released ? gate.refusals : gate.refusals + 1 }
  setGate(next)
  return next
}

export function isKeptFileAccessLost(error: Error | null): boolean {
  return error instanceof KeptFileReadError && error.status !== null && ACCESS_LOST_STATUSES.includes(error.status)
}

type Keeping = {
  readonly cache: AppQueryCache
  readonly key: WorkspaceKey
  readonly documentId: string
  readonly shown: KeptFile<unknown> | null
  /** The file was read since this body opened. */
  readonly isFresh: boolean
  readonly isAccessLost: boolean
}

/** Bounds the kept files, and drops those that no later opening may see. */
function useKeepingRules({ cache, key, documentId, shown, isFresh, isAccessLost }: Keeping) {
  useEffect(() => {
    if (!shown) return undefined
    if (!shown.verified) return () => dropSoon(cache, key)
    if (isFresh) {
      cache.keepOnly(queryKeys.documentFiles.one(cache.workspaceId, documentId), 1)
      cache.keepOnly(queryKeys.documentFiles.all(cache.workspaceId), KEPT_FILE_LIMIT)
    } else if (shouldRedateKeptFile(cache, key, shown)) {
      cache.setQueryData(key, shown)
    }
    return undefined
  }, [cache, key, documentId, shown, isFresh])

  useEffect(() => {
    if (!isAccessLost) return
    const everyVersion = queryKeys.documentFiles.one(cache.workspaceId, documentId)
    cache.keepOnly(everyVersion, 0)
    return () => dropSoon(cache, everyVersion)
  }, [cache, documentId, isAccessLost])
}

function shouldRedateKeptFile(cache: AppQueryCache, key: WorkspaceKey, shown: KeptFile<unknown>): boolean {
  return cache.getFetchState(key)?.fetchStatus === 'idle' && cache.getQueryData(key) === shown
}

/** Deferred, because an entry can't be dropped until the body that is going has let go of it. */
function dropSoon(cache: AppQueryCache, key: WorkspaceKey) {
  queueMicrotask(() => {
    if (!cache.isReleased()) cache.keepOnly(key, 0)
  })
}
