/*
 * Shows the pending inbox decisions as a list of links, or an empty state that points to the inbox
 * when there are none. The same items feed the count, the badge in the chrome and the rows, so the
 * three can't disagree. The card holds no state of its own: order and length come straight from
 * the caller, and nothing is cut off here.
 */
import { Scale } from 'lucide-react'
import { humanizeToolName } from '../../../../bridge/chat/humanize-tool-name'
import { Link } from '../../../runtime/navigation/link'
import { formatRelative } from '../format-relative'
import { ActionLink, CARD_LINK_ROW, CARD_LIST } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import type { DecisionQueueItem } from '../unsent-answers'
import { HighBadge, SeverityDot } from './anomaly-feed-list'

export function DecisionQueueCard({ items }: { readonly items: readonly DecisionQueueItem[] }) {
  return (
    <DashboardCardChrome
      title="Decision queue"
      count={items.length}
      icon={Scale}
      subBadge={<HighBadge items={items} />}
    >
      {items.length === 0 ? (
        <CardEmptyState
          icon={Scale}
          message="No pending decisions. Inbox actions that need review will land here."
          action={<ActionLink href="/inbox">Open inbox</ActionLink>}
        />
      ) : (
        <ul className={CARD_LIST}>
          {items.map((item) => (
            <li key={item.id}>
              <DecisionQueueRow item={item} />
            </li>
          ))}
        </ul>
      )}
    </DashboardCardChrome>
  )
}

/**
 * The whole row is a single link to the item's own href, so it can't hold a button or a second
 * link. The raw action type goes through humanizeToolName before it is shown, and the product line
 * is left out when the item has no product name.
 */
function DecisionQueueRow({ item }: { readonly item: DecisionQueueItem }) {
  const { severity, href, title, agentName, actionType, createdAt, productName } = item
  return (
    <Link href={href} className={CARD_LINK_ROW}>
      <SeverityDot severity={severity} />
      <span className="grid min-w-0 flex-1 grid-cols-1">
        <span data-tip-cut className="truncate">
          {title}
        </span>
        <span data-tip-cut className="truncate text-secondary type-caption">
          {agentName} / {humanizeToolName(actionType)} / {formatRelative(createdAt)}
        </span>
        {productName && <span className="truncate text-secondary type-caption">{productName}</span>}
      </span>
    </Link>
  )
}
