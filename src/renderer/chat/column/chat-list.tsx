/*
 * Builds the list of agents and chats and places it where the layout wants it: in the page, in the
 * area's column or in its strip. `ChatList` creates the column's state and shares it through
 * `PlaceContext` with the entries below. The agents' tiles, the pinned group and the manager come
 * first, then the state of the list's read, then the other groups. So the agents on top keep their
 * place while chats load or fail.
 */
import { useId } from 'react'
import { CHAT_LIST_LIMIT } from '../../../bridge/chat/chat-limits'
import { IconButton } from '../../shared/controls/icon-button'
import { cx } from '../../shared/cx'
import { InAreaColumn, useAreaColumn } from '../../shared/layout/area-column'
import { FoldButton } from '../../shared/layout/fold-button'
import { Toast } from '../../shared/overlays/toast'
import { FailedNote } from '../../shared/states/failed-state'
import { RefreshFailedNote } from '../../shared/states/refresh-failed-note'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CHAT_COPY } from '../chat-copy'
import { ChatIcon } from '../faces/chat-icon'
import { GROUP_PINNED, toggleCollapsed } from '../preferences/chat-column-prefs'
import { useChatReads } from '../preferences/chat-reads'
import { useChatList, useChatStore, useNeedsWorkspace, useThreads } from '../store/use-chat-store'
import { ChatAgentTiles } from './chat-agent-tiles'
import { ChatRow, OpenRow, PlaceRow } from './chat-rows'
import { ChatStrip } from './chat-strip'
import type { ColumnGroup } from './column-model'
import { PlaceContext, useChatColumn, useChatColumnState } from './use-chat-column'

/**
 * The widths double as React keys, so they have to differ.
 */
const SKELETON_WIDTHS = ['w-28', 'w-36', 'w-24', 'w-32', 'w-20']

type Props = {
  /** The person and the workspace, whose agent pins are read once. Use it as the React key too. */
  readonly pinScope: string
  readonly isStarting: boolean
  readonly onNewChat: () => void
}

/** Everything the person can talk to. It goes into the area's column or strip, and stays in place when that is hidden. */
export function ChatList({ pinScope, isStarting, onNewChat }: Props) {
  const column = useChatColumnState(pinScope)
  // Without an area column the list stands in the page itself, as it does for `bar`.
  const place = useAreaColumn()?.place ?? 'bar'
  const { notice } = column

  // The same button serves each layout: in the page it stands in the heading row, otherwise at the
  // top of the column, and for the strip it is handed to `ChatStrip` as well.
  const newChatButton = (
    <IconButton label={CHAT_COPY.newChat} busy={isStarting} onClick={onNewChat}>
      <ChatIcon name="newChat" />
    </IconButton>
  )
  // Outside the page the heading is there for screen readers alone. It isn't dropped, because it
  // names the list and can take the focus through `headingRef`.
  const list = (
    <section aria-label={CHAT_COPY.chats} className="flex min-h-0 flex-1 flex-col">
      <div className={place === 'bar' ? 'flex h-12 shrink-0 items-center justify-between ps-4 pe-2' : 'sr-only'}>
        <h2 ref={column.headingRef} tabIndex={-1} className="outline-hidden type-title">
          {CHAT_COPY.chats}
        </h2>
        {place === 'bar' && newChatButton}
      </div>
      {place === 'strip' ? <ChatStrip newChatButton={newChatButton} /> : <ColumnEntries />}
      {place !== 'strip' && <StaleNote />}
    </section>
  )
  return (
    <PlaceContext value={column}>
      {place === 'bar' ? list : <InAreaColumn top={newChatButton}>{list}</InAreaColumn>}
      {notice && <Toast key={notice.seq} text={notice.text} onClose={column.clearNotice} />}
    </PlaceContext>
  )
}

