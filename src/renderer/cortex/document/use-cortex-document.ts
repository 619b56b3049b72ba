import type { DesktopApi } from '../../../bridge/contract'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { editorRequestsSettled } from '../../shared/cortex/cortex-editor-answers'
import { keptBriefGone, keptBriefsNow } from '../../shared/kept-text/kept-briefs'
import { documentSaves } from '../../shared/kept-text/kept-saves'
import { isInWorkspace } from '../../shared/kept-text/kept-text-state'
import { createKeptReads, readyVerdict } from '../../shared/reads/create-kept-reads'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { useKeptRead } from '../../shared/reads/use-kept-read'

export type CortexDocumentState =
  | { readonly status: 'ready'; readonly document: CortexDocument; readonly webLink: string | null }
  | { readonly status: 'not-found' | 'failed' }

type DocumentAnswer = Awaited<ReturnType<DesktopApi['cortex']['document']>>

const FAILED = { status: 'failed' } as const

export const cortexDocuments = () => createKeptReads<CortexDocumentState>()

export function useCortexDocument(slug: string) {
  const { store, workspace } = useKeptStore(cortexDocuments)
  /** An unchanged document keeps its identity, so that its body isn't rendered again. */
  async function read(): Promise<CortexDocumentState> {
    const fresh = await readDocument(slug, workspace)
    const before = workspace === null ? undefined : store?.read(workspace, slug)
    return before && JSON.stringify(before) === JSON.stringify(fresh) ? before : fresh
  }
  const kept = useKeptRead({ store, workspace, key: slug, read, rejected: FAILED, verdict: readyVerdict })
  return {
    ...kept,
    /** The newest version, never a cached one, for the editor. It is cached like any other. */
    readFresh: () =>
      store && workspace !== null ? store.ask(workspace, slug, read, readyVerdict, { afresh: true }) : read(),
  }
}

/** Waits for the saves under way, so that it never shows an older text than the person has just written. */
async function readDocument(slug: string, workspace: string | null): Promise<CortexDocumentState> {
  const records = keptBriefsNow().filter(
    // Another workspace may have a document of the same slug.
    (record) => record.kind === 'document' && record.slug === slug && isInWorkspace(record, workspace),
  )
  await Promise.all([editorRequestsSettled(), ...records.map(documentSaves.settled)])
  try {
    const answer = await vemra.cortex.document(slug)
    if (answer.status === 'not-found') records.forEach(keptBriefGone)
    return cortexDocumentStateOf(answer)
  } catch (error) {
    console.error('cortex.document_failed', error)
    return FAILED
  }
}

function cortexDocumentStateOf(answer: DocumentAnswer): CortexDocumentState {
  if (answer.status === 'ok') return { ...answer, status: 'ready' }
  const isGone = ['not-found', 'forbidden', 'workspace-archived'].includes(answer.status)
  return { status: isGone ? 'not-found' : 'failed' }
}
