/*
 * Validates the record collected for a report and turns it into the inputs of the metrics, in two
 * steps. The schema of the record refuses a bad period, source list or slice, but lets the Klaviyo
 * and QuickBooks readings through unchecked. oracleInputsOf then parses these two with schemas
 * that fall back to a value without figures, so a malformed reading doesn't cost the report its
 * other metrics. The remaining readings are passed on as they are.
 */
import { z } from 'zod'
import { isCalendarDate } from '../../board/series/weeks/calendar-days'
import type { KlaviyoReading, OracleInputs } from './oracle-inputs'

// What was collected for one report. The platform collects it; decks are computed from it.

const UNREADABLE = { ok: false, error: 'unreadable' } as const

/**
 * Days stay text. The period compares them with <=, which follows the calendar as long as the year
 * comes first and months and days are padded.
 */
const day = z.string().refine(isCalendarDate)
/**
 * An amount that comes as text is kept as text, not turned into a number.
 */
const amount = z.union([z.number(), z.string()]).nullable()
const figure = z.number().nullable()
/**
 * The unions below try this first, so an object with both a reason and figures is read as
 * unavailable and loses its figures.
 */
const unavailableMarker = z.object({ reason: z.string() })

const dailyRevenueRow = z.object({
  grossSales: amount,
  grossRevenue: amount,
  discounts: amount,
  orders: figure,
  currency: z.string(),
})

/**
 * Without a reason, figures that lack sessions or users make the whole record fail. The others may
 * be null or left out.
 */
const ga4Figures = z.object({
  sessions: z.number(),
  totalUsers: z.number(),
  engagedSessions: figure.optional(),
  addToCarts: figure.optional(),
  beginCheckouts: figure.optional(),
})

const searchFigures = z.object({ clicks: z.number(), impressions: z.number(), ctr: figure, avgPosition: figure })

/**
 * Each figure has to be there, if only as null, while the traffic types below may leave theirs
 * out.
 */
const shopifyAnalytics = z.object({
  sessions: figure,
  totalSales: figure,
  currency: z.string(),
  addToCartRate: figure,
  reachedCheckoutRate: figure,
  conversionRate: figure,
})

const trafficTypes = z.object({
  direct: figure.optional(),
  search: figure.optional(),
  social: figure.optional(),
  referral: figure.optional(),
})

const cohortAggregate = z.object({
  newCustomersRevenue: z.number(),
  returningCustomersRevenue: z.number(),
  currencies: z.string().array(),
  uniqueCustomers: z.number(),
  returningCustomers: z.number().optional(),
})

/**
 * The type parameter keeps the name literal, so each place of the tuple is typed with its one
 * source.
 */
function reportingSource<Source extends string>(source: Source) {
  return z.object({ source: z.literal(source), status: z.enum(['ready', 'missing', 'failed']) })
}

/**
 * Keys that a shape doesn't list are dropped without an error, so messaging accepts any object and
 * keeps nothing of it. A period of one day passes, as start may equal end.
 */
export const reportingInputsSchema = z.object({
  reportType: z.enum(['performance', 'cro', 'retention']),
  period: z.object({ start: day, end: day }).refine(({ start, end }) => start <= end),
  slices: z.object({
    commerce: z.object({
      dailyRevenue: dailyRevenueRow.array().optional(),
      shopifyAnalytics: shopifyAnalytics.optional(),
      trafficTypes: trafficTypes.optional(),
    }),
    acquisition: z.object({ ga4: z.union([unavailableMarker, ga4Figures]).optional() }),
    messaging: z.object({}),
    historical: z.object({}),
    strategist: z.object({}),
    organic: z.object({ gsc: z.union([unavailableMarker, searchFigures]).optional() }),
  }),
  // Readers find them by position: a new source goes to the end.
  sources: z.tuple([
    reportingSource('shopify'),
    reportingSource('ga4'),
    reportingSource('klaviyo'),
    reportingSource('historical'),
    reportingSource('strategist'),
    reportingSource('gsc'),
  ]),
  completeness: z.enum(['insufficient', 'partial', 'complete']),
  missingFields: z.string().array(),
  klaviyoOracle: z.unknown().optional(),
  cohortAggregate: cohortAggregate.optional(),
  quickbooksOracle: z.unknown().optional(),
})

export type ReportingInputs = z.infer<typeof reportingInputsSchema>

/**
 * A read that failed keeps its own error; UNREADABLE is for values of an unexpected form.
 */
const failedRead = z.object({ ok: z.literal(false), error: z.string() })

/**
 * Caught for each leg, so a malformed campaign leg leaves the flow leg its rows. Within a leg, one
 * bad row makes the whole leg unreadable.
 */
const klaviyoLeg = z
  .union([
    z.object({
      ok: z.literal(true),
      rows: z.object({ send_channel: z.string(), conversion_value: z.unknown() }).array(),
    }),
    failedRead,
  ])
  .catch(UNREADABLE)

/**
 * Optional comes before the catch: a slice that is absent stays undefined, and only one of another
 * form becomes UNREADABLE.
 */
const engagementSlice = z
  .union([
    z.object({
      ok: z.literal(true),
      delivered: figure,
      opensUnique: figure,
      clicksUnique: figure,
      unsubscribeUniques: figure,
      conversionValue: figure,
    }),
    failedRead,
  ])
  .optional()
  .catch(UNREADABLE)

/**
 * A missing leg is caught as well, so {} gives two unreadable legs.
 */
const klaviyoLegs = z.object({ campaignLeg: klaviyoLeg, flowLeg: klaviyoLeg })

/**
 * The parts catch their own errors, so the last fallback serves a reading that is no object, or
 * whose current or prior is none. The text "soon" becomes two unreadable legs without engagement.
 */
const klaviyoReading: z.ZodType<KlaviyoReading> = z
  .object({
    current: klaviyoLegs,
    prior: klaviyoLegs.optional(),
    engagement: engagementSlice,
    campaignEngagement: engagementSlice,
    flowEngagement: engagementSlice,
    campaignsSent: z
      .union([z.object({ ok: z.literal(true), count: z.number() }), failedRead])
      .optional()
      .catch(UNREADABLE),
  })
  .catch({ current: { campaignLeg: UNREADABLE, flowLeg: UNREADABLE } })

/** A statement that can't be read has no figures. */
const quickbooksReading = z
  .union([unavailableMarker, z.object({ netIncome: figure.optional(), income: figure.optional() })])
  .catch({})

/** What the metrics are computed from. A reading that wasn't collected stays absent. */
export function oracleInputsOf({
  slices,
  klaviyoOracle,
  cohortAggregate: shopifyOrders,
  quickbooksOracle,
}: ReportingInputs): OracleInputs {
  const { dailyRevenue, shopifyAnalytics, trafficTypes } = slices.commerce
  // Undefined is tested before parsing because both schemas would catch it, and a reading that
  // wasn't collected would look like one without figures. Null is parsed, and falls back.
  return {
    shopifyDailyRevenue: dailyRevenue,
    shopifyOrders,
    shopifyAnalytics,
    shopifyTrafficTypes: trafficTypes,
    ga4: slices.acquisition.ga4,
    gsc: slices.organic.gsc,
    klaviyo: klaviyoOracle === undefined ? undefined : klaviyoReading.parse(klaviyoOracle),
    quickbooks: quickbooksOracle === undefined ? undefined : quickbooksReading.parse(quickbooksOracle),
  }
}
