/*
 * Writes the cockpit's figures as the texts and values of its view. buildCockpitView turns a
 * finished cockpit model into client rows, service chips, the admin block, totals and assumptions.
 * buildCockpitWaterfall works from whole months instead, since each of its lines is set beside the
 * same line of the month before. Both lean on the same helpers, which write a dash for an amount
 * that is null.
 */
import { counted, plural } from '../../../../bridge/counted'
import type { AgencyModelInput } from '../model/agency-input'
import { type Amount, divByPositive, hundredths, known, mul, sub, sumKnown } from '../model/arithmetic'
import type { CockpitAssumptionKey, CockpitAssumptionValues } from '../model/assumptions'
import type { CockpitClient, CockpitModel } from '../model/cockpit-model'
import { parseServices } from '../model/cockpit-services'
import {
  buildWaterfall,
  type CockpitWaterfallKey,
  cockpitWaterfallFigures,
  cockpitWaterfallPeriod,
} from '../model/cockpit-waterfall'
import type { ModelMonth } from '../model/model-month'
import type {
  CockpitAssumptionView,
  CockpitClientView,
  CockpitTotalsView,
  CockpitValue,
  CockpitView,
  CockpitWaterfall,
  CockpitWaterfallRow,
} from './cockpit-view-schema'
import { DASH_TEXT, formatCount, formatHours, formatPct, formatUsd } from './figure-texts'

export const COCKPIT_NO_FIGURE = DASH_TEXT
const COCKPIT_NO_RETAINER = 'No retainer'
const COCKPIT_ADMIN_NAME = 'Admin and internal'

/** What counts as 0 while it isn't set. */
const COCKPIT_ZERO_WHEN_UNSET: readonly CockpitAssumptionKey[] = ['adminHoursPerMonth', 'adminFeePerClient']
/**
 * The waterfall lines drawn as totals. The rest are the parts that lead up to them.
 */
const TOTAL_KEYS: readonly CockpitWaterfallKey[] = ['total_revenue', 'gross_profit', 'operating_profit']

type AssumptionName = Pick<CockpitAssumptionView, 'key' | 'group' | 'label' | 'format'>

const COCKPIT_ASSUMPTION_LABELS: readonly AssumptionName[] = [
  { key: 'targetPerHour', group: 'Pricing', label: 'Target revenue per hour', format: 'usd' },
  { key: 'adminHoursPerMonth', group: 'Admin', label: 'Admin hours per month', format: 'hours' },
  { key: 'adminBillRatePerHour', group: 'Admin', label: 'Admin bill rate per hour', format: 'usd' },
  { key: 'adminFeePerClient', group: 'Admin', label: 'Admin fee per client', format: 'usd' },
]

export function buildCockpitView(model: CockpitModel, assumptionValues: CockpitAssumptionValues): CockpitView {
  const { admin, clients, services, retainerAccounts } = model
  return {
    rows: clients.map(clientView),
    serviceChips: services.map(({ service, revenue, accounts }) => {
      return { service, amount: usdOrDash(revenue), value: revenue, accounts: plural(accounts, 'account') }
    }),
    admin: {
      name: COCKPIT_ADMIN_NAME,
      retainer: COCKPIT_NO_RETAINER,
      hours: formatHours(admin.hours),
      cost: usdOrDash(admin.cost),
      value: usdValue(admin.value),
      fees: usdValue(admin.fees),
    },
    totals: buildTotals(model),
    assumptions: COCKPIT_ASSUMPTION_LABELS.map((name) => {
      // The values come in apart from the model, by key. The label list sets both which
      // assumptions are shown and their order, so a key without an entry there isn't drawn.
      const value = assumptionValues[name.key]
      // Marks an unset admin assumption that is counted as 0. The other two keys show n/a without
      // the mark, and a typed 0 isn't marked either, because the test is for null.
      const isZero = value === null && COCKPIT_ZERO_WHEN_UNSET.includes(name.key)
      const text = name.format === 'usd' ? formatUsd(value) : formatHours(value)
      return { ...name, value, text, ...(isZero && { notSet: true }) }
    }),
    accountsText: plural(retainerAccounts, 'retainer account'),
  }
}

function clientView(client: CockpitClient): CockpitClientView {
  // The plain hour and retainer texts use the formatters directly, so a missing one reads n/a,
  // while perHour and margin read as a dash.
  const { clientId, name, services, perHour, belowTarget, margin, verdict, accountLead, complexity } = client
  return {
    clientId,
    name,
    services: [...services],
    verdict,
    retainer: formatUsd(client.retainer),
    includedHours: formatHours(client.includedHours),
    hours: formatHours(client.actualHours),
    complexity: formatCount(complexity),
    perHour: { text: usdOrDash(perHour), value: perHour, low: belowTarget },
    margin: usdValue(margin),
    accountLead: accountLead ?? 'Unassigned',
  }
}

