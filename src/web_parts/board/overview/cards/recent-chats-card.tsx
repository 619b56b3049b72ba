/*
 * Lists recent chat threads in the order given, each row a link that opens its thread in the chat
 * screen. With no threads it shows a message and a link to start one. The card neither sorts nor
 * limits the list, so its count is the number of threads it was handed, not a total from
 * elsewhere.
 */
import { MessageSquare } from 'lucide-react'
import { Link } from '../../../runtime/navigation/link'
import type { ChatThread } from '../fixed-cards-draw'
import { formatRelative } from '../format-relative'
import { ActionLink, CARD_LINK_ROW, CARD_LIST } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome, IconBox } from '../frame/dashboard-card-chrome'

export function RecentChatsCard({ threads }: { readonly threads: readonly ChatThread[] }) {
  return (
    <DashboardCardChrome title="Recent chats" count={threads.length} icon={MessageSquare}>
      {threads.length === 0 ? (
        <CardEmptyState
          icon={MessageSquare}
          message="No recent chats. Start one from the Chat surface."
          action={<ActionLink href="/chat">Start chat</ActionLink>}
        />
      ) : (
        <ul className={CARD_LIST}>
          {threads.map((thread) => (
            <li key={thread.id}>
              <ChatRow thread={thread} />
            </li>
          ))}
        </ul>
      )}
    </DashboardCardChrome>
  )
}

/**
 * Only a null or undefined title becomes 'Untitled chat'. The title shrinks and is cut when space
 * is short, while the relative time keeps its width.
 */
function ChatRow({ thread: { id, title, lastMessageAt } }: { readonly thread: ChatThread }) {
  return (
    <Link href={`/chat?thread=${id}`} className={CARD_LINK_ROW}>
      <IconBox icon={MessageSquare} />
      <span className="flex min-w-0 flex-1">
        <span data-tip-cut className="truncate rounded-full border border-border px-2.5 py-0.5">
          {title ?? 'Untitled chat'}
        </span>
      </span>
      <span className="shrink-0 text-secondary type-caption">{formatRelative(lastMessageAt)}</span>
    </Link>
  )
}
