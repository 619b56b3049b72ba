/*
 * Answers like Google Analytics, with figures drawn from the visits of the shop's ledger. The
 * asked dimensions and metrics are looked up in two tables: DIMENSIONS turns a visit into a text
 * to group by, and METRICS turns the sums of a group into a number. ga4ReportFor runs this for one
 * range of days, and the source calls on it again for earlier periods. changesOf adds the change
 * of each metric against the benchmark, using the same visits and filter.
 */
import { isRecord } from '../../../../../src/web_parts/board/contract/bound-answer'
import { ga4MetricUnit } from '../../../../../src/web_parts/board/data/ga4/ga4-metric-unit'
import { GEO_MAP_DIMENSIONS } from '../../../../../src/web_parts/board/series/maps/geo-map-series'
import { SPLIT_BUCKET_DIMENSIONS } from '../../../../../src/web_parts/board/series/splits/split-series'
import { isoWeekOf } from '../../../../../src/web_parts/board/series/weeks/iso-weeks'
import { type BoardRead, type BoardSource, bound, controlOf } from '../../board-source'
import { categoryPriorPeriodOf, readableDays, trendPriorPeriodOf } from '../../earlier-periods'
import { comparisonsOf, grouped, storesToRead } from '../../shop/shop-figures'
import { type Days, shopLedger } from '../../shop/shop-ledger'
import { type ShopVisits, visitsOf } from '../../shop/shop-visits'

/**
 * A country that is missing here gets an empty `countryId`.
 */
const COUNTRY_CODES: Readonly<Record<string, string>> = {
  ...{ Germany: 'DE', Norway: 'NO', Netherlands: 'NL', Spain: 'ES', 'United Kingdom': 'GB', Singapore: 'SG' },
}

/**
 * These names are also the whitelist for the `dimensions` param and are used to apply the board's
 * filter.
 */
const DIMENSIONS: Readonly<Record<string, (visits: ShopVisits) => string>> = {
  date: ({ date }) => date.replaceAll('-', ''),
  // Makes "202503" of "2025-03-09". One hyphen is left after the slice, so a plain replace is
  // enough.
  yearMonth: ({ date }) => date.slice(0, 7).replace('-', ''),
  isoYearIsoWeek({ date }) {
    // The year must be the ISO year, which can differ from the calendar year: 2024-12-30 lies in
    // week 1 of 2025 and gives "202501". The padding keeps the texts in order of time when sorted.
    const week = isoWeekOf(date)
    return week ? `${week.isoYear}${String(week.week).padStart(2, '0')}` : ''
  },
  sessionDefaultChannelGroup: ({ channel }) => channel,
  deviceCategory: ({ device }) => device,
  countryId: ({ country }) => COUNTRY_CODES[country] ?? '',
  country: ({ country }) => country,
  landingPage: ({ landingPage }) => landingPage,
  pagePath: ({ landingPage }) => landingPage,
}

type Sums = ReturnType<typeof sumsOf>
/**
 * Gives 0 for an empty whole, so that no rate becomes NaN.
 */
const ratio = (part: number, whole: number) => (whole > 0 ? part / whole : 0)
/** People who come back are counted once, so these don't add up over days. */
const usersOf = ({ sessions }: Sums) => Math.ceil(sessions * 0.82)

/**
 * Each metric is worked out from the sums of a group, never from other rows. Rates are thereby
 * weighted by sessions, which an average of single rates would not be.
 */
