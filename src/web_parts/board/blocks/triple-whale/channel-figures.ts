import { TABLE_CHANGE_NONE } from '../../charts/changes/table-changes'
import type { TripleWhaleAttributionModelId } from '../../contract/control-values'
import { formatFigure, formatMetricValue, moneyFigure } from '../../contract/figure-format'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'

/** How the marketing channels of Triple Whale read. */

export const TRIPLE_WHALE_ATTRIBUTION_MODELS: Readonly<
  Record<TripleWhaleAttributionModelId, { readonly label: string }>
> = {
  last_click: { label: 'Last click' },
  first_click: { label: 'First click' },
  linear: { label: 'Linear' },
}

export const TRIPLE_WHALE_CHANNEL_COLUMNS = ['Channel', 'Spend', 'Revenue', 'ROAS', 'Orders', 'Change'] as const
export const TRIPLE_WHALE_CHANNEL_TOTAL = 'Total'
export const TRIPLE_WHALE_ATTRIBUTION_CAPTION =
  'Revenue as Triple Whale attributes it, and its change against the week before.'
/** For a total that is far above the ROAS of every channel. */
export const TRIPLE_WHALE_BLENDED_ROAS_CAPTION =
  'The total ROAS divides the revenue of all channels by the spend, also of those that cost nothing.'

/** What the server says when it has no figures under the chosen model, while another one can have them. */
export const TRIPLE_WHALE_MODEL_NOT_READ = 'Triple Whale has no figures under this attribution model for this week.'

/** Whether another attribution model could turn this refusal into figures. */
export function tripleWhaleRefusalFollowsModel(error: string): boolean {
  return error === TRIPLE_WHALE_MODEL_NOT_READ
}

export function tripleWhaleChannelsTitle(title: string, weekStart: string): string {
  return `${title} · week of ${shortUtcMonthDay(weekStart)}`
}

/** A channel that costs nothing has no spend to show. */
export function formatTripleWhaleAmount(value: number | null, currency: string, zeroAsDash = false): string {
  if (value === null || (zeroAsDash && value === 0)) return TABLE_CHANGE_NONE.text
  return formatFigure({ ...moneyFigure(value, currency), fractionDigits: 0 })
}

export function formatTripleWhaleRoas(value: number | null): string {
  return value === null ? TABLE_CHANGE_NONE.text : `${formatMetricValue(value, 'number', null, 2)}×`
}

export function formatTripleWhaleOrders(value: number | null): string {
  return value === null ? TABLE_CHANGE_NONE.text : formatMetricValue(value)
}

export function formatTripleWhaleChange(percent: number | null): string | null {
  return percent === null ? null : formatMetricValue(percent, 'percent', null, 1)
}
