/*
 * Controls which files get into a composer and which note stands beside them. The files live in
 * the chat store under the chat's key, while the note is local state. A running turn or a handoff
 * refuses new files, but staged ones can still be removed.
 */
import { useState } from 'react'
import { MAX_ATTACHMENTS_PER_MESSAGE } from '../../../bridge/chat/attachments'
import { FILE_COPY } from '../files/file-copy'
import { activeTurn, type OpenChat } from '../store/open-chat'
import { type StagedFile, stageFiles } from '../store/staged-files'
import { useChatStore } from '../store/use-chat-store'
import { HAND_OFF_COPY } from './mentions/hand-off-copy'

/** Stages the files that are picked, dropped or pasted into a composer, and says why when it doesn't. */
export function useFileIntake(chatKey: string, chat: OpenChat) {
  const { setFiles } = useChatStore()
  const [note, setNote] = useState<string | null>(null)
  const { files, handoff } = chat
  const isRunning = activeTurn(chat) !== undefined
  const refusal = (isRunning && FILE_COPY.running) || (handoff && HAND_OFF_COPY.noFiles)

  // These two notes end with their reason.
  if ((note === FILE_COPY.running && !isRunning) || (note === HAND_OFF_COPY.noFiles && !handoff)) setNote(null)

  function take(incoming: readonly File[]) {
    // Comes before the refusal, so that a paste or drop without files neither shows a note nor
    // clears one.
    if (incoming.length === 0) return
    if (refusal) return setNote(refusal)
    const staged = stageFiles(files, incoming, () => crypto.randomUUID())
    setFiles(chatKey, () => staged.files)
    setNote(staged.note)
  }

  function remove({ id }: StagedFile) {
    setFiles(chatKey, (staged) => staged.filter((other) => other.id !== id))
    setNote(null)
  }

  function uploadOff(): string | null {
    // The order decides which reason shows when several hold: a running turn, then a full message,
    // then a handoff.
    if (isRunning) return FILE_COPY.attachRunning
    if (files.length >= MAX_ATTACHMENTS_PER_MESSAGE) return FILE_COPY.attachFull
    return handoff && HAND_OFF_COPY.noFiles
  }

  // During a handoff, files that are already staged put the request to remove them ahead of any
  // other note.
  return {
    take,
    remove,
    uploadOff: uploadOff(),
    note: handoff && files.length > 0 ? HAND_OFF_COPY.removeFiles(handoff.name) : note,
    noteRefusal: () => refusal && setNote(refusal),
    clearNote: () => setNote(null),
  }
}
