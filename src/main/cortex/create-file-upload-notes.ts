import type { FileUploadNote } from '../../bridge/cortex/file-upload-note'
import { createUnsentTexts, type UnsentDeps } from '../backend/create-unsent-texts'
import type { Log } from '../backend/logger'
import type { OnShutdown } from '../backend/quit-hooks'

export type FileUploadNotesDeps = { readonly unsent: UnsentDeps; readonly onShutdown: OnShutdown }

/**
 * Notes which files each person is adding, so that after a quit or a crash the next start can name those that may be
 * missing. A page notes a file before its turn comes, and again when it has shown what became of it.
 */
export function createFileUploadNotes({ unsent, onShutdown, log }: FileUploadNotesDeps & { readonly log: Log }) {
  const newNotes = (userId: string | null) => createUnsentTexts({ ...unsent, kind: 'file-upload', userId, log })
  let notes = newNotes(null)
  const underWay = new Map<string, Promise<unknown>>()
  onShutdown(async () => {
    await Promise.allSettled(underWay.values())
    await notes.written()
  })

  return {
    /** Runs an upload. One that succeeds is no longer missing, even if its page has gone. */
    async noted<Answer extends { readonly status: string }>(uploadId: string | undefined, upload: Promise<Answer>) {
      if (uploadId === undefined) return upload
      const addedBy = notes
      const ended = upload.then(({ status }) => {
        if (status === 'ok') addedBy.delete(uploadId)
      })
      underWay.set(uploadId, ended)
      await Promise.allSettled([ended])
      underWay.delete(uploadId)
      return upload
    },

    noteUploads(files: readonly FileUploadNote[]) {
      for (const { uploadId, fileName, workspaceId } of files) notes.set(uploadId, { text: fileName, workspaceId })
    },
    uploadsEnded(uploadIds: readonly string[]) {
      for (const id of uploadIds) notes.delete(id)
    },

    /** For a page that has just been opened: the files of an earlier one that aren't still on their way. */
    async cutOffUploads(): Promise<FileUploadNote[]> {
      const { loaded, all } = notes
      await loaded
      return all()
        .filter(([uploadId]) => !underWay.has(uploadId))
        .map(([uploadId, { text, workspaceId }]) => ({ uploadId, fileName: text, workspaceId: workspaceId ?? '' }))
    },

    setPerson(userId: string | null) {
      void notes.written()
      notes = newNotes(userId)
    },
  }
}
