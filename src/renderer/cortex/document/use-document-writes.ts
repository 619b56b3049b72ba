import { CORTEX_COPY } from '../cortex-copy'
import { useCortexChange } from '../use-cortex-change'

const RENAME_WORDS = { refused: CORTEX_COPY.renameRefused, failed: CORTEX_COPY.renameFailed }
const DELETE_WORDS = {
  refused: CORTEX_COPY.deleteRefused,
  failed: CORTEX_COPY.deleteFailed,
  maybe: CORTEX_COPY.deleteMaybe,
}

/** `onRenamed` gets the title as the platform holds it, which may differ from the one sent. */
export function useRenameDocument(slug: string, documentId: string | null, onRenamed: (title: string) => void) {
  const { run, ...change } = useCortexChange('rename')
  async function rename(title: string): Promise<boolean> {
    if (documentId === null) return false
    const send = () => vemra.cortex.rename({ slug, documentId, title })
    return run(send, RENAME_WORDS, (answer) => onRenamed(answer.title))
  }
  return { ...change, rename }
}

export function useDeleteDocument(slug: string, documentId: string | null, onDeleted: () => void) {
  const { run, ...change } = useCortexChange('delete')
  async function remove(): Promise<boolean> {
    if (documentId === null) return false
    const send = async () => {
      const answer = await vemra.cortex.delete({ slug, documentId })
      return answer.status === 'not-found' ? ({ status: 'ok' } as const) : answer // Already gone is as good as deleted.
    }
    return run(send, DELETE_WORDS, onDeleted)
  }
  return { ...change, remove }
}
