/*
 * Lists open anomalies, with a badge for how many are of high severity. A finding about a
 * connector is drawn differently from the rest: its name and state are read out of the title, its
 * logo stands in for the severity dot, and it links to the integration settings. This rests on
 * such a title starting with the connector's key.
 */
import { Activity } from 'lucide-react'
import { Link } from '../../../runtime/navigation/link'
import { connectorIconPath } from '../../charts/presentation'
import { capitalise } from '../../data/labels/field-label'
import type { Anomaly } from '../fixed-cards-draw'
import { ActionLink, Badge, CARD_LINK_ROW, CARD_LIST, Chevron, Dot } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'

/**
 * Severities that aren't listed get the neutral dot.
 */
const SEVERITY_DOT: ReadonlyMap<string, string> = new Map([
  ['high', 'bg-destructive'],
  ['medium', 'bg-warning'],
])

export function AnomalyFeedList({ items }: { readonly items: readonly Anomaly[] }) {
  return (
    <DashboardCardChrome
      title="Anomaly feed"
      count={items.length}
      icon={Activity}
      subBadge={<HighBadge items={items} />}
    >
      {items.length === 0 ? (
        <CardEmptyState
          icon={Activity}
          message="No open anomalies. Agents will flag issues here as they run."
          action={<ActionLink href="/anomalies">Open anomalies</ActionLink>}
        />
      ) : (
        <ul className={CARD_LIST}>
          {items.map((item) => (
            <li key={item.id}>
              <AnomalyRow item={item} />
            </li>
          ))}
        </ul>
      )}
    </DashboardCardChrome>
  )
}

export const SeverityDot = ({ severity }: { readonly severity: string }) => (
  <Dot className={SEVERITY_DOT.get(severity) ?? 'bg-edge'} />
)

/** How many are of high severity, if any. */
export function HighBadge({ items }: { readonly items: readonly { readonly severity: string }[] }) {
  // Takes anything with a severity, not just anomalies. None of high severity gives no badge,
  // rather than "0 high".
  const high = items.filter(({ severity }) => severity === 'high').length
  if (high === 0) return null
  return (
    <Badge tone="critical" spoken={`${high} high severity`}>
      {high} high
    </Badge>
  )
}

function AnomalyRow({ item }: { readonly item: Anomaly }) {
  const { severity, findingType, title } = item
  // A prefix test, so every finding type that starts with "connector" is treated this way.
  const isConnector = findingType.startsWith('connector')
  // The first word of the title is the key: "google_ads disconnected" gives "google_ads". A blank
  // title gives an empty word, and then no logo is looked up.
  const connector = isConnector ? (title.trim().split(/\s+/)[0] ?? '') : ''
  // The logo is looked up in lower case, while the name shown is made from the word as it was
  // written. Without a logo the row falls back to the severity dot.
  const logo = connector === '' ? null : connectorIconPath(connector.toLowerCase())
  // The word boundary and `i` let "Disconnected" and "disconnects" match. Any other wording reads
  // as "Needs reconnect", and the value is shown for connector rows only.
  const connectorState = /\bdisconnect/i.test(title) ? 'Disconnected' : 'Needs reconnect'
  return (
    <Link href={isConnector ? '/settings/integrations' : '/anomalies'} className={CARD_LINK_ROW}>
      {logo ? (
        <span className="grid size-6 shrink-0 place-items-center rounded-control border border-border bg-paper">
          <img src={logo} alt="" className="size-4 object-contain" />
        </span>
      ) : (
        <span className="grid w-6 shrink-0 place-items-center">
          <SeverityDot severity={severity} />
        </span>
      )}
      <span className="grid min-w-0 flex-1 grid-cols-1">
        <span data-tip-cut className="truncate">
          {connectorNameOf(connector) || title}
        </span>
        <span data-tip-cut className="truncate text-secondary type-caption">
          {isConnector ? connectorState : findingType}
        </span>
      </span>
      <Chevron />
    </Link>
  )
}

/** "google_ads" as "Google Ads". */
function connectorNameOf(word: string): string {
  // An empty result makes the row show the full title instead.
  return word.split('_').map(capitalise).join(' ').trim()
}