const METRICS: Readonly<Record<string, { readonly type: string; readonly of: (sums: Sums) => number }>> = {
  sessions: { type: 'TYPE_INTEGER', of: (sums) => sums.sessions },
  engagedSessions: { type: 'TYPE_INTEGER', of: (sums) => sums.engagedSessions },
  totalUsers: { type: 'TYPE_INTEGER', of: usersOf },
  activeUsers: { type: 'TYPE_INTEGER', of: usersOf },
  newUsers: { type: 'TYPE_INTEGER', of: (sums) => Math.ceil(sums.sessions * 0.6) },
  screenPageViews: { type: 'TYPE_INTEGER', of: (sums) => 3 * sums.sessions + 2 * sums.addToCarts },
  eventCount: { type: 'TYPE_INTEGER', of: (sums) => 8 * sums.sessions + 5 * sums.addToCarts },
  keyEvents: { type: 'TYPE_INTEGER', of: (sums) => sums.purchases + sums.checkouts },
  addToCarts: { type: 'TYPE_INTEGER', of: (sums) => sums.addToCarts },
  checkouts: { type: 'TYPE_INTEGER', of: (sums) => sums.checkouts },
  transactions: { type: 'TYPE_INTEGER', of: (sums) => sums.purchases },
  ecommercePurchases: { type: 'TYPE_INTEGER', of: (sums) => sums.purchases },
  purchaseRevenue: { type: 'TYPE_CURRENCY', of: (sums) => sums.revenueCents / 100 },
  totalRevenue: { type: 'TYPE_CURRENCY', of: (sums) => sums.revenueCents / 100 },
  engagementRate: { type: 'TYPE_FLOAT', of: (sums) => ratio(sums.engagedSessions, sums.sessions) },
  bounceRate: { type: 'TYPE_FLOAT', of: (sums) => ratio(sums.sessions - sums.engagedSessions, sums.sessions) },
  sessionsPerUser: { type: 'TYPE_FLOAT', of: (sums) => ratio(sums.sessions, usersOf(sums)) },
  averageSessionDuration: {
    type: 'TYPE_SECONDS',
    // Counts 12 seconds for each session and 140 more for an engaged one. With 10 sessions, 5 of
    // them engaged, that is 820 / 10 = 82.
    of: (sums) => ratio(140 * sums.engagedSessions + 12 * sums.sessions, sums.sessions),
  },
}

export const SOURCE: BoardSource = {
  id: 'ga4.report',
  read(asked) {
    const { days, notice } = readableDays(asked)
    // The charts' own dimensions are spread last and so replace those of the entry. From here on
    // `read` must be used, as `asked` still has the old days and params.
    const read = { ...asked, days, params: { ...asked.params, ...dimensionsOfCharts(asked.nodes) } }
    // Earlier periods go through the same function, so their rows have the same dimensions,
    // metrics and order.
    const reportFor = (range: Days) => ga4ReportFor(read, range)
    return bound({
      ...reportFor(days),
      ...notice,
      ...trendPriorPeriodOf(read, reportFor),
      ...categoryPriorPeriodOf(read, reportFor),
      ...changesOf(read),
    })
  },
}

const UNITS: Readonly<Record<string, string>> = {
  TYPE_CURRENCY: 'money',
  TYPE_INTEGER: 'count',
  TYPE_SECONDS: 'seconds',
}

/** A map, and a chart in parts, say themselves what they are read by. */
function dimensionsOfCharts(nodes: BoardRead['nodes']) {
  // A map is looked for first and decides the dimensions even if a split chart is on the board as
  // well.
  if (nodes.some(({ component }) => component === 'GeoMap')) return { dimensions: GEO_MAP_DIMENSIONS }
  for (const node of nodes) {
    // A node counts only if its `groupBy` is a known bucket and it has a `seriesBy`. The first
    // such node decides for the report, and its bucket comes first, where the default order looks
    // for a dimension of time.
    const bucket = 'groupBy' in node ? SPLIT_BUCKET_DIMENSIONS.get(String(node.groupBy)) : undefined
    if (bucket && 'seriesBy' in node && node.seriesBy) return { dimensions: [bucket, node.seriesBy] }
  }
  return {}
}

/** The change of each metric over the whole time. A report of one metric is about that one. */
function changesOf(read: BoardRead) {
  const figures = namesIn(read.params.metrics, METRICS).map((metric) => {
    // Matches engagementRate and bounceRate, whose fractions are multiplied by 100: 0.45 is
    // compared as 45 percent.
    const isRate = metric.endsWith('Rate')
    const of = (days: Days) => (METRICS[metric]?.of(sumsOf(visitsIn(read, days))) ?? 0) * (isRate ? 100 : 1)
    // TYPE_FLOAT is not in UNITS, so sessionsPerUser falls through to "ratio".
    const unit = isRate ? 'percent' : (UNITS[METRICS[metric]?.type ?? ''] ?? 'ratio')
    return [metric, { unit, name: ga4MetricUnit(metric), of }] as const
  })
  const changes = comparisonsOf(Object.fromEntries(figures), read.days, read.benchmark, 'EUR')
  // A single comparison is returned bare, without the wrapper. With none or several, the wrapper
  // is kept.
  const [pair, ...others] = Object.values(changes.comparisons ?? {})
  return pair && others.length === 0 ? pair : changes
}

