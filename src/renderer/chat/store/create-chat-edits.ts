/*
 * Sends renames and deletes, and brings the shared cell and the list in line with what came of
 * them. A rename goes out at once, and the shown row changes after its answer. A delete first sits
 * in `waiting`; from there an undo brings the thread back, or the end of the offer passes it to
 * `send`. When an answer was lost, both look the thread up again with `lookAt`. An id stays in
 * `hidden` from the press until its delete is undone or settled.
 */
import { beginUndoableChange } from '../../shared/undo-offers'
import { type Found, settleWrite } from '../../shared/writes/settle'
import { CHAT_COLUMN_COPY } from '../column/chat-column-copy'
import { closeThread, forgetThread } from './chat-desk'
import type { ChatListReads } from './create-chat-list'
import type { ChatApi, ChatStateCell } from './create-chat-state'
import { rememberRename } from './remembered-renames'

/** As long as a toast with an action stays. */
const UNDO_MS = 8_000

type Deps = {
  readonly api: ChatApi
  readonly cell: ChatStateCell
  readonly list: ChatListReads
  readonly onDeleted: (threadId: string) => void
}

/**
 * Renames and deletes. A deleted thread is hidden at once, and the delete is sent when its undo offer ends. The toast
 * times the newest offer, since it waits while the person is on it. An offer that a newer one replaced gets a timer.
 */
export function createChatEdits({ api, cell, list, onDeleted }: Deps) {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  let offeredAt = 0
  let noteCount = 0

  /** What became of a change whose answer was lost, by the thread as it is now. */
  async function lookAt(threadId: string, isDone: (thread: { readonly title: string | null } | null) => boolean) {
    const read = await api.getThread(threadId)
    if (read.status !== 'ok' && read.status !== 'not-found') return 'not-known'
    // A `not-found` read hands `isDone` null: a delete then counts as done, and a rename doesn't,
    // since there is no title to match.
    return isDone(read.status === 'ok' ? read : null) ? 'done' : 'not-done'
  }

  async function renameChat(threadId: string, title: string) {
    beginUndoableChange()
    const sent = await settleWrite('chat.rename_failed', api.renameThread(threadId, title), {
      readAgain: () => lookAt(threadId, (thread) => thread?.title === title),
    })
    const answer = wasDone(sent) ? ({ status: 'renamed', title } as const) : sent
    if (answer.status === 'not-found') void list.reload()
    if (answer.status === 'renamed') {
      rememberRename(threadId)
      const renamed = { title: answer.title, titleIsCustom: true }
      list.patch((threads) => threads.map((row) => (row.threadId === threadId ? { ...row, ...renamed } : row)))
    }
    return answer
  }

  function deleteChat(threadId: string, title: string) {
    const { hidden, waiting } = cell.get()
    if (hidden.includes(threadId)) return
    if (waiting) {
      // `offeredAt` still belongs to the replaced offer here, so this must run before it is set
      // below. An offer made at 0 and replaced at 3,000 ms is sent 5,000 ms later, so it too gets
      // its full 8,000.
      const timer = setTimeout(() => timers.delete(timer) && send(waiting), offeredAt + UNDO_MS - Date.now())
      timers.add(timer)
    }
    offeredAt = Date.now()
    cell.updateDesk((desk) => closeThread(desk, threadId))
    cell.set({ hidden: [...hidden, threadId], waiting: { threadId, title } })
  }

  async function send({ threadId, title }: { readonly threadId: string; readonly title: string }) {
    const answer = await settleWrite('chat.delete_failed', api.deleteThread(threadId), {
      readAgain: () => lookAt(threadId, (thread) => thread === null),
    })
    const isDeleted = answer.status === 'deleted' || wasDone(answer)
    if (isDeleted || answer.status === 'not-found') {
      cell.updateDesk((desk) => forgetThread(desk, threadId))
      onDeleted(threadId)
    }
    // The row is taken out before `unhide` runs below. The other way round, a deleted thread could
    // come back into view for a moment.
    if (isDeleted) list.patch((threads) => threads.filter((thread) => thread.threadId !== threadId))
    else if (answer.status === 'not-found') await list.reload()
    else {
      // The number grows with each note, so two failures with the same text still differ.
      noteCount += 1
      cell.set({ deleteNote: { text: deleteNote(title, answer), seq: noteCount } })
    }
    unhide(threadId)
  }

  function unhide(threadId: string) {
    cell.set({ hidden: cell.get().hidden.filter((id) => id !== threadId) })
  }

  function endOffer() {
    const { waiting } = cell.get()
    cell.set({ waiting: null })
    return waiting
  }

  return {
    renameChat,
    deleteChat,

    undoDelete() {
      const offer = endOffer()
      if (offer) unhide(offer.threadId)
    },

    /** The offer has run out. */
    confirmDelete() {
      const offer = endOffer()
      // After an undo there is no offer left, and the closing toast sends nothing.
      if (offer) void send(offer)
    },

    clearDeleteNote: () => cell.set({ deleteNote: null }),

    /** Deletes that still wait are never sent. */
    dropWaitingDeletes() {
      for (const timer of timers) clearTimeout(timer)
      timers.clear()
    },
  }
}

const wasDone = (answer: { readonly status: string; readonly found?: Found }) => answer.found === 'done'

function deleteNote(title: string, { status, found }: { readonly status: string; readonly found?: Found }): string {
  // This goes before the status, since a lost answer proves neither success nor failure.
  if (found === 'not-known') return CHAT_COLUMN_COPY.deleteMaybe(title)
  const isRefused = ['forbidden', 'workspace-archived', 'needs-workspace', 'not-provisioned'].includes(status)
  return isRefused ? CHAT_COLUMN_COPY.deleteRefused(title) : CHAT_COLUMN_COPY.deleteFailed(title)
}
