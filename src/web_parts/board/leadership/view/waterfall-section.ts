/*
 * Builds the rows of the profit waterfall from a table that says, for each key, which amounts of
 * the model fill which column. `WATERFALL_KEYS` sets the order of the rows, and the table is just
 * looked up by key. Whether an entry has a revenue or a cost decides three things at once: the
 * column that is filled, the amount that is compared and the direction of that comparison. The
 * money and comparison helpers are exported, so other sections can show amounts by the same rules.
 */
import type { AgencyModel } from '../model/agency-model'
import type { Amount } from '../model/arithmetic'
import type { BoardViewContext, Compare, Direction } from './board-comparison'
import { type BoardChange, type BoardFigure, figure } from './board-figures'
import { DASH, DASH_TEXT, formatCount, formatPct, formatUsd } from './figure-texts'
import { type BoardWaterfallRow, WATERFALL_KEYS, type WaterfallKey } from './leadership-board-view'
import { SERVICE_MIX_LABEL } from './role-labels'

type AmountOf = (result: AgencyModel) => Amount

/**
 * The union makes each entry name a revenue or a cost, which lets the code below tell them apart
 * with `'cost' in spec`. Optional parts that are left out become dashes, or false for the flags.
 */
type WaterfallSpec = {
  readonly label: string
  readonly indent?: true
  readonly total?: true
  readonly quantity?: AmountOf
  readonly margin?: AmountOf
} & ({ readonly revenue: AmountOf } | { readonly cost: AmountOf })

/** From what clients pay down to the profit. A row's change compares its revenue or its cost. */
const WATERFALL_SPECS: Readonly<Record<WaterfallKey, WaterfallSpec>> = {
  retainer: {
    label: 'Client retainers',
    quantity: ({ book }) => book.accounts,
    revenue: ({ pnl }) => pnl.retainerRevenue,
  },
  cro: mixSpec('cro'),
  retention: mixSpec('retention'),
  both: mixSpec('both'),
  overage: { label: 'Overage billing', revenue: ({ pnl }) => pnl.overageRevenue },
  builds: { label: 'Builds', quantity: ({ builds }) => builds.closed.builds, revenue: ({ pnl }) => pnl.buildRevenue },
  revenue: { label: 'Total revenue', total: true, revenue: ({ pnl }) => pnl.revenue },
  salaries: { label: 'Team salaries', quantity: ({ roster }) => roster.people, cost: ({ pnl }) => pnl.salaries },
  build_variable: { label: 'Build design and development', cost: ({ pnl }) => pnl.buildVariableCost },
  offshore: { label: 'Offshore overflow', cost: ({ pnl }) => pnl.offshoreCost },
  other_fixed_cogs: { label: 'Other fixed COGS', cost: ({ pnl }) => pnl.otherFixedCogs },
  gross_profit: {
    ...{ label: 'Gross profit', total: true },
    // Profit stands in the revenue column, so it is compared as 'up' and can turn negative in
    // tone.
    revenue: ({ pnl }) => pnl.grossProfit,
    margin: ({ pnl }) => pnl.grossMarginPct,
  },
  fixed_opex: { label: 'Fixed OPEX', cost: ({ pnl }) => pnl.fixedOpex },
  operating_profit: {
    ...{ label: 'Operating profit', total: true },
    revenue: ({ pnl }) => pnl.operatingProfit,
    margin: ({ pnl }) => pnl.operatingMarginPct,
  },
}

/**
 * Has to stay a function declaration: the table above calls it while the module loads, which works
 * because declarations are hoisted. A `const` arrow at this place would throw.
 */
function mixSpec(mix: keyof typeof SERVICE_MIX_LABEL): WaterfallSpec {
  return {
    ...{ label: SERVICE_MIX_LABEL[mix], indent: true },
    quantity: ({ mixes }) => mixes[mix].accounts,
    revenue: ({ mixes }) => mixes[mix].mrr,
  }
}

export function waterfallSection(context: BoardViewContext): BoardWaterfallRow[] {
  const { current, previous, change } = context
  return WATERFALL_KEYS.map((key) => {
    const spec = WATERFALL_SPECS[key]
    // Picked by the same function as the current amount in `change` below, so both sides of the
    // comparison come from the same field.
    const prior = previous && waterfallCompared(key, previous.result)
    return {
      key,
      label: spec.label,
      indent: spec.indent ?? false,
      total: spec.total ?? false,
      sourceIcon: key === 'retainer' ? 'quickbooks' : null,
      quantity: spec.quantity ? formatCount(spec.quantity(current.result)) : DASH_TEXT,
      revenue: 'revenue' in spec ? moneyFigure(spec.revenue(current.result)) : DASH,
      cost: 'cost' in spec ? costFigure(spec.cost(current.result)) : DASH,
      margin: spec.margin ? formatPct(spec.margin(current.result)) : DASH_TEXT,
      change: waterfallChange(change, key, waterfallCompared(key, current.result), prior),
    }
  })
}

/** What a row's change compares. */
export function waterfallCompared(key: WaterfallKey, result: AgencyModel): Amount {
  const spec = WATERFALL_SPECS[key]
  // A cost is returned with the sign it has in the model; it is not negated for the comparison.
  return 'cost' in spec ? spec.cost(result) : spec.revenue(result)
}

export function waterfallChange(
  change: Compare,
  key: WaterfallKey,
  current: Amount,
  prior: Amount | undefined,
): BoardChange | null {
  const spec = WATERFALL_SPECS[key]
  const direction: Direction = 'cost' in spec ? 'down' : 'up'
  // The last argument is true for the rows that have a margin, which are gross profit and
  // operating profit.
  return change(current, prior, direction, formatUsd, spec.margin !== undefined)
}

/**
 * Zero is plain, and just amounts below it are negative.
 */
export function moneyFigure(value: Amount, change: BoardChange | null = null): BoardFigure {
  return figure(formatUsd(value), value, value === null ? 'muted' : value < 0 ? 'negative' : 'plain', change)
}

/**
 * A known cost has the negative tone whatever its size, even at 0, because the tone marks the
 * column and not the sign.
 */
function costFigure(value: Amount): BoardFigure {
  return figure(formatUsd(value), value, value === null ? 'muted' : 'negative')
}
