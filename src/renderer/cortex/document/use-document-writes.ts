import { useContext } from 'react'
import type { CortexCopyPlace, CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { dropKeptBrief, keptBrief } from '../../shared/kept-text/kept-briefs'
import { flushKept } from '../../shared/kept-text/kept-saves'
import type { KeptPlace } from '../../shared/kept-text/kept-text-state'
import { OutOfSight } from '../../shared/overlays/out-of-sight'
import { useKeptStore } from '../../shared/reads/kept-pages'
import { useIsMounted } from '../../shared/use-is-mounted'
import { useLatest } from '../../shared/use-latest'
import { CORTEX_COPY } from '../cortex-copy'
import { findRowNow } from '../tree/find-row-now'
import { useCortexChange } from '../use-cortex-change'
import { DOCUMENT_COPY } from './document-copy'
import { cortexDocuments } from './use-cortex-document'

const RENAME_WORDS = { refused: CORTEX_COPY.renameRefused, failed: CORTEX_COPY.renameFailed }
const DELETE_WORDS = {
  refused: CORTEX_COPY.deleteRefused,
  failed: CORTEX_COPY.deleteFailed,
  maybe: CORTEX_COPY.deleteMaybe,
}
const DUPLICATE_WORDS = {
  refused: DOCUMENT_COPY.duplicateRefused,
  failed: DOCUMENT_COPY.duplicateFailed,
  maybe: DOCUMENT_COPY.duplicateMaybe,
}
const REMOVE_WORDS = {
  refused: DOCUMENT_COPY.removeConflict,
  failed: DOCUMENT_COPY.removeFailed,
  maybe: DOCUMENT_COPY.removeMaybe,
}

/** `onRenamed` gets the title as the platform holds it, which may differ from the one sent. */
export function useRenameDocument(
  slug: string,
  documentId: string | null,
  onRenamed: (title: string) => void,
  title?: string,
) {
  const { run, ...change } = useCortexChange('rename', title)
  async function rename(title: string): Promise<boolean> {
    if (documentId === null) return false
    const send = () => vemra.cortex.rename({ slug, documentId, title })
    return run(
      send,
      RENAME_WORDS,
      (answer) => onRenamed(answer.title),
      async () => {
        const read = await vemra.cortex.document(slug)
        if (read.status !== 'ok' || read.document.title !== title) return null
        return { status: 'ok', title, updatedAt: read.document.updatedAt } as const
      },
    )
  }
  return { ...change, rename }
}

export function useDeleteDocument(slug: string, documentId: string | null, onDeleted: () => void, title?: string) {
  const { run, ...change } = useCortexChange('delete', title)
  const { store, workspace } = useKeptStore(cortexDocuments)
  async function remove(): Promise<boolean> {
    if (documentId === null) return false
    const send = async () => {
      const answer = await vemra.cortex.delete({ slug, documentId })
      return answer.status === 'not-found' ? ({ status: 'ok' } as const) : answer // Already gone is as good as deleted.
    }
    return run(
      send,
      DELETE_WORDS,
      () => {
        dropKeptBrief(placeOf(documentId)) // Whoever deletes a document deletes what they typed into it.
        if (workspace !== null) store?.forget(workspace, slug) // The next document of that name may get its slug.
        onDeleted()
      },
      async () => ((await vemra.cortex.document(slug)).status === 'not-found' ? ({ status: 'ok' } as const) : null),
    )
  }
  return { ...change, remove }
}

type CopyOptions = {
  readonly title?: string
  readonly onDuplicated: (slug: string) => void
  readonly onRemoved: () => void
}

/** Makes a copy of a document, or takes it out of a place that shows it besides its own folder. */
export function useDocumentCopies(slug: string, documentId: string | null, options: CopyOptions) {
  const { title, onDuplicated, onRemoved } = options
  const duplicating = useCortexChange('duplicate', title)
  const removing = useCortexChange('remove_from_place', title)
  const isMounted = useIsMounted()
  const isOutOfSight = useLatest(useContext(OutOfSight))
  return {
    duplicating,
    removing,
    async duplicate() {
      if (duplicating.state.status === 'busy') return
      const send = async () => {
        const isSaved = documentId === null || (await saveTyped(placeOf(documentId)))
        if (!isSaved) return { status: 'refused', message: DOCUMENT_COPY.duplicateUnsaved } as const
        return vemra.cortex.duplicate({ slug })
      }
      // No dialog holds the page meanwhile, and somebody who has gone elsewhere, or searches, is not pulled back.
      await duplicating.run(send, DUPLICATE_WORDS, (copy) => {
        if (isMounted.current && !isOutOfSight.current) onDuplicated(copy.slug)
      })
    },
    remove(place: CortexCopyPlace) {
      if (removing.state.status === 'busy') return
      const isThere = (node: CortexTreeNode) =>
        node.slug === slug && JSON.stringify(node.copyPlace) === JSON.stringify(place)
      void removing.run(
        () => vemra.cortex.removeFromPlace({ slug, place }),
        REMOVE_WORDS,
        onRemoved,
        async () => ((await findRowNow(isThere)) ? null : ({ status: 'ok' } as const)),
      )
    },
  }
}

const placeOf = (placeId: string): KeptPlace => ({ kind: 'document', placeId })

/**
 * A copy has the sentence that was typed just before. What is unsaved after that was typed later, or waits for the editor's
 * own save of the same text.
 */
async function saveTyped(place: KeptPlace): Promise<boolean> {
  await flushKept(place, true)
  const { text } = keptBrief(place)
  return text === null || text.why === 'unsaved'
}
