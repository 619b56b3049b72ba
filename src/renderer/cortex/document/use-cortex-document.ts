import type { DesktopApi } from '../../../bridge/contract'
import type { CortexDocument } from '../../../bridge/cortex/cortex-document'
import { createKeptReads, readyVerdict } from '../../shared/reads/create-kept-reads'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { useKeptRead } from '../../shared/reads/use-kept-read'

export type CortexDocumentState =
  | { readonly status: 'ready'; readonly document: CortexDocument; readonly webLink: string | null }
  | { readonly status: 'not-found' | 'failed' }

type DocumentAnswer = Awaited<ReturnType<DesktopApi['cortex']['document']>>

const cortexDocuments = () => createKeptReads<CortexDocumentState>()

export function useCortexDocument(slug: string) {
  return useKeptRead<CortexDocumentState>({
    ...useKeptStore(cortexDocuments),
    key: slug,
    read: async () => cortexDocumentStateOf(await vemra.cortex.document(slug)),
    rejected: { status: 'failed' },
    verdict: readyVerdict,
  })
}

function cortexDocumentStateOf(answer: DocumentAnswer): CortexDocumentState {
  if (answer.status === 'ok') return { ...answer, status: 'ready' }
  const isGone = ['not-found', 'forbidden', 'workspace-archived'].includes(answer.status)
  return { status: isGone ? 'not-found' : 'failed' }
}
