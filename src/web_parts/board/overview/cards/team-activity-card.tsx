/*
 * Draws the team activity card from two inputs: whether Slack is connected, and a tile that may be
 * missing. The connection picks the body, either figures with a list of channels or a prompt to
 * connect, while the tile fills in the figures and falls back to quiet defaults. The header's
 * count comes from the same items as the list, so the two agree while connected.
 */
import { Users } from 'lucide-react'
import { ActionLink, Badge, CARD_LIST, CARD_ROW, type SeverityTone } from '../frame/card-parts'
import { CardEmptyState, DashboardCardChrome } from '../frame/dashboard-card-chrome'
import type { ActivityTile } from '../unsent-answers'

/**
 * The rows use an item's label as their React key, so labels must differ within one tile.
 */
type TeamActivityCardProps = { readonly connected: boolean; readonly tile: ActivityTile | undefined }

export function TeamActivityCard({ connected, tile }: TeamActivityCardProps) {
  // A missing tile becomes an empty list, which leads to the count 0 and to the quiet message when
  // connected.
  const items = tile?.items ?? []
  // The tone 'critical' passes through and anything else becomes 'normal'. A badge of '1 red' with
  // 'critical' gives a red pill, and a connected card without a tile gives a green 'All quiet'.
  // Without a connection the tile's badge is ignored.
  const pill: { tone: SeverityTone; label: string } = connected
    ? { tone: tile?.badge.tone === 'critical' ? 'critical' : 'normal', label: tile?.badge.label ?? 'All quiet' }
    : { tone: 'muted', label: 'Not connected' }
  return (
    <DashboardCardChrome
      title="Team activity"
      count={items.length}
      icon={Users}
      subBadge={<Badge tone={pill.tone}>{pill.label}</Badge>}
    >
      {connected ? (
        <>
          <p className="flex items-baseline gap-2">
            <span className="tabular-nums type-page">{tile?.big ?? '0'}</span>
            <span className="text-secondary">{tile?.unit ?? 'channels red'}</span>
          </p>
          {items.length === 0 ? (
            <p className="text-secondary">Slack is connected. No red channels right now.</p>
          ) : (
            <ul className={CARD_LIST}>
              {items.map(({ label, value }) => (
                <li key={label} className={CARD_ROW}>
                  <span data-tip-cut className="min-w-0 flex-1 truncate">
                    {label}
                  </span>
                  <Badge tone="critical">{value}</Badge>
                </li>
              ))}
            </ul>
          )}
        </>
      ) : (
        <CardEmptyState
          icon={Users}
          message="Connect Slack to see quiet channels and team activity across clients."
          action={
            <ActionLink href="/settings/integrations" arrow>
              Connect Slack
            </ActionLink>
          }
        />
      )}
    </DashboardCardChrome>
  )
}
