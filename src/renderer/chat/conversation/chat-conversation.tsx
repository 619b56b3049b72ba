import { useEffect, useMemo, useRef, useState } from 'react'
import { LatestButton } from '../../shared/conversation/latest-button'
import { useFollowNewest } from '../../shared/conversation/use-follow-newest'
import { useHistoryBusy } from '../../shared/conversation/use-history-busy'
import { cx } from '../../shared/cx'
import { DEFAULT_AGENT_NAME } from '../../shared/faces/face-of'
import { ChatSaved } from '../answers/chat-saved'
import { ChatTurnView } from '../answers/chat-turn-view'
import { ChatCardsProvider } from '../cards/chat-cards'
import { CHAT_COPY } from '../chat-copy'
import { ChatComposer } from '../composer/chat-composer'
import { DraftLayout } from '../draft/draft-panel'
import { useDraft } from '../draft/use-draft'
import { barTitle } from '../faces/chat-names'
import { ChatHeader } from '../members/chat-header'
import type { Viewer } from '../members/member-rows'
import { useChatMembers } from '../members/use-chat-members'
import { activeTurn, type OpenChat } from '../store/open-chat'
import { endedTurnIds } from '../store/saved-history'
import { useChatState, useElsewhere, useListedThread, useOpenChat } from '../store/use-chat-store'
import { rowSender, runStarts, type SenderBook } from './senders'
import { useChatReading } from './use-chat-reading'
import { useSenderBook } from './use-sender-book'

/** A long chat is rendered in steps of this size, the newest messages first, or the window would stand still. */
const ROWS_AT_ONCE = 20

const SPACING = {
  screen: {
    scroller: '@md/log:[scrollbar-gutter:stable_both-edges]',
    log: 'mx-auto max-w-192 px-6 pt-2 pb-6 @max-md/log:px-3',
    // It never scrolls, but keeps the same room for a scrollbar, so that it stands in line with the messages.
    foot: '@md/log:overflow-y-hidden @md/log:[scrollbar-gutter:stable_both-edges]',
    // Toasts stand above it.
    composer: 'mx-auto w-full max-w-192 px-6 pb-4 [anchor-name:--message-box] @max-md/log:px-3',
  },
  compact: { scroller: '', log: 'px-3 pb-3', foot: '', composer: 'px-2 pb-2' },
}

type Props = {
  readonly chatKey: string
  readonly viewer: Viewer
  /** The chat page gives it. A floating window has no header, reads no members, and is more compact. */
  readonly header?: { readonly onBack?: () => void }
}

/** One open chat: its messages and its composer. Give it the chat's key as its React key. */
export function ChatConversation(props: Props) {
  const chat = useOpenChat(props.chatKey)
  return chat && <Conversation {...props} chat={chat} />
}

function Conversation({ chatKey, chat, viewer, header }: Props & { readonly chat: OpenChat }) {
  const { threadId, saved, turns, notices } = chat
  const spacing = SPACING[header ? 'screen' : 'compact']
  const thread = useListedThread(threadId)
  const handOffCount = turns.filter(({ handoff, phase }) => handoff && phase === 'ended').length
  const membersRevision = [handOffCount, thread?.people?.length, thread?.otherAgents?.length].join()
  const members = useChatMembers(header ? threadId : null, membersRevision)
  const book = useSenderBook(chatKey, chat, thread, members.members, viewer)
  const elsewhere = useElsewhere(chat)
  const boxRef = useComposerFocus(chatKey)
  const draft = useDraft(chat)

  const last = turns.at(-1)
  const newestRow = saved?.status === 'ready' ? saved.rows.at(-1)?.id : saved?.status
  const asked = activeTurn(chat)?.requestId ?? null // The last turn may be an older one that stayed.
  const revision = [threadId, newestRow, notices.length, last?.requestId, last?.phase, last?.pieces.length].join()
  const { scrollerRef, showLatest, onScroll, jumpToLatest } = useFollowNewest(revision, true, asked)
  const newLineAt = useChatReading(chat, thread, !showLatest)
  const firstRow = useFirstRow(saved?.status === 'ready' ? saved.rows.length : 0)
  const historyBusy = useHistoryBusy(saved?.status === 'loading' || firstRow > 0, saved?.status === 'ready')

  return (
    <ChatCardsProvider chatKey={chatKey} chat={chat} viewerId={viewer.id}>
      {header && (
        <ChatHeader
          {...{ chatKey, threadId, viewer, draft, ...members }}
          title={barTitle(chat, thread ? [thread] : [])}
          elsewhere={elsewhere}
          senders={book}
          handoff={chat.handoff}
          onBack={header.onBack}
        />
      )}
      <DraftLayout draft={header ? draft : null} face={book.lead}>
        <div className="relative min-h-0 flex-1">
          {/* Strict containment: typing in the composer never lays out the messages again. */}
          <div
            ref={scrollerRef}
            role="log"
            aria-label={CHAT_COPY.logLabel}
            aria-relevant="additions"
            aria-busy={historyBusy}
            // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it.
            tabIndex={0}
            onScroll={onScroll}
            className={cx(
              'absolute inset-0 overflow-y-auto overscroll-contain -outline-offset-2 contain-strict',
              spacing.scroller,
            )}
          >
            <div className={cx('flex min-h-full flex-col justify-end', spacing.log)}>
              <Messages {...{ chatKey, chat, book, firstRow, newLineAt }} />
            </div>
          </div>
          {showLatest && <LatestButton onClick={jumpToLatest} />}
        </div>
        <div className={cx('flex min-h-0 flex-col', spacing.foot)}>
          <div className={cx('flex min-h-0 flex-col', spacing.composer)}>
            <ChatComposer chatKey={chatKey} chat={chat} viewerId={viewer.id} boxRef={boxRef} />
          </div>
        </div>
      </DraftLayout>
    </ChatCardsProvider>
  )
}

