import type { BegunWork } from './begin-work'

/**
 * Tells main which files are about to be added. Whatever a quit, a crash or a sign-out cuts off is named at the next start.
 * Call a file's `ended` once its outcome has been shown.
 */
export function noteUploads(files: readonly File[], { workspaceId, isOver }: BegunWork) {
  const notes = files.map(({ name }) => ({
    uploadId: crypto.randomUUID(),
    fileName: name.slice(0, 1_000),
    workspaceId,
  }))
  const failed = (error: unknown) => console.error('cortex.uploads_not_noted', error)
  if (notes.length > 0) vemra.cortex.noteUploads(notes).catch(failed)
  return notes.map(({ uploadId }) => ({
    uploadId,
    /** Of a failure that nobody sees, because the window is closed, the next page still tells. */
    ended(isAdded: boolean) {
      if (!isOver() && (isAdded || !document.hidden)) vemra.cortex.uploadsEnded([uploadId]).catch(failed)
    },
  }))
}
