import { type KlaviyoClientLine, klaviyoDailyValues, type ReadKlaviyoDailyBlock } from './klaviyo-daily'
import { type KlaviyoDailyMeasure, klaviyoDailyMeasureIsPercent } from './klaviyo-daily-measures'

/** Which clients get a line, whether a total does, and why others don't. */
export type KlaviyoClientPlan = {
  /** In the order of the payload. */
  readonly drawn: readonly KlaviyoClientLine[]
  /** Without a value on any day. */
  readonly blank: readonly KlaviyoClientLine[]
  /** Left out of a chart of shares: their store's revenue wasn't read. */
  readonly noStore: readonly KlaviyoClientLine[]
  readonly drawsTotal: boolean
  readonly totalRefused: string | null
  /** Why there is no chart at all. */
  readonly refusal: string | null
}

export function planClientLines(block: ReadKlaviyoDailyBlock, measure: KlaviyoDailyMeasure): KlaviyoClientPlan {
  const isPercent = klaviyoDailyMeasureIsPercent(measure)
  const { clients, total } = block
  const noStore = isPercent ? clients.filter(({ store }) => store === null) : []
  const readable = clients.filter((client) => !noStore.includes(client))
  const hasValue = (client: KlaviyoClientLine) => klaviyoDailyValues(client, measure).some((value) => value !== null)
  const drawn = readable.filter(hasValue)
  const wantsTotal = drawn.length > 1
  const totalRefused = wantsTotal ? totalRefusedReason(total, isPercent) : null
  const drawsTotal = wantsTotal && !totalRefused

  // A client without a currency of its own is drawn in that of the block.
  const currencies = [...new Set(drawn.flatMap((client) => client.currency ?? block.currency ?? []))].sort()
  const needsOneScale = !isPercent && drawn.length + (drawsTotal ? 1 : 0) > 2
  return {
    ...{ drawn, noStore, drawsTotal, totalRefused },
    blank: readable.filter((client) => !hasValue(client)),
    refusal: needsOneScale && currencies.length > 1 ? differentCurrenciesChartReason(currencies) : null,
  }
}

function totalRefusedReason(total: ReadKlaviyoDailyBlock['total'], isPercent: boolean): string | null {
  if (!total) {
    return "The accounts are in different currencies, so there is no total line — amounts in different currencies can't be added together."
  }
  return isPercent && !total.store
    ? "The total owned marketing % is left out: not every client's store revenue by day could be read."
    : null
}

function differentCurrenciesChartReason(currencies: readonly string[]): string {
  return `These clients' accounts are in different currencies (${currencies.join(', ')}), so their lines can't share one scale — the same number in two currencies would be drawn at the same height.`
}
