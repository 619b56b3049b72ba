import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { chosenWorkspace } from './chat-workspace'
import type { ChatApi, ChatStateCell } from './create-chat-state'
import { takeListName } from './open-chat'
import { withRenames } from './remembered-renames'

export type ChatListReads = ReturnType<typeof createChatList>

type Deps = { readonly api: ChatApi; readonly cell: ChatStateCell; readonly onRead: () => void }

/** The person's threads. The newest read wins, and a failed one keeps the list that is shown. */
export function createChatList({ api, cell, onRead }: Deps) {
  let newestRead = 0
  /** Where the shown list was asked for. Another workspace may be chosen before its answer. */
  let readIn = chosenWorkspace()

  /** `fresh` takes the old list off the screen at once. */
  async function reload({ fresh = false } = {}) {
    newestRead += 1
    const readNumber = newestRead
    if (fresh || cell.get().list.status === 'failed') cell.set({ list: { status: 'loading' } })
    const workspace = chosenWorkspace()
    const threads = await readThreads()
    if (readNumber !== newestRead) return

    const { list } = cell.get()
    if (!threads)
      return cell.set({ list: list.status === 'ready' ? { ...list, refreshFailed: true } : { status: 'failed' } })
    readIn = workspace
    show(withRenames(threads), false)
    onRead()
  }

  async function readThreads(): Promise<readonly ChatThreadRow[] | null> {
    try {
      const answer = await api.listThreads()
      if (answer.status === 'ok') return answer.threads
      console.warn('chat.list_refused', answer.status)
    } catch (error) {
      console.error('chat.list_failed', error)
    }
    return null
  }

  function show(threads: readonly ChatThreadRow[], refreshFailed: boolean) {
    cell.set({ list: { status: 'ready', threads, refreshFailed } })
    cell.updateChats((chat) => takeListName(chat, threads, readIn))
  }

  return {
    reload,

    /** Shows a write that has landed. A read that is still out was answered before it, and would undo it. */
    patch(change: (threads: readonly ChatThreadRow[]) => readonly ChatThreadRow[]) {
      const { list } = cell.get()
      if (list.status !== 'ready') return
      newestRead += 1
      show(change(list.threads), list.refreshFailed)
    },
  }
}