/**
 * The rate per hour is the total retainer over the total hours, not the mean of the clients'
 * rates. With $2,000 over 10 hours and $5,000 over 100 hours it is 7,000 / 110, or $64, where the
 * mean of $200 and $50 would be $125.
 */
function buildTotals({ clients }: Pick<CockpitModel, 'clients'>): CockpitTotalsView {
  const retainer = sumKnown(clients.map((client) => client.retainer))
  const includedHours = sumKnown(clients.map((client) => client.includedHours))
  const hours = sumKnown(clients.map(({ actualHours }) => actualHours))
  return {
    label: counted(clients.length, 'client'),
    retainer: usdOrDash(retainer),
    includedHours: hoursOrDash(includedHours),
    hours: hoursOrDash(hours),
    perHour: usdValue(divByPositive(retainer, hours)),
    margin: usdValue(sumKnown(clients.map(({ margin }) => margin))),
  }
}

function usdValue(value: Amount): CockpitValue {
  return { text: usdOrDash(value), value }
}

function usdOrDash(value: Amount): string {
  // The null check has to come first, since formatUsd would write n/a for it. An amount that isn't
  // finite still ends as n/a.
  return value === null ? COCKPIT_NO_FIGURE : formatUsd(value)
}

function hoursOrDash(value: Amount): string {
  return value === null ? COCKPIT_NO_FIGURE : formatHours(value)
}

/** The waterfall of a month, each line beside the month that it is compared with. */
export function buildCockpitWaterfall(current: ModelMonth, previous: ModelMonth | null): CockpitWaterfall {
  // Figures of the previous month by line key, or null when there is no such month; each row then
  // looks up its own key.
  const prior = previous && cockpitWaterfallFigures(previous.input, previous.result)
  const lines = buildWaterfall(cockpitWaterfallPeriod(current.input, current.result))
  const note = noServiceNote(current.input)
  return {
    ...(note && { note }),
    rows: lines.map(({ key, label, accounts, monthly, shareOfRevenue }) => {
      // The share is a fraction and formatPct takes points, hence the factor of 100: 0.25 becomes
      // 25%. A line without an account count or a share gets a dash, so that it doesn't read as 0.
      return {
        ...{ key, label, total: TOTAL_KEYS.includes(key), monthly: usdValue(monthly) },
        accounts: accounts === null ? COCKPIT_NO_FIGURE : formatCount(accounts),
        share: shareOfRevenue === null ? COCKPIT_NO_FIGURE : formatPct(shareOfRevenue * 100),
        vs: cockpitVs(monthly, prior?.[key]),
      }
    }),
  }
}

const MOST_NAMES = 5

/** A client that buys none of the services is in no line, and so in no total. */
function noServiceNote({ clients }: Pick<AgencyModelInput, 'clients'>): string | null {
  // A client counts as left out only when it bills something: an unknown or zero retainer changes
  // no revenue and needs no note.
  const left = clients.filter(
    (client) => (client.retainerPerMonth ?? 0) > 0 && parseServices(client.services).length === 0,
  )
  if (left.length === 0) return null
  const retainers = formatUsd(sumKnown(left.map(({ retainerPerMonth }) => retainerPerMonth)))
  const names = left.slice(0, MOST_NAMES).map(({ name }) => name)
  // The amount covers every client left out, but the names stop at five. With seven clients the
  // list ends in "and 2 more".
  if (left.length > MOST_NAMES) names.push(`and ${left.length - MOST_NAMES} more`)
  return `The retainers of clients without a service aren’t in this revenue: ${retainers} (${names.join(', ')}).`
}

/** How a line compares: "+$1,200 (+4%)". */
export function cockpitVs(current: Amount, prior: unknown): CockpitWaterfallRow['vs'] {
  // The order of the two checks matters: a line with no figure now is none, even when it has no
  // earlier figure either.
  if (current === null) return { kind: 'none', text: COCKPIT_NO_FIGURE }
  const before = known(prior)
  if (before === null) return { kind: 'new', text: 'new' }
  // The amount is settled before the sign is chosen, so the sign, the dollars and the percentage
  // all speak of the same number.
  const amount = hundredths(sub(current, before)) ?? 0
  const sign = amount === 0 ? '' : amount > 0 ? '+' : '-'
  // Both sides are absolute, because the sign is written apart and a loss can be the base. From
  // -1,000 to -400 the amount is 600, which gives +$600 (+60%). When no percentage comes back, the
  // amount stands alone.
  const percent = mul(divByPositive(Math.abs(amount), Math.abs(before)), 100)
  const percentText = percent === null ? '' : ` (${sign}${formatPct(percent)})`
  return { kind: 'change', text: `${sign}${formatUsd(Math.abs(amount))}${percentText}` }
}
