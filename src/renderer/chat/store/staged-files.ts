import {
  type ChatFile,
  isAttachableMimeType,
  MAX_ATTACHMENT_BYTES,
  MAX_ATTACHMENTS_PER_MESSAGE,
  type NotAttached,
  resolveAttachmentMimeType,
} from '../../../bridge/chat/attachments'
import { FILE_COPY } from '../files/file-copy'

/** A file that waits in the composer. Its bytes are read only when the message is sent. */
export type StagedFile = {
  readonly id: string
  readonly file: File
  readonly mimeType: string
  /** The last send couldn't attach it. */
  readonly failed: boolean
}

/** Adds what can be attached. `note` tells why the last refused file was left out. */
export function stageFiles(staged: readonly StagedFile[], incoming: readonly File[], newId: () => string) {
  const files = [...staged]
  let note: string | null = null
  for (const file of incoming) {
    const mimeType = resolveAttachmentMimeType(file.name, file.type)
    if (!isAttachableMimeType(mimeType)) note = FILE_COPY.unsupported(file.name)
    else if (file.size > MAX_ATTACHMENT_BYTES) note = FILE_COPY.tooBig(file.name)
    else if (file.size === 0) note = FILE_COPY.empty(file.name)
    else if (files.length >= MAX_ATTACHMENTS_PER_MESSAGE) return { files, note: FILE_COPY.cap }
    else files.push({ id: newId(), file, mimeType, failed: false })
  }
  return { files, note }
}

/** A file that was moved, changed or deleted since it was staged can't be read any more. */
export async function readStagedFiles(
  staged: readonly StagedFile[],
): Promise<{ readonly status: 'ok'; readonly files: readonly ChatFile[] } | NotAttached> {
  const files: ChatFile[] = []
  for (const { file, mimeType } of staged) {
    try {
      files.push({ fileName: file.name, mimeType, bytes: new Uint8Array(await file.arrayBuffer()) })
    } catch (error) {
      console.warn('chat.file_read_failed', error)
      return { status: 'not-attached', fileName: file.name, reason: 'failed' }
    }
  }
  return { status: 'ok', files }
}
