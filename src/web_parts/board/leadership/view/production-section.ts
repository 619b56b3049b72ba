/*
 * Builds the production section: a card for each production row of the input, plus lines for the
 * default hours and the hourly rates. A card joins two sources: demand, capacity and offshore
 * figures come from the person's own row, while the account count and the overage come from the
 * result of the whole panel. Since several persons can share a panel, the cards are built in input
 * order and the overage goes to the first card of each panel. Comparisons look up the same person
 * in the same panel of the previous input.
 */
import { type AgencyModelInput, type ProductionPanel, type ProductionRow, personKey } from '../model/agency-input'
import type { ProductionPanelFigures } from '../model/agency-model'
import { type Amount, div, pct, roundTo, sub, sumKnown } from '../model/arithmetic'
import { offshoreCostFor, offshoreHoursFor } from '../model/production'
import { productionOverrideKey } from '../overrides/override-keys'
import { assumptionLine } from './assumption-lines'
import type { BoardViewContext } from './board-comparison'
import { type BoardFigure, boardLine, figure, toneOf } from './board-figures'
import {
  DASH,
  formatCount,
  formatHours,
  formatPct,
  formatPlain,
  NOT_AVAILABLE,
  overageText,
  usdPerMonth,
} from './figure-texts'
import {
  type BoardProduction,
  type BoardProductionCard,
  type BoardProductionLine,
  productionCardId,
} from './leadership-board-view'

export const PRODUCTION_TEAM_LABEL: Readonly<Record<ProductionPanel, string>> = {
  cro_ux: 'CRO/UX production',
  retention: 'Retention production',
}
/**
 * Used in the middle of a label, as in "Demand · 12 retention accts", hence the small letter that
 * the card titles don't have.
 */
const PANEL_ACCOUNTS: Readonly<Record<ProductionPanel, string>> = { cro_ux: 'CRO/UX', retention: 'retention' }

export function productionSection(context: BoardViewContext): BoardProduction {
  const { current, previous, change } = context
  const hours = avgActualHoursPerRetentionAccount(current.input)
  const priorHours = previous && avgActualHoursPerRetentionAccount(previous.input)
  const averageHours = figure(
    formatHours(hours),
    hours,
    toneOf(hours),
    change(hours, priorHours, 'neutral', formatHours),
  )
  return {
    panels: productionPanels(context),
    defaults: [
      assumptionLine(context, 'defaultIncludedHours', 'Default included hrs / new client', 'neutral'),
      boardLine('avg_actual_hours_per_retention_account', 'Avg actual hrs / Retention acct', averageHours),
    ],
    rates: [
      assumptionLine(context, 'overageRatePerHour', 'Overage billing rate ($/hr)', 'up'),
      assumptionLine(context, 'offshoreRatePerHour', 'Offshore overflow rate ($/hr)', 'down'),
    ],
  }
}

/** Of clients that buy retention alone: the hours of the others are for both services. */
function avgActualHoursPerRetentionAccount({ clients }: AgencyModelInput): Amount {
  const accounts = clients.filter(({ mix }) => mix === 'retention')
  // The divisor counts the clients that passed the filter, whether or not their hours are filled
  // in. Hours of 10 and 14 for two clients give 12. With no such client the divisor is 0, which is
  // left to `div`.
  return div(sumKnown(accounts.map(({ actualHours }) => actualHours)), accounts.length)
}

/** One card for each person. */
function productionPanels(context: BoardViewContext): BoardProductionCard[] {
  const { current, rowKeys } = context
  // Lives for one call and is filled while the rows are mapped, so the result depends on the row
  // order.
  const panelsSoFar = new Set<ProductionPanel>()
  return current.input.production.map((row, index) => {
    const key = rowKeys.production[index] ?? productionOverrideKey(row)
    // Has to be read before the panel is added on the next line, or no card would count as the
    // first. Rows of cro_ux, cro_ux and retention give true, false, true.
    const isFirstOfPanel = !panelsSoFar.has(row.panel)
    panelsSoFar.add(row.panel)
    return {
      ...{ key, id: productionCardId(key, index), panel: row.panel },
      title: `${PRODUCTION_TEAM_LABEL[row.panel]} (${row.person})`,
      lines: [...ownLines(context, row), ...overageLines(context, row.panel, isFirstOfPanel)],
      bar: demandBar(row),
    }
  })
}

