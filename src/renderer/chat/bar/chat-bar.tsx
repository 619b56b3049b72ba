/*
 * Draws the bar of open chats, with buttons that start a chat, open one with the agent or bring
 * one back from the history. The tabs, the focus request and the floating windows live in the chat
 * store. The bar reads them and answers a press with store calls, most of which first yield a
 * chat's key and then focus it. Only the picker's open state and the key of a chat just started
 * there are local.
 */
import { useEffect, useRef, useState } from 'react'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { VemraMark } from '../../shared/icons/vemra-logo'
import { CHAT_COPY } from '../chat-copy'
import { ChatFace, UnreadDot } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { agentNameOf, barTitle, spokenName } from '../faces/chat-names'
import { NewChatPicker } from '../new-chat/new-chat-picker'
import { useChatReads } from '../preferences/chat-reads'
import type { ChatTab } from '../store/create-chat-state'
import { useChatState, useChatStore, useThreads } from '../store/use-chat-store'
import { ChatHistory } from './chat-history'
import { barButton, closeAndFocusNeighbour, LazyConversation } from './chat-windows'

/** The row of open chats at the foot of every area. */
export function ChatBar({ viewerId }: { readonly viewerId: string }) {
  const store = useChatStore()
  const tabs = useChatState((state) => state.tabs)
  const focus = useChatState((state) => state.focus)
  const [isPicking, setPicking] = useState(false)
  // Holds the chat just started in the picker until the focus is handed back. Nothing drawn
  // depends on it, so it is a ref and not state.
  const startedKey = useRef<string | null>(null)

  useEffect(() => {
    // Scrolls the tab's wrapper, the button's parent, so that the close button beside it comes
    // into view too. A chat without a tab in the bar is passed over.
    if (focus) barButton(focus.key)?.parentElement?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [focus])

  // After a start the focus belongs to the new chat, and after a plain close to the button that
  // opened the picker. The key is cleared each time, or a later cancel would focus the earlier
  // chat again.
  function returnFocus(opener: HTMLElement | null) {
    if (startedKey.current) store.focusChat(startedKey.current)
    else opener?.focus()
    startedKey.current = null
  }

  return (
    <fieldset
      aria-label={CHAT_COPY.openChats}
      data-chat-bar
      onPointerEnter={LazyConversation.preload}
      onFocus={LazyConversation.preload}
      className="flex h-11 min-w-0 shrink-0 items-center gap-1 border-border border-t bg-page px-2"
    >
      <Button variant="quiet" size="small" aria-haspopup="dialog" onClick={() => setPicking(true)}>
        <ChatIcon name="plus" />
        {CHAT_COPY.newChat}
      </Button>
      <span className={cx('h-4 w-px shrink-0 bg-border', tabs.length === 0 && 'invisible')} />
      <div className="flex min-w-0 flex-1 items-center gap-1 self-stretch overflow-x-auto [scrollbar-width:none]!">
        {tabs.map((tab) => (
          <Tab key={tab.key} tab={tab} />
        ))}
      </div>
      <Button
        variant="quiet"
        size="small"
        data-tip={CHAT_COPY.agentTitle}
        onClick={() => store.focusChat(store.newChat('float'))}
      >
        <span className="contents [&>svg]:size-4">
          <VemraMark />
        </span>
        {CHAT_COPY.agent}
      </Button>
      <ChatHistory onPick={(thread) => store.focusChat(store.pick(thread, 'float'))} />
      <NewChatPicker
        open={isPicking}
        viewerId={viewerId}
        returnFocus={returnFocus}
        onClose={() => setPicking(false)}
        onStart={(started) => {
          // The key is noted before the picker closes, because returnFocus reads it to choose
          // where the focus goes.
          startedKey.current = store.openStarted(started, 'float')
          setPicking(false)
        }}
      />
    </fieldset>
  )
}

function Tab({ tab }: { readonly tab: ChatTab }) {
  const { key } = tab
  const store = useChatStore()
  // Floating above the bar and being shown on the chat page are separate states. Either one marks
  // the tab as selected, but only floating counts as pressed, and only the page sets aria-current.
  const isFloating = useChatState(({ desk }) => desk.floating.includes(key))
  const isShown = useChatState(({ desk }) => desk.onScreen && desk.shown === key)
  const isUnread = useChatReads().isUnreadId(tab.threadId)
  const title = barTitle(tab, useThreads())

  function toggle() {
    // Only a floating chat is minimised. Any other, also one that the chat page shows, is asked to
    // float and then gets the focus, in that order.
    if (isFloating) return store.minimise(key)
    store.show(key, 'float')
    store.focusChat(key)
  }

  return (
    <div
      data-selected={isFloating || isShown}
      className="list-row flex h-7 min-w-24 max-w-64 items-center rounded-control"
    >
      <button
        type="button"
        data-chat-tab={key}
        aria-pressed={isFloating}
        aria-current={isShown ? 'page' : undefined}
        data-tip={title}
        onClick={toggle}
        className="relative flex min-w-0 grow items-center gap-1.5 self-stretch rounded-control ps-2 text-secondary -outline-offset-2 type-caption aria-pressed:text-primary aria-[current]:text-primary"
      >
        <span className="sr-only">{spokenName(title, agentNameOf(tab), isUnread && CHAT_COPY.unreadTab)}</span>
        <ChatFace chat={tab} size={16} />
        <span aria-hidden dir="auto" className="truncate">
          {title}
        </span>
        {isUnread && <UnreadDot />}
      </button>
      <button
        type="button"
        aria-label={`${CHAT_COPY.closeTab} ${title}`}
        data-tip={CHAT_COPY.closeTab}
        onClick={() => closeAndFocusNeighbour(store, key)}
        className="grid w-6 shrink-0 place-items-center self-stretch rounded-control text-muted -outline-offset-2 hover:text-primary"
      >
        <ChatIcon name="close" size={12} />
      </button>
    </div>
  )
}