function visitsIn(read: BoardRead, days: Days): ShopVisits[] {
  // Without a filter value every visit passes. A filter on an unknown dimension compares undefined
  // with the value and lets none through.
  const filter = controlOf(read.controls, 'filter')
  return shopLedger(read.state)
    .days(days, storesToRead(read))
    .flatMap(visitsOf)
    .filter((each) => !filter?.value || DIMENSIONS[filter.dimension]?.(each) === filter.value)
}

/** What Google's API answers for some days. Without visits it leaves the rows out. */
export function ga4ReportFor(read: BoardRead, days: Days) {
  // Unknown names are dropped here, so a misspelt one shortens the report instead of failing it.
  const dimensions = namesIn(read.params.dimensions, DIMENSIONS)
  const metrics = namesIn(read.params.metrics, METRICS)
  // The key is a JSON list, so values that contain a comma or a space can't run together, and it
  // can be parsed back below. Without dimensions every key is "[]", which gives one row of totals.
  const groups = grouped(visitsIn(read, days), (each) =>
    JSON.stringify(dimensions.map((name) => DIMENSIONS[name]?.(each))),
  )
  const rows = [...groups].map(([key, of]) => {
    const sums = sumsOf(of)
    const dims: string[] = JSON.parse(key)
    return { dims, values: metrics.map((name) => METRICS[name]?.of(sums) ?? 0) }
  })
  const order = isRecord(read.params.order_by) ? read.params.order_by : {}
  const sign = order.desc === true ? -1 : 1
  // indexOf gives -1 if the order names no metric, or one that was not asked for, and the sort
  // then moves on to the next rule.
  const metric = metrics.indexOf(String(order.metric))
  const dimension = dimensions.indexOf(String(order.dimension))
  const isOverTime = dimensions[0] === 'date' || dimensions[0] === 'yearMonth' || dimensions[0] === 'isoYearIsoWeek'
  // An ordering by metric goes before one by dimension, and the default applies only if neither is
  // found.
  rows.sort((a, b) => {
    if (metric >= 0) return sign * ((a.values[metric] ?? 0) - (b.values[metric] ?? 0))
    if (dimension >= 0) return sign * (a.dims[dimension] ?? '').localeCompare(b.dims[dimension] ?? '')
    // Dates, months and weeks are digits of fixed width, so comparing them as text puts them in
    // order of time. Other reports show the largest first metric at the top.
    return isOverTime ? a.dims.join().localeCompare(b.dims.join()) : (b.values[0] ?? 0) - (a.values[0] ?? 0)
  })
  // The limit is applied after sorting, and `rowCount` still tells the number of rows before the
  // cut.
  const limit = typeof read.params.limit === 'number' ? read.params.limit : rows.length
  return {
    dimensionHeaders: dimensions.map((name) => ({ name })),
    metricHeaders: metrics.map((name) => ({ name, type: METRICS[name]?.type })),
    ...(rows.length > 0 && {
      rows: rows.slice(0, limit).map(({ dims, values }) => ({
        dimensionValues: dims.map((value) => ({ value })),
        metricValues: values.map((value) => ({ value: String(value) })),
      })),
      rowCount: rows.length,
    }),
    metadata: { currencyCode: 'EUR', timeZone: 'UTC' },
  }
}

/**
 * Keeps the order and any repeats of the asked names, which the headers and values share. Anything
 * but a list gives no names.
 */
function namesIn(asked: unknown, known: Readonly<Record<string, unknown>>): string[] {
  const names: readonly unknown[] = Array.isArray(asked) ? asked : []
  // Object.hasOwn shuts out inherited names such as "toString", which a plain lookup would find.
  return names.filter((name): name is string => typeof name === 'string' && Object.hasOwn(known, name))
}

/**
 * Adds up only what can be added across visits, and leaves rates and users to METRICS. Without
 * visits each sum is 0.
 */
function sumsOf(visits: readonly ShopVisits[]) {
  const sum = (key: 'sessions' | 'engagedSessions' | 'addToCarts' | 'checkouts' | 'purchases' | 'revenueCents') =>
    visits.reduce((all, each) => all + each[key], 0)
  return {
    sessions: sum('sessions'),
    engagedSessions: sum('engagedSessions'),
    addToCarts: sum('addToCarts'),
    checkouts: sum('checkouts'),
    purchases: sum('purchases'),
    revenueCents: sum('revenueCents'),
  }
}
