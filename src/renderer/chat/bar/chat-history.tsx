/*
 * Puts a history button in the bar that opens a panel with the chat threads. The panel's open
 * state is local, while the threads and their loading status come from the chat store. Opening
 * asks the store to reload, the list draws whatever state the store is in, and a picked thread
 * goes up to the parent, which decides where to open it.
 */
import { useRef, useState } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { IconButton } from '../../shared/controls/icon-button'
import { useLocalToday } from '../../shared/dates/local-day'
import { Popover } from '../../shared/overlays/popover'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { CHAT_COPY, CHAT_ERROR_COPY } from '../chat-copy'
import { ChatFace } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { chatListTime, chatName, chatPreviewLine } from '../faces/chat-names'
import { ListState, PickerNote } from '../members/picker-pieces'
import { useChatList, useChatStore, useNeedsWorkspace } from '../store/use-chat-store'

type Props = { readonly onPick: (thread: ChatThreadRow) => void }

/** Every thread, also the earlier chats with an agent that the column doesn't show. */
export function ChatHistory({ onPick }: Props) {
  const { reloadList } = useChatStore()
  const [open, setOpen] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)

  // Each opening asks for the list again, and closing doesn't. The anchored panel gets this same
  // function, so the reload also happens when the panel's own trigger opens it.
  function onOpenChange(next: boolean) {
    if (next) reloadList()
    setOpen(next)
  }
  const { panelId, trigger } = useAnchoredPanel({ open, onOpenChange, buttonRef, panelRef })

  return (
    <>
      <IconButton ref={buttonRef} size="icon-small" label={CHAT_COPY.history} {...trigger}>
        <ChatIcon name="history" />
      </IconButton>
      {open && (
        <Popover id={panelId} {...{ panelRef, buttonRef }} label={CHAT_COPY.history} align="end" className="w-80">
          <h2 className="px-3 pt-3 pb-1.5 type-heading">{CHAT_COPY.history}</h2>
          <div className="max-h-96 overflow-y-auto p-1">
            <HistoryList
              onPick={(thread) => {
                // A pick closes the panel here, so the parent's onPick needs to know nothing about
                // the popover.
                setOpen(false)
                onPick(thread)
              }}
            />
          </div>
        </Popover>
      )}
    </>
  )
}

/**
 * Once the list is ready, a failed refresh doesn't take the threads away: a note that they are
 * stale stands above them. With no threads, that note and the one for an empty list can show
 * together.
 */
function HistoryList({ onPick }: Props) {
  const { reloadList } = useChatStore()
  const list = useChatList()
  const today = useLocalToday()
  const needsWorkspace = useNeedsWorkspace()
  // This comes before the status check, so that a missing workspace is named as such, and not
  // shown as a list that is loading or has failed.
  if (needsWorkspace) return <PickerNote>{CHAT_ERROR_COPY.needsWorkspace}</PickerNote>
  if (list.status !== 'ready') {
    const { listLoading, listFailed } = CHAT_COPY
    // The wrapping function calls reloadList without arguments, so nothing that the retry button
    // passes along, such as a click event, reaches it.
    return <ListState status={list.status} loading={listLoading} failed={listFailed} onRetry={() => reloadList()} />
  }
  return (
    <>
      {list.refreshFailed && <PickerNote>{CHAT_COPY.listStale}</PickerNote>}
      {list.threads.length === 0 && <PickerNote>{CHAT_COPY.noChats}</PickerNote>}
      {list.threads.map((thread) => (
        <button
          key={thread.threadId}
          type="button"
          onClick={() => onPick(thread)}
          className="list-row flex w-full items-center gap-2.5 rounded-control px-2 py-1.5 text-start -outline-offset-2"
        >
          <ChatFace chat={thread} size={24} />
          <span className="grid min-w-0 grow grid-cols-[minmax(0,1fr)_auto] items-baseline gap-x-2">
            <span dir="auto" data-tip-cut className="truncate text-left type-strong">
              {chatName(thread)}
            </span>
            <span className="text-muted tabular-nums type-caption">{chatListTime(thread.lastMessageAt, today)}</span>
            <span dir="auto" className="col-span-2 truncate text-left font-normal text-muted type-caption">
              {chatPreviewLine(thread.lastMessage)}
            </span>
          </span>
        </button>
      ))}
    </>
  )
}
