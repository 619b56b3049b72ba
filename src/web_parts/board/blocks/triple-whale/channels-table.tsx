/*
 * Draws one week of marketing channels as a table in a card, with a total row and a caption. The
 * data is first turned into rows, totals and a currency; if that gives nothing, the caller's
 * fallback is drawn instead. Channel rows and the total row share the same figure cells, which
 * keeps their columns and formats alike. The title row, with its optional model picker, is
 * exported for other cards.
 */
import { type ReactNode, useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { A2uiTableChangeCell } from '../../charts/changes/change-cells'
import { tableChangeCell } from '../../charts/changes/table-changes'
import { useA2uiBoard } from '../../contract/board-context'
import type { AttributionModelChoice } from '../../controls/card-choices'
import { extractTripleWhaleAttribution, type TripleWhaleAttribution } from '../../data/tables/triple-whale-attribution'
import { A2uiAttributionModelPicker } from './attribution-model-picker'
import {
  formatTripleWhaleAmount,
  formatTripleWhaleChange,
  formatTripleWhaleOrders,
  formatTripleWhaleRoas,
  TRIPLE_WHALE_ATTRIBUTION_CAPTION,
  TRIPLE_WHALE_BLENDED_ROAS_CAPTION,
  TRIPLE_WHALE_CHANNEL_COLUMNS,
  TRIPLE_WHALE_CHANNEL_TOTAL,
  tripleWhaleChannelsTitle,
} from './channel-figures'

type ChannelsTableProps = {
  readonly title: string
  readonly data: unknown
  /** For a board whose attribution model the entry follows. */
  readonly choice: AttributionModelChoice | null
  /** Shown when the data holds no channels. */
  readonly fallback: ReactNode
}

/** What each marketing channel cost and brought in one week. */
export function A2uiTripleWhaleChannelsTable({ title, data, choice, fallback }: ChannelsTableProps) {
  // Extracted again when data changes identity, not on every render. The hook has to stay above
  // the early return, as React needs the same hooks in the same order each time.
  const channels = useMemo(() => extractTripleWhaleAttribution(data), [data])
  if (!channels) return fallback
  return (
    <ChatCard>
      <div className="grid gap-3 p-4">
        <TitleRow title={tripleWhaleChannelsTitle(title, channels.week.start)} choice={choice} />
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls a wide table from here. */}
        <div tabIndex={0} className="min-w-0 overflow-x-auto">
          <Channels channels={channels} />
        </div>
        <ChartCaption>
          {TRIPLE_WHALE_ATTRIBUTION_CAPTION}
          {isRoasBlended(channels) && ` ${TRIPLE_WHALE_BLENDED_ROAS_CAPTION}`}
        </ChartCaption>
      </div>
    </ChatCard>
  )
}

/**
 * Tells whether the total ROAS needs its extra caption. Say one channel spends 100 and brings in
 * 300, a ROAS of 3, and another spends nothing and brings in 200: the total is 500 / 100 = 5,
 * above any single channel.
 */
function isRoasBlended({ rows, totals }: TripleWhaleAttribution): boolean {
  // A spend of null counts like 0 here, while a revenue of null or 0 doesn't qualify. Without a
  // total ROAS there is nothing to explain.
  return totals.roas !== null && rows.some(({ spend, revenue }) => !spend && Boolean(revenue))
}

/**
 * The cells have to follow the order of TRIPLE_WHALE_CHANNEL_COLUMNS, six in all: the name, the
 * four from FigureCells and the change. The total row closes with an empty cell to reach the same
 * six.
 */
function Channels({ channels: { rows, totals, currency } }: { readonly channels: TripleWhaleAttribution }) {
  return (
    <table className="w-full whitespace-nowrap [&_:is(td,th)]:px-2 [&_:is(td,th)]:py-1.5 [&_:is(td,th)]:text-right [&_:is(td,th)]:tabular-nums [&_:is(td,th):first-child]:text-left">
      <thead className="text-muted type-label">
        <tr>
          {TRIPLE_WHALE_CHANNEL_COLUMNS.map((column) => (
            <th key={column} scope="col">
              {column}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {rows.map(({ channelId, channel, revenueWowPct, ...figures }) => {
          // The raw percentage goes in along with its text, which is null when there is no
          // percentage. If no change comes back, the cell is still drawn, but empty, so the row
          // keeps its width.
          const change = tableChangeCell(revenueWowPct, formatTripleWhaleChange(revenueWowPct))
          return (
            <tr key={channelId} className="border-divider border-t">
              <th scope="row" className="font-normal">
                {channel}
              </th>
              <FigureCells figures={figures} currency={currency} />
              <td>{change && <A2uiTableChangeCell change={change} />}</td>
            </tr>
          )
        })}
      </tbody>
      <tfoot className="type-strong">
        <tr className="border-border border-t">
          <th scope="row">{TRIPLE_WHALE_CHANNEL_TOTAL}</th>
          <FigureCells figures={totals} currency={currency} />
          <td />
        </tr>
      </tfoot>
    </table>
  )
}

/**
 * Typed by the totals, so a channel's row fits too once its id, name and change are taken off.
 */
type FigureCellsProps = { readonly figures: TripleWhaleAttribution['totals']; readonly currency: string }

/**
 * A spend of 0 shows the same placeholder as a missing one, but a revenue of 0 is written out as
 * an amount. The order is that of the headers from Spend to Orders.
 */
function FigureCells({ figures: { spend, revenue, roas, orders }, currency }: FigureCellsProps) {
  return (
    <>
      <td>{formatTripleWhaleAmount(spend, currency, true)}</td>
      <td>{formatTripleWhaleAmount(revenue, currency)}</td>
      <td>{formatTripleWhaleRoas(roas)}</td>
      <td>{formatTripleWhaleOrders(orders)}</td>
    </>
  )
}

type TitleRowProps = { readonly title: string; readonly choice: AttributionModelChoice | null }

/** The card's title, with the picker of the attribution model beside it. */
export function TitleRow({ title, choice }: TitleRowProps) {
  // The right padding keeps the picker clear of that corner button, so it is added when there is
  // both a picker and the right to edit.
  const { canEdit } = useA2uiBoard()
  // Whoever may edit the board has a button in the card's corner.
  return (
    <div className={`flex flex-wrap items-start justify-between gap-2 ${choice && canEdit ? 'pr-8' : ''}`}>
      <div className="min-w-0">
        <CardTitle>{title}</CardTitle>
      </div>
      {choice && <A2uiAttributionModelPicker choice={choice} />}
    </div>
  )
}