function ColumnEntries() {
  const { groups, manager } = useChatColumn()
  // A list that reaches the limit may have left chats out, so the column then ends with a note
  // about older ones.
  const threads = useThreads()
  // Taken out of the order to stand above the manager. The loop further down skips it by identity,
  // so it can't show twice; without a pinned group this is undefined, and the loop skips nothing.
  const pinned = groups.find(({ key }) => key === GROUP_PINNED)
  return (
    <div className="relative min-h-0 flex-1 overflow-y-auto px-2 pb-3">
      <ChatAgentTiles />
      {pinned && <ChatGroup group={pinned} />}
      <ul className={cx(pinned && 'mt-2 border-border border-t pt-2')}>
        <PlaceRow agent={manager} />
      </ul>
      <ListStatus />
      {groups.map((group) => group !== pinned && <ChatGroup key={group.key} group={group} />)}
      {threads.length >= CHAT_LIST_LIMIT && <p className="p-2 text-muted type-caption">{CHAT_COPY.olderChats}</p>}
    </div>
  )
}

function ChatGroup({ group: { key, label, agents, openRows, threads } }: { readonly group: ColumnGroup }) {
  const { prefs, change } = useChatReads()
  // A folded group keeps its heading and drops its entries from the page. The preference holds
  // group keys, so the fold doesn't depend on the label.
  const isCollapsed = prefs.collapsed.includes(key)
  const headingId = useId()
  return (
    <fieldset aria-labelledby={headingId} className="mt-2 min-w-0">
      <h3 id={headingId}>
        <FoldButton open={!isCollapsed} onClick={() => change((current) => toggleCollapsed(current, key))}>
          {label}
        </FoldButton>
      </h3>
      {!isCollapsed && (
        <ul aria-label={label}>
          {agents.map((agent) => (
            <PlaceRow key={agent.id} agent={agent} />
          ))}
          {openRows.map((tab) => (
            <OpenRow key={tab.key} tab={tab} />
          ))}
          {threads.map((thread) => (
            <ChatRow key={thread.threadId} thread={thread} />
          ))}
        </ul>
      )}
    </fieldset>
  )
}

function ListStatus() {
  const list = useChatList()
  const { reloadList } = useChatStore()
  const { isEmpty } = useChatColumn()
  const needsWorkspace = useNeedsWorkspace()
  // This comes before the read's own states, so that no skeleton or failure shows beside the
  // page's question.
  if (needsWorkspace) return null // The page asks for one.
  if (list.status === 'loading') return <ListSkeleton />
  // A ready list with entries needs no word. A status that gets past this line is treated as a
  // failed read.
  if (list.status === 'ready') return isEmpty && <p className="p-2 text-muted">{CHAT_COPY.noChats}</p>
  return (
    <div className="p-2">
      <FailedNote onRetry={() => reloadList()}>{CHAT_COPY.listFailed}</FailedNote>
    </div>
  )
}

/** It stands under what scrolls, where it moves no chats. */
function StaleNote() {
  const list = useChatList()
  const { reloadList } = useChatStore()
  // A list that isn't ready has its state told by `ListStatus`. This note is for chats that are
  // still shown although a later read failed.
  if (useNeedsWorkspace() || list.status !== 'ready' || !list.refreshFailed) return null
  return (
    <div className="border-border border-t px-4 py-2">
      <RefreshFailedNote text={CHAT_COPY.listStale} onRetry={() => reloadList()} />
    </div>
  )
}

/**
 * Each placeholder is `h-13` tall, 3.25rem, which is also the least height of a real row.
 */
function ListSkeleton() {
  return (
    <div className="mt-2">
      <SkeletonStatus>{CHAT_COPY.listLoading}</SkeletonStatus>
      {SKELETON_WIDTHS.map((width) => (
        <div key={width} className="flex h-13 items-center gap-3.75 px-2.75">
          <Bone radius="full" className="size-9.5" />
          <Bone className={cx('h-3', width)} />
        </div>
      ))}
    </div>
  )
}