type MessagesProps = {
  readonly chatKey: string
  readonly chat: OpenChat
  readonly book: SenderBook
  readonly firstRow: number
  readonly newLineAt: string | null
}

function Messages({ chatKey, chat, book, firstRow, newLineAt }: MessagesProps) {
  const { threadId, saved, turns, notices, webLink, agentName } = chat
  // A problem that was there before the chat was shown isn't announced again.
  const [alreadyEnded] = useState(() => endedTurnIds(chat))
  const senders = useMemo(
    () => (saved?.status === 'ready' ? runStarts(saved.rows.map((row) => rowSender(book, row))) : []),
    [saved, book],
  )
  const isDefaultAgent = agentName === null || agentName === DEFAULT_AGENT_NAME

  return (
    <>
      {!saved && turns.length === 0 && (
        <p className="sr-only">{isDefaultAgent ? CHAT_COPY.empty : CHAT_COPY.emptyWith(agentName)}</p>
      )}
      {saved && <ChatSaved {...{ chatKey, threadId, saved, senders, firstRow, newLineAt, webLink }} />}
      {notices.map((notice) => (
        <p key={notice} className="mt-4 text-center text-muted">
          {notice}
        </p>
      ))}
      {turns.map((turn, index) => (
        <ChatTurnView
          key={turn.requestId}
          {...{ turn, book, webLink }}
          followsViewer={index === 0 ? senders.at(-1)?.row.kind === 'you' : turns[index - 1]?.refusal !== null}
          announce={!alreadyEnded.includes(turn.requestId)}
        />
      ))}
    </>
  )
}

/** The requests that have been met. Coming back to a chat later must not take the focus again. */
const metFocusRequests = new WeakSet<object>()

/** The ref for the composer's text box, which takes the focus when the store asks for this chat. */
function useComposerFocus(chatKey: string) {
  const boxRef = useRef<HTMLTextAreaElement>(null)
  const request = useChatState(({ focus }) => (focus?.key === chatKey ? focus : null))
  useEffect(() => {
    if (!request || metFocusRequests.has(request)) return
    metFocusRequests.add(request)
    if (request.hasGoneOn()) return
    const box = boxRef.current
    box?.focus()
    box?.setSelectionRange(box.value.length, box.value.length)
  }, [request])
  return boxRef
}

/** The index of the first saved row to render. It is 0 once all have been rendered, and stays so. */
function useFirstRow(rowCount: number): number {
  const [limit, setLimit] = useState(ROWS_AT_ONCE)
  useEffect(() => {
    if (rowCount === 0 || limit === Infinity) return
    const next = limit + ROWS_AT_ONCE
    // Not a transition: each letter, and each piece of an answer, would make that begin anew.
    const timer = setTimeout(() => setLimit(next < rowCount ? next : Infinity))
    return () => clearTimeout(timer)
  }, [rowCount, limit])
  return Math.max(0, rowCount - limit)
}
