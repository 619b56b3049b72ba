import { type KeyboardEvent, type ReactNode, useEffect, useId, useLayoutEffect, useRef, useState } from 'react'
import { CHAT_LIST_LIMIT } from '../../../bridge/chat/chat-limits'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { counted } from '../../../bridge/counted'
import { CHAT_COPY } from '../../chat/chat-copy'
import { agentNameOf, chatListTime } from '../../chat/faces/chat-names'
import { ListState } from '../../chat/members/picker-pieces'
import { useChatList, useChatStore } from '../../chat/store/use-chat-store'
import { IconButton } from '../../shared/controls/icon-button'
import { AgentMark } from '../../shared/conversation/agent-mark'
import { cx } from '../../shared/cx'
import { useLocalToday } from '../../shared/dates/local-day'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { AreaIcon } from '../../shared/icons/area-icon'
import { CallIcon } from '../../shared/icons/call-icon'
import { scrollToOption } from '../../shared/layout/scroll-to-option'
import { type SearchResult, searchResults } from './search-results'

const SEARCH_COPY = {
  title: 'Go to an area or chat',
  close: 'Close',
  results: 'Results',
  goTo: 'Go to',
  noResults: (query: string) => `No area or chat matches “${query}”.`,
  resultCount: (count: number) => counted(count, 'result'),
}

type PaletteBodyProps = { titleId: string; onChoose: (row: SearchResult) => void; onClose: () => void }

export function PaletteBody({ titleId, onChoose, onClose }: PaletteBodyProps) {
  const [query, setQuery] = useState('')
  const [activeId, setActiveId] = useState<string | null>(null)
  const baseId = useId()
  const fieldRef = useRef<HTMLInputElement>(null)
  const { reloadList } = useChatStore()
  const list = useChatList()
  useEffect(() => reloadList(), [reloadList])

  const { areas, chats } = searchResults(query, list.status === 'ready' ? list.threads : [])
  const rows = [...areas, ...chats]
  const groups = [
    { name: SEARCH_COPY.goTo, rows: areas },
    { name: CHAT_COPY.chats, rows: chats },
  ].filter((group) => group.rows.length > 0)
  const active = rows.find(({ id }) => id === activeId) ?? rows[0]
  const rowId = (id: string) => `${baseId}-${id}`

  function onKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') {
      event.preventDefault()
      if (active) onChoose(active)
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      const next = nextRovingIndex(event.key, active ? rows.indexOf(active) : -1, rows.length)
      if (next !== null) setActiveId(rows[next]?.id ?? null)
    }
  }

  return (
    <>
      <h2 id={titleId} className="sr-only">
        {SEARCH_COPY.title}
      </h2>
      <div className="flex h-12 items-center gap-3 border-border border-b pr-2">
        <label className="flex min-w-0 flex-1 items-center gap-3 self-stretch pl-4">
          <CallIcon name="search" className="size-4.5 shrink-0 text-secondary" />
          <input
            ref={fieldRef}
            data-autofocus
            type="text"
            role="combobox"
            aria-label={SEARCH_COPY.title}
            aria-expanded={rows.length > 0}
            aria-controls={`${baseId}-results`}
            aria-autocomplete="list"
            aria-activedescendant={active && rowId(active.id)}
            autoComplete="off"
            spellCheck={false}
            placeholder={SEARCH_COPY.title}
            className="min-w-0 flex-1 self-stretch bg-transparent outline-hidden placeholder:text-muted"
            value={query}
            onChange={(event) => {
              setQuery(event.target.value)
              setActiveId(null)
            }}
            onKeyDown={onKeyDown}
          />
        </label>
        <IconButton label={SEARCH_COPY.close} onClick={onClose}>
          <CallIcon name="x" className="size-4" />
        </IconButton>
      </div>
      {/* Limited in a short window, so that the search field never scrolls away. */}
      <div
        id={`${baseId}-results`}
        role="listbox"
        aria-label={SEARCH_COPY.results}
        className="max-h-[min(27rem,100dvh-11.25rem)] overflow-y-auto"
      >
        {groups.map((group) => (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a list box.
          <div key={group.name} role="group" aria-label={group.name} className="p-2 not-first:pt-0">
            <GroupHeading>{group.name}</GroupHeading>
            {group.rows.map((row) => (
              <SearchRow
                key={row.id}
                id={rowId(row.id)}
                row={row}
                isActive={row === active}
                onHover={() => setActiveId(row.id)}
                onChoose={() => onChoose(row)}
              />
            ))}
          </div>
        ))}
      </div>
      {list.status !== 'ready' && (
        <ChatsStatus
          status={list.status}
          onRetry={() => {
            reloadList()
            fieldRef.current?.focus()
          }}
        />
      )}
      {rows.length === 0 && list.status === 'ready' && (
        <p className="px-4 py-6 text-center text-secondary">
          {SEARCH_COPY.noResults(query.trim())} {list.threads.length >= CHAT_LIST_LIMIT && CHAT_COPY.olderChats}
        </p>
      )}
      <p role="status" className="sr-only">
        {query.trim() && SEARCH_COPY.resultCount(rows.length)}
      </p>
    </>
  )
}

function GroupHeading({ children }: { children: string }) {
  return (
    <div aria-hidden className="type-label px-2 pt-1 pb-1.5 text-muted">
      {children}
    </div>
  )
}

type SearchRowProps = { id: string; row: SearchResult; isActive: boolean; onHover: () => void; onChoose: () => void }

function SearchRow({ id, row, isActive, onHover, onChoose }: SearchRowProps) {
  const ref = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (isActive) scrollToOption(ref.current)
  }, [isActive])
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the field keeps the focus and takes the keys.
    <div
      ref={ref}
      id={id}
      role="option"
      aria-selected={isActive}
      className={cx(
        'flex items-center gap-3 rounded-control px-2 py-1.5 text-secondary',
        isActive && 'bg-selected text-primary [--muted:var(--secondary)]',
      )}
      onMouseDown={(event) => event.preventDefault()}
      onPointerMove={onHover}
      onClick={onChoose}
    >
      {row.kind === 'area' ? (
        <RowLabel icon={<AreaIcon area={row.area} />} label={row.label} />
      ) : (
        <ChatRowContent thread={row.thread} label={row.label} />
      )}
    </div>
  )
}

function ChatRowContent({ thread, label }: { thread: ChatThreadRow; label: string }) {
  const today = useLocalToday()
  return (
    <>
      <RowLabel icon={<AgentMark name={agentNameOf(thread)} />} label={label} />
      <span className="shrink-0 text-muted tabular-nums type-caption">{chatListTime(thread.lastMessageAt, today)}</span>
    </>
  )
}

function RowLabel({ icon, label }: { icon: ReactNode; label: string }) {
  return (
    <>
      <span className="flex w-6 shrink-0 justify-center">{icon}</span>
      <span dir="auto" className="grow truncate text-left">
        {label}
      </span>
    </>
  )
}

/** Stands in for the chats until their list has loaded. */
function ChatsStatus({ status, onRetry }: { status: 'loading' | 'failed'; onRetry: () => void }) {
  return (
    <div className="p-2">
      <GroupHeading>{CHAT_COPY.chats}</GroupHeading>
      <ListState status={status} loading={CHAT_COPY.listLoading} failed={CHAT_COPY.listFailed} onRetry={onRetry} />
    </div>
  )
}