function ownLines({ current, previous, change }: BoardViewContext, row: ProductionRow): BoardProductionLine[] {
  // Needs both panel and person, so somebody who works in two panels is not compared with their
  // hours in the other one.
  const prior = previous?.input.production.find(
    ({ panel, person }) => panel === row.panel && personKey(person) === personKey(row.person),
  )
  // This count belongs to the panel, so the cards of two persons in one panel show the same number
  // of accounts beside their own demand hours.
  const { demandAccounts } = current.result.production[row.panel]
  // 120 hours used of a capacity of 160 give 75, shown as a percentage after the unit. When it is
  // null, the unit stands alone.
  const usedPct = pct(row.inHouseHoursUsed, row.capacityHours)
  const offshoreHours = offshoreHoursFor(row)
  const cost = offshoreCostFor(row, current.input.assumptions.offshoreRatePerHour)
  // Uses the rate of the previous input, so the change reflects a new rate as well as new hours.
  // It needs the previous model and also this person's row in it.
  const priorCost = previous && prior && offshoreCostFor(prior, previous.input.assumptions.offshoreRatePerHour)
  // One formatter serves the value and its change, so both are written with the same precision.
  const hoursFigure = (value: Amount, priorValue: Amount | undefined, format: typeof formatHours) =>
    plainFigure(value, format(value), change(value, priorValue, 'neutral', format))
  return [
    line(
      'demand',
      `Demand · ${formatCount(demandAccounts)} ${PANEL_ACCOUNTS[row.panel]} accts`,
      hoursFigure(row.demandHours, prior?.demandHours, formatHours),
      'hrs/mo',
    ),
    line(
      'capacity',
      `${row.person} capacity`,
      hoursFigure(row.capacityHours, prior?.capacityHours, formatPlain),
      'hrs/mo',
      true,
    ),
    line(
      'used',
      `${row.person} hours used`,
      hoursFigure(row.inHouseHoursUsed, prior?.inHouseHoursUsed, formatHours),
      usedPct === null ? 'hrs' : `hrs (${formatPct(usedPct)})`,
    ),
    line('offshore_hours', 'Offshore hours', plainFigure(offshoreHours, formatPlain(offshoreHours)), 'hrs', true),
    line(
      'offshore_cost',
      'Offshore cost',
      figure(
        usdPerMonth(cost),
        cost,
        cost === null ? 'muted' : 'negative',
        change(cost, priorCost, 'down', usdPerMonth),
      ),
    ),
  ]
}

/** The panel's overage stands on its first card alone, or it would seem to be billed once for each person. */
function overageLines(
  { current, previous, change }: BoardViewContext,
  panel: ProductionPanel,
  isFirstOfPanel: boolean,
): BoardProductionLine[] {
  // Later cards keep both overage lines, with the same keys and a dash for the figure, so that the
  // cards have the same set of lines.
  if (!isFirstOfPanel) {
    return [line('overage_hours', 'Overage hours', DASH), line('overage_billing', 'Overage billing', DASH)]
  }
  const { overageHours, overageBilling }: ProductionPanelFigures = current.result.production[panel]
  const priorBilling = previous?.result.production[panel].overageBilling
  // Billing above zero is positive; zero and null are both muted, though their texts differ. More
  // billing is compared as 'up', unlike the offshore cost.
  const billing = figure(
    overagePerMonth(overageBilling),
    overageBilling,
    (overageBilling ?? 0) > 0 ? 'positive' : 'muted',
    change(overageBilling, priorBilling, 'up', overagePerMonth),
  )
  return [
    line('overage_hours', 'Overage hours', plainFigure(overageHours, formatPlain(overageHours)), 'hrs', true),
    line('overage_billing', 'Overage billing', billing),
  ]
}

/**
 * Null returns before the suffix is added, so a missing amount doesn't read as a monthly one.
 */
function overagePerMonth(value: Amount): string {
  return value === null ? NOT_AVAILABLE : `${overageText(value)}/mo`
}

/**
 * `input` is false unless a caller sets it; here capacity, offshore hours and the first card's
 * overage hours do.
 */
function line(
  key: BoardProductionLine['key'],
  label: string,
  shown: BoardFigure,
  unit = '',
  input = false,
): BoardProductionLine {
  return { key, label, figure: shown, unit, input }
}

function plainFigure(value: Amount, text: string, change: BoardFigure['change'] = null): BoardFigure {
  return figure(text, value, toneOf(value), change)
}

/** How the demand is split between the person's own hours and offshore. */
function demandBar({ inHouseHoursUsed, demandHours }: ProductionRow): BoardProductionCard['bar'] {
  const share = pct(inHouseHoursUsed, demandHours)
  // Kept between 0 and 100, as the hours used can exceed the demand: 50 of 40 hours is 125, drawn
  // as 100 in-house and 0 offshore. 30 of 40 gives 75 and 25.
  const inHousePct = share === null ? null : roundTo(Math.min(100, Math.max(0, share)), 1)
  // Taken as the rest of the rounded share, so that the two parts add up to 100. It is rounded
  // again because a binary subtraction can leave stray decimals.
  const offshorePct = roundTo(sub(100, inHousePct), 1)
  if (inHousePct === null || offshorePct === null) return null
  return {
    ...{ inHousePct, offshorePct },
    label: `In-house ${formatPct(inHousePct)}, offshore ${formatPct(offshorePct)}`,
  }
}
