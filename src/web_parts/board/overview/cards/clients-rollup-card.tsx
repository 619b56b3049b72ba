/*
 * Sums up the agency's clients: a strip of key figures, then the clients that need attention or a
 * line that all is well. When the rollup has no clients, the card explains why and offers one next
 * step. That explanation depends on `count`, which also knows of clients that are hidden or
 * inactive, so an empty card doesn't always mean that there are none. Message and action come from
 * the same decision and can't disagree.
 */
import { Users } from 'lucide-react'
import { cx } from '../../../../renderer/shared/cx'
import { Link } from '../../../runtime/navigation/link'
import { formatMetricValue } from '../../contract/figure-format'
import type { ClientsRollup } from '../fixed-cards-draw'
import {
  ActionLink,
  CARD_LINK_ROW,
  CARD_LIST,
  CARD_ROW,
  CardLink,
  Chevron,
  severityToneClass,
} from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import { ClientCountLine } from './client-count-line'

const CLIENTS_COPY = {
  title: 'Clients',
  allClients: 'All clients',
  addClient: 'Add client',
  openClients: 'Open Clients',
  viewAllClients: 'View all clients',
  needsAttention: 'Needs attention',
  noWorkspace: 'No workspace yet — open this client from the Clients list',
  none: 'No clients yet. Add your first one to follow it here.',
  listedElsewhere: 'Your clients are listed on the Clients page.',
  noneShared: 'No clients are shared with you yet. Ask an agency admin to add you to a client or its Space.',
  noneActive: 'No active clients. Turn on Include inactive on the Clients page to see the inactive ones.',
  allCurrent: 'All clients are current — nothing overdue or gone quiet.',
  // 1 gives "1 client has" and 3 gives "3 clients have".
  mildlyOverdue: (count: number) =>
    `No clients need attention right now — ${count} ${count === 1 ? 'client has' : 'clients have'} minor overdue AR to keep an eye on.`,
}

/**
 * It may be missing, so the functions that take it test it before they read it.
 */
type CountLine = ClientsRollup['count']

export function ClientsRollupCard({ rollup }: { readonly rollup: ClientsRollup }) {
  const { totalCount, count, attention, mildlyOverdueCount } = rollup
  const { title, allClients, addClient, openClients, needsAttention } = CLIENTS_COPY
  // Emptiness goes by `totalCount`, while the header prefers `countTotal`. The header can so show
  // 4 above an empty card, and the message then has to explain the 4.
  const isEmpty = totalCount === 0
  return (
    <DashboardCardChrome
      title={title}
      count={count?.countTotal ?? totalCount}
      icon={Users}
      subBadge={count && <ClientCountLine headline={count.countLabel} hiddenNote={count.hiddenPrivateNote} />}
      actions={!isEmpty && <CardLink href="/clients">{allClients}</CardLink>}
    >
      {isEmpty ? (
        <CardEmptyState
          icon={Users}
          message={clientsRollupEmptyMessage(count)}
          action={
            clientsRollupEmptyAction(count) === 'add-client' ? (
              <ActionLink href="/clients/new">{addClient}</ActionLink>
            ) : (
              <ActionLink href="/clients">{openClients}</ActionLink>
            )
          }
        />
      ) : (
        <>
          <ClientsKpiStrip rollup={rollup} />
          <h3 className="text-secondary type-caption">{needsAttention}</h3>
          {attention.length === 0 ? (
            <ClientsAllClear mildlyOverdueCount={mildlyOverdueCount} />
          ) : (
            <ul className={CARD_LIST}>
              {attention.map((row) => (
                <li key={row.id}>
                  <AttentionRow row={row} />
                </li>
              ))}
            </ul>
          )}
        </>
      )}
    </DashboardCardChrome>
  )
}

/**
 * Goes from the most specific reason to the least. A `countTotal` of 4 with no listed active
 * clients gives the hidden note, or the "none shared" text. A `countTotal` of 0 with 2 inactive
 * gives "no active clients". No count at all gives "no clients yet".
 */
