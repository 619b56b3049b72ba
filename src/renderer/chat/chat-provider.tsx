import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Toast } from '../shared/overlays/toast'
import { useReadWhenOnline } from '../shared/reads/use-window-return'
import { isUndoKey } from '../shared/undo-key'
import { beginUndoableChange } from '../shared/undo-offers'
import { useHeldText } from '../shared/unsent/held-texts'
import { useWindowKeyDown } from '../shared/use-window-key-down'
import { useWorkspaces, workspaceToRead } from '../shared/workspace/use-workspaces'
import { CHAT_COLUMN_COPY } from './column/chat-column-copy'
import { ChatReadsProvider } from './preferences/chat-reads'
import { createChatStore } from './store/create-chat-store'
import { ChatStoreContext, useChatState, useChatStore } from './store/use-chat-store'

/** Mounted once around every area, so that drafts, running answers and floating windows outlive a change of area. */
export function ChatProvider({ userId, children }: { readonly userId: string; readonly children: ReactNode }) {
  const [store] = useState(() => createChatStore(vemra.chat))
  const workspace = workspaceToRead(useWorkspaces())

  useHeldText(store.holdsText)
  useEffect(store.follow, [])
  // Also the chats that are out of sight: each keeps its failure until it is read again.
  useReadWhenOnline(true, () => {
    for (const { key } of store.getState().desk.chats) store.retryThread(key)
  })
  useEffect(() => {
    if (workspace !== null) store.workspaceChosen(workspace)
  }, [store, workspace])

  return (
    <ChatStoreContext value={store}>
      <ChatReadsProvider userId={userId}>{children}</ChatReadsProvider>
      <ChatDeleteToast />
    </ChatStoreContext>
  )
}

function ChatDeleteToast() {
  const { undoDelete, confirmDelete, clearDeleteNote } = useChatStore()
  const waiting = useChatState((state) => state.waiting)
  const note = useChatState((state) => state.deleteNote)

  // The undo key takes back the newest change on the page, which may be another one than this.
  const hasUndoKey = useRef((): boolean => false)
  useEffect(() => {
    if (waiting) hasUndoKey.current = beginUndoableChange()
  }, [waiting])

  // The toast is the last stop of the Tab order, too far to reach before it goes.
  useWindowKeyDown((event) => {
    if (!waiting || !hasUndoKey.current() || !isUndoKey(event)) return
    event.preventDefault()
    undoDelete()
  })

  return (
    <>
      {note && <Toast key={note.seq} text={note.text} isError onClose={clearDeleteNote} />}
      {waiting && (
        <Toast
          key={waiting.threadId}
          text={CHAT_COLUMN_COPY.deleted(waiting.title)}
          action={{ label: CHAT_COLUMN_COPY.undo, run: undoDelete }}
          onClose={confirmDelete}
        />
      )}
    </>
  )
}
