/*
 * Draws the plan made by `klaviyoClientCards`: a setup line, a short message, or a grid with one
 * card for each client. A card shows the head, two figures, and below them the trend with an
 * access note or a plain note. The visible change under the revenue is parsed from the server's
 * wording and falls back to that wording when no percentage is found. The benchmark chosen on the
 * board only supplies the words that follow the percentage.
 */
import { useMemo } from 'react'
import { A2UI_COMPACT_COMPARISON_VS, A2uiCompactDelta } from '../../charts/changes/comparison'
import type { A2uiBenchmarkKind } from '../../contract/control-values'
import { KlaviyoRevenueSetupLine } from '../../data/klaviyo/klaviyo-revenue-setup-line'
import { SourceAccessNoteLine } from '../../data/sources/source-access-note-line'
import { A2uiStoreCardTrend } from '../nodes/store-card-trend'
import { ACCOUNT_CARD_CLASS, AccountCardFigures, AccountCardHead, ClientCardFigure } from './account-card'
import { type KlaviyoClientCard, klaviyoClientCardDelta, klaviyoClientCards } from './client-card-plan'

const KLAVIYO_CLIENT_CARD_REVENUE_LABEL = 'Klaviyo revenue'
export const KLAVIYO_CLIENT_CARD_OWNED_LABEL = 'Share of store revenue'
const KLAVIYO_CLIENT_CARDS_EMPTY = 'No client has Klaviyo connected yet.'

type A2uiKlaviyoClientCardsProps = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  /** The orders by store, which have the clients' addresses. */
  readonly storeData: unknown
  /**
   * Without a benchmark, `KlaviyoChange` falls back to the previous period.
   */
  readonly benchmark: A2uiBenchmarkKind | undefined
}

/** One card for each client of an agency, with what its e-mails sold. */
export function A2uiKlaviyoClientCards({ title, source, data, storeData, benchmark }: A2uiKlaviyoClientCardsProps) {
  // The plan is made again only when one of the three inputs is a new value or object, not when
  // just the title or the benchmark changes.
  const plan = useMemo(() => klaviyoClientCards(source, data, storeData), [source, data, storeData])
  if (plan.kind === 'setup') return <KlaviyoRevenueSetupLine setup={plan.setup} />
  if (plan.kind === 'withheld') return <p className="text-muted">{plan.reason}</p>
  if (plan.kind === 'none') return <p className="text-muted">No data.</p>
  // The returns above leave only the `cards` kind here. An empty list means that the answer was
  // read but has no clients, which is why it isn't worded as "No data."
  if (plan.cards.length === 0) return <p className="text-muted">{KLAVIYO_CLIENT_CARDS_EMPTY}</p>
  return (
    <div className="@container min-w-0">
      <ul aria-label={title} className="grid grid-cols-1 gap-2 @xl:grid-cols-2">
        {plan.cards.map((card) => (
          <A2uiKlaviyoClientCard key={card.id} card={card} benchmark={benchmark} />
        ))}
      </ul>
    </div>
  )
}

type A2uiKlaviyoClientCardProps = {
  readonly card: KlaviyoClientCard
  readonly benchmark: A2uiBenchmarkKind | undefined
}

/**
 * The card fills the three rows that `ACCOUNT_CARD_CLASS` spans: head, figures, and the rest. The
 * last block is drawn even when it is empty, so each card has three children. An access note takes
 * the place of the plain note. The change of the owned share goes to screen readers only, while
 * the change of revenue is visible.
 */
export function A2uiKlaviyoClientCard({ card, benchmark }: A2uiKlaviyoClientCardProps) {
  const { name, domain, compactRevenue, revenue, owned, trend, trendSlot, access, note } = card
  return (
    <li className={ACCOUNT_CARD_CLASS}>
      <AccountCardHead connectors={['klaviyo']} name={name} line={domain} />
      <AccountCardFigures>
        <ClientCardFigure cell={revenue} label={KLAVIYO_CLIENT_CARD_REVENUE_LABEL} compactText={compactRevenue}>
          <KlaviyoChange change={revenue.change} benchmark={benchmark} />
        </ClientCardFigure>
        <ClientCardFigure cell={owned} label={KLAVIYO_CLIENT_CARD_OWNED_LABEL} align="end" srChange={owned.change} />
      </AccountCardFigures>
      <div className="grid min-w-0 content-start gap-1">
        {trend && <A2uiStoreCardTrend series={trend} seriesIndex={trendSlot ?? 0} />}
        {access ? (
          <SourceAccessNoteLine note={access} size="caption" />
        ) : (
          note && <p className="text-muted type-caption">{note}</p>
        )}
      </div>
    </li>
  )
}

type KlaviyoChangeProps = {
  /** As the server words it. */
  readonly change: string | null
  readonly benchmark: A2uiBenchmarkKind | undefined
}

/** The change of an e-mail revenue, in the few words that fit under it. */
export function KlaviyoChange({ change, benchmark = 'previous_period' }: KlaviyoChangeProps) {
  // The figures of a row stand at one height.
  if (!change)
    return (
      <p aria-hidden className="type-caption">
        {'\u00a0'}
      </p>
    )
  // No delta means that there is text but no percentage in it. The text is then shown as it came,
  // without a colour or the words of the comparison.
  const delta = klaviyoClientCardDelta(change)
  if (!delta) return <p className="text-muted type-caption">{change}</p>
  const tail = A2UI_COMPACT_COMPARISON_VS[benchmark]
  // For "▼ 3%" the visible text starts with "−3%", and the spoken text starts with the original "▼
  // 3%". Both end with the same comparison words.
  const { direction, valence, percent } = delta
  return (
    <A2uiCompactDelta
      direction={direction}
      valence={valence}
      text={`${percent} ${tail}`}
      spoken={`${change} ${tail}`}
    />
  )
}