export function clientsRollupEmptyMessage(count: CountLine): string {
  if (count && count.countTotal > 0) {
    if ((count.listedActiveCount ?? 0) > 0) return CLIENTS_COPY.listedElsewhere
    // `||` and not `??`, so that an empty note also falls back to the general text.
    return count.hiddenPrivateNote || CLIENTS_COPY.noneShared
  }
  return count && count.inactiveCount > 0 ? CLIENTS_COPY.noneActive : CLIENTS_COPY.none
}

/** Only where there truly is no client, not even a hidden or an inactive one. */
function clientsRollupEmptyAction(count: CountLine): 'add-client' | 'open-clients' {
  // The texts themselves are compared, so `none` has to stay different from the other messages, or
  // adding a client would be offered in the wrong case.
  return clientsRollupEmptyMessage(count) === CLIENTS_COPY.none ? 'add-client' : 'open-clients'
}

function ClientsKpiStrip({ rollup }: { readonly rollup: ClientsRollup }) {
  const { totalMrrCents, overdueOver30Count, quietCount, currentCount } = rollup
  // An absent total drops the tile and leaves three columns. A total of 0 is still shown.
  const hasMrr = totalMrrCents !== undefined
  return (
    <dl className={cx('grid grid-cols-2 gap-x-4 gap-y-3', hasMrr ? '@xl:grid-cols-4' : '@xl:grid-cols-3')}>
      {hasMrr && <Kpi label="Total MRR" value={formatMetricValue(totalMrrCents / 100, 'currency', 'USD', 0)} />}
      <Kpi label="Overdue >30d" value={String(overdueOver30Count)} isCritical={overdueOver30Count > 0} />
      <Kpi label="Gone quiet" value={String(quietCount)} isCritical={quietCount > 0} />
      <Kpi label="Current" value={String(currentCount)} />
    </dl>
  )
}

type KpiProps = { readonly label: string; readonly value: string; readonly isCritical?: boolean }

/**
 * The reversed column puts the value above its label on screen, while the label stays first in the
 * markup, as a `dl` needs.
 */
const Kpi = ({ label, value, isCritical }: KpiProps) => (
  <div className="flex min-w-0 flex-col-reverse">
    <dt className="text-secondary type-caption">{label}</dt>
    <dd className={cx('truncate tabular-nums type-page', isCritical && 'text-destructive')}>{value}</dd>
  </div>
)

function AttentionRow({ row }: { readonly row: ClientsRollup['attention'][number] }) {
  const { id, spaceId, name, initials, tone, flag } = row
  // Any tone other than "critical" is drawn as a warning.
  const severity = tone === 'critical' ? 'critical' : 'watch'
  const content = (
    <>
      <span
        aria-hidden
        className={cx(
          'grid size-7 shrink-0 place-items-center rounded-control type-caption',
          severityToneClass(severity),
        )}
      >
        {initials}
      </span>
      <span data-tip-cut className="min-w-0 flex-1 truncate">
        {name}
      </span>
      <span className={severity === 'critical' ? 'text-destructive' : 'text-warning'}>{flag}</span>
    </>
  )
  // The link needs a space in its path. Without one the client is still listed, as a plain row
  // whose tip says where to open it.
  if (!spaceId) {
    return (
      <div data-tip={CLIENTS_COPY.noWorkspace} className={CARD_ROW}>
        {content}
      </div>
    )
  }
  // Both ids are encoded, so that a slash or a question mark in one can't change the route.
  const path = `/spaces/${encodeURIComponent(spaceId)}/folders/${encodeURIComponent(id)}/overview`
  return (
    <Link href={path} className={CARD_LINK_ROW}>
      {content}
      <Chevron />
    </Link>
  )
}

/**
 * Shown when no client needs attention. Minor overdue amounts are still mentioned here, as they
 * don't put a client on the list above.
 */
function ClientsAllClear({ mildlyOverdueCount }: { readonly mildlyOverdueCount: number }) {
  const { allCurrent, mildlyOverdue, viewAllClients } = CLIENTS_COPY
  return (
    <div className="flex flex-wrap items-baseline gap-x-4 gap-y-1">
      <p className="text-pretty text-secondary">
        {mildlyOverdueCount > 0 ? mildlyOverdue(mildlyOverdueCount) : allCurrent}
      </p>
      <CardLink href="/clients">{viewAllClients}</CardLink>
    </div>
  )
}
