/*
 * Lays a month out as a waterfall, from revenue by service down to operating profit.
 * `cockpitWaterfallPeriod` gathers the raw amounts from the cockpit model and the profit and loss,
 * and `periodLines` puts them in order and works out the totals. Both exported outputs build on
 * those lines: one adds shares of revenue, the other keeps just the amounts by key. Costs are held
 * as positive amounts and subtracted on the way down.
 */
import type { AgencyModelInput } from './agency-input'
import type { AgencyModel } from './agency-model'
import { type Amount, divByPositive, hundredths, known, sub, sumKnown } from './arithmetic'
import { computeCockpitModel } from './cockpit-model'
import type { CockpitService } from './cockpit-services'

/** The cockpit's way from what services bring in to the operating profit. */

export const COCKPIT_WATERFALL_LABELS = {
  email: 'Email',
  sms: 'SMS',
  ads: 'Ads',
  seo: 'SEO',
  admin_fees: 'Admin fees',
  total_revenue: 'Total revenue',
  delivery_labor: 'Delivery labor',
  tools: 'Tools and software',
  gross_profit: 'Gross profit',
  admin_internal: 'Admin and internal',
  fixed_opex: 'Fixed OPEX',
  operating_profit: 'Operating profit',
} as const
export type CockpitWaterfallKey = keyof typeof COCKPIT_WATERFALL_LABELS
/** By `CockpitWaterfallKey`. */
export type CockpitWaterfallFigures = Readonly<Record<string, Amount>>

const SERVICE_KEYS: Readonly<Record<CockpitService, CockpitWaterfallKey>> = {
  Email: 'email',
  SMS: 'sms',
  Ads: 'ads',
  SEO: 'seo',
}

/**
 * The amounts before any total is made, so that gross and operating profit are worked out in one
 * place, `periodLines`.
 */
export type WaterfallPeriod = {
  readonly serviceLines: readonly {
    readonly label: CockpitService
    readonly accounts: number
    readonly monthly: Amount
  }[]
  readonly adminFees: { readonly accounts: number; readonly monthly: Amount }
  readonly deliveryLabor: Amount
  readonly tools: Amount
  readonly adminInternal: Amount
  readonly fixedOpex: Amount
}

export type PeriodLine = {
  readonly key: CockpitWaterfallKey
  readonly label: string
  readonly monthly: Amount
  /**
   * Null on lines that don't count accounts, which are the totals and the costs.
   */
  readonly accounts: Amount
}

export function cockpitWaterfallPeriod(input: AgencyModelInput, { pnl }: AgencyModel): WaterfallPeriod {
  // No carried verdicts are passed, as nothing in the waterfall depends on a verdict.
  const { services, retainerAccounts, admin } = computeCockpitModel(input)
  // Admin cost comes out of salaries here and returns as its own line, so it is subtracted once.
  // Salaries of 50,000 with 2,000 of admin give 48,000 of delivery labor, and both lines together
  // are 50,000 again.
  return {
    serviceLines: services.map(({ service, accounts, revenue }) => ({ label: service, accounts, monthly: revenue })),
    adminFees: { accounts: retainerAccounts, monthly: admin.fees },
    // The hours of admin work are a line of their own.
    deliveryLabor: sub(pnl.salaries, admin.cost),
    tools: known(pnl.otherFixedCogs),
    adminInternal: admin.cost,
    fixedOpex: known(pnl.fixedOpex),
  }
}

function periodLines({ serviceLines, adminFees, ...costs }: WaterfallPeriod): readonly PeriodLine[] {
  const line = (key: CockpitWaterfallKey, monthly: Amount, accounts: Amount = null): PeriodLine => {
    return { key, label: COCKPIT_WATERFALL_LABELS[key], monthly, accounts }
  }
  const revenueLines = [
    ...serviceLines.map(({ label, monthly, accounts }) => line(SERVICE_KEYS[label], monthly, accounts)),
    line('admin_fees', adminFees.monthly, adminFees.accounts),
  ]
  // Sums the service lines and the admin fees, before any total joins the list. With 60,000 of
  // revenue, 30,000 of labor and 5,000 of tools, gross profit is 25,000; 2,000 of admin and 8,000
  // of fixed costs then leave 15,000.
  const totalRevenue = hundredths(sumKnown(revenueLines.map(({ monthly }) => monthly)))
  const grossProfit = hundredths(sub(sub(totalRevenue, costs.deliveryLabor), costs.tools))
  const operatingProfit = hundredths(sub(sub(grossProfit, costs.adminInternal), costs.fixedOpex))
  return [
    ...revenueLines,
    line('total_revenue', totalRevenue),
    line('delivery_labor', hundredths(costs.deliveryLabor)),
    line('tools', hundredths(costs.tools)),
    line('gross_profit', grossProfit),
    line('admin_internal', hundredths(costs.adminInternal)),
    line('fixed_opex', hundredths(costs.fixedOpex)),
    line('operating_profit', operatingProfit),
  ]
}

/** `shareOfRevenue` is a fraction. */
export function buildWaterfall(period: WaterfallPeriod): readonly (PeriodLine & { readonly shareOfRevenue: Amount })[] {
  const lines = periodLines(period)
  // Found by its key, so the order of the lines can change without touching the shares. Labor of
  // 30,000 in a revenue of 60,000 has a share of 0.5.
  const totalRevenue = lines.find(({ key }) => key === 'total_revenue')?.monthly
  return lines.map((line) => ({ ...line, shareOfRevenue: divByPositive(line.monthly, totalRevenue) }))
}

export function cockpitWaterfallFigures(input: AgencyModelInput, result: AgencyModel): CockpitWaterfallFigures {
  // Goes straight to the lines, since the shares aren't part of the figures.
  const lines = periodLines(cockpitWaterfallPeriod(input, result))
  return Object.fromEntries(lines.map(({ key, monthly }) => [key, monthly]))
}
