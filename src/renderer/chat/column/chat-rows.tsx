/*
 * Turns the column's entries into rows: a listed chat, an agent's place, or an open chat that the
 * list lacks. The three share `Row`, a wide button that draws face, title, preview and unread dot
 * from its props and leaves room for a menu beside it. Listed chats and places get their menu
 * items from a hook, to which they pass a callback for renaming; once it is called, the row gives
 * way to `ChatRowRename` until that is done.
 */
import { type ComponentProps, type ReactNode, useState } from 'react'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { AgentFace } from '../../shared/faces/agent-face'
import { CHAT_COPY } from '../chat-copy'
import { CHAT_ROW_FACE, ChatFace, ThreadFaces, UnreadDot } from '../faces/chat-faces'
import { ChatIcon } from '../faces/chat-icon'
import { agentNameOf, barTitle, chatName, chatPreviewLine, spokenName } from '../faces/chat-names'
import { useChatReads } from '../preferences/chat-reads'
import type { ChatTab } from '../store/create-chat-state'
import { CHAT_COLUMN_COPY } from './chat-column-copy'
import { ChatRowRename } from './chat-row-rename'
import { EntryMenu, useEntryMenu } from './menus/entry-menu'
import { useAgentItems, useChatRowItems } from './menus/use-menu-items'
import { useAgentPlace } from './use-agent-place'
import { useChatColumn } from './use-chat-column'

/**
 * Lies over the row's end, centred: `top-1/2` puts the upper edge in the middle, and the shift
 * takes back half the height. It relies on the row being `relative`.
 */
const MENU_BUTTON_CLASS = 'absolute end-1 top-1/2 flex -translate-y-1/2'

/** A listed chat that isn't an agent's place. */
export function ChatRow({ thread }: { readonly thread: ChatThreadRow }) {
  const { shown, pick } = useChatColumn()
  const { isUnread } = useChatReads()
  const [isRenaming, setRenaming] = useState(false)
  const items = useChatRowItems(thread, () => setRenaming(true))
  const menu = useEntryMenu(thread.threadId, items)
  const title = chatName(thread)
  const faces = <ThreadFaces thread={thread} />

  // A text field may not stand inside a button, so it replaces the whole row. The hooks stand
  // above this return because React needs them in the same order on each render.
  if (isRenaming) {
    return (
      <li>
        <ChatRowRename thread={thread} entryId={thread.threadId} mark={faces} onDone={() => setRenaming(false)} />
      </li>
    )
  }
  return (
    <Row
      {...menu.entryProps}
      face={faces}
      title={title}
      lastMessage={thread.lastMessage}
      agentName={agentNameOf(thread)}
      unread={isUnread(thread)}
      current={shown?.threadId === thread.threadId}
      onClick={() => pick(thread)}
    >
      <EntryMenu menu={menu} title={title} face={<ChatFace chat={thread} size={24} />} className={MENU_BUTTON_CLASS} />
    </Row>
  )
}

/** The manager, or an agent without a tile. For the latter a pin button stands in place of the more button. */
export function PlaceRow({ agent }: { readonly agent: ChatAgent | null }) {
  const place = useAgentPlace(agent)
  const { id, face, own } = place
  const [isRenaming, setRenaming] = useState(false)
  const items = useAgentItems(place, () => setRenaming(true))
  const menu = useEntryMenu(id, items)
  // The button runs the very item that the menu has, so the two can't differ, and an entry without
  // such an item gets no button.
  const pin = items.find(({ icon }) => icon === 'pin')
  const mark = <AgentFace face={face} size={CHAT_ROW_FACE} />

  // Without a thread of its own the agent has no chat to rename, and the ordinary row stays.
  if (isRenaming && own) {
    return (
      <li>
        <ChatRowRename thread={own} entryId={id} mark={mark} onDone={() => setRenaming(false)} />
      </li>
    )
  }
  const pinButton = pin && (
    <IconButton size="icon-small" label={CHAT_COPY.pinAgentNamed(face.name)} onClick={() => pin.run?.('entry')}>
      <ChatIcon name="pin" />
    </IconButton>
  )
  // Where both spreads set the same prop, the place's wins, and the props written out below win
  // over both.
  return (
    <Row
      {...menu.entryProps}
      {...place.buttonProps}
      data-tip={pin && CHAT_COPY.rightClickToPin}
      face={mark}
      title={face.name}
      named={place.named}
      lastMessage={own?.lastMessage}
      unread={place.unread}
      current={place.current}
    >
      <EntryMenu
        menu={menu}
        title={face.name}
        face={<AgentFace face={face} size={20} />}
        action={pinButton}
        className={MENU_BUTTON_CLASS}
      />
    </Row>
  )
}

/** An open chat that the list doesn't have. */
export function OpenRow({ tab }: { readonly tab: ChatTab }) {
  // The current chat is told by its tab key here, where `ChatRow` goes by the thread's id. This
  // row has no menu and passes no unread state.
  const { shown, show } = useChatColumn()
  return (
    <Row
      face={<ChatFace chat={tab} size={CHAT_ROW_FACE} />}
      title={barTitle(tab, [])}
      named={tab.elsewhere}
      agentName={agentNameOf(tab)}
      current={shown?.key === tab.key}
      onClick={() => show(tab.key)}
    />
  )
}

type RowProps = ComponentProps<'button'> & {
  readonly face: ReactNode
  readonly title: string
  /** After the title, more quietly. */
  readonly named?: string | null
  readonly lastMessage?: string | null
  /** For screen readers, who don't get the face. */
  readonly agentName?: string
  /**
   * Left out, it counts as read: no dot and no bold title.
   */
  readonly unread?: boolean
  readonly current: boolean
}

/** `children` stand beside the row's button. The other props are the button's. */
function Row({ face, title, named, lastMessage, agentName, unread, current, children, ...button }: RowProps) {
  // With nothing to preview the second line is left out, and the title stands alone; `min-h-13`
  // keeps such a row as tall as the others.
  const preview = chatPreviewLine(lastMessage)
  // The spread stands before `aria-current` and `className`, so a caller can't change those two,
  // while `type` could be overridden. The visible text is hidden from screen readers, which get
  // one sentence from `spokenName` instead, so nothing is read twice. `children` stay outside the
  // button because a button may not hold another.
  return (
    <li data-selected={current} className="group list-row relative rounded-card">
      <button
        type="button"
        {...button}
        aria-current={current ? 'page' : undefined}
        className="grid min-h-13 w-full grid-cols-[3.25rem_minmax(0,1fr)_auto] items-center gap-x-2 rounded-card ps-2 text-start -outline-offset-2 aria-busy:opacity-60"
      >
        <span className="sr-only">
          {spokenName(title, named, preview, agentName, unread && CHAT_COLUMN_COPY.unread)}
        </span>
        <span className="flex">{face}</span>
        <span aria-hidden className="grid">
          <span dir="auto" data-tip-cut className={cx('truncate text-left', unread ? 'font-semibold' : 'font-medium')}>
            {title}
            {named && <span className="font-normal text-secondary"> · {named}</span>}
          </span>
          {preview && (
            <span dir="auto" className="truncate text-left font-normal text-muted type-caption">
              {preview}
            </span>
          )}
        </span>
        {/* Widens to make room for the more button, to which the dot gives way. */}
        <span className="flex group-focus-within:invisible group-focus-within:w-7 group-hover:invisible group-hover:w-7 group-has-aria-expanded:invisible group-has-aria-expanded:w-7 any-pointer-coarse:w-14">
          {unread && <UnreadDot className="me-3.5" />}
        </span>
      </button>
      {children}
    </li>
  )
}
