/*
 * Draws gallery cards from fixed payloads, most of them incomplete on purpose. Lists of cases go
 * through one function that wraps each in a card of fitting width; funnels, findings and marks are
 * handed to their views directly. Many payloads are spread from a few base objects, so a change to
 * a base changes every case built on it.
 */
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { connectorIconPath } from '../charts/presentation'
import {
  ChatCardFlatProvider,
  ChatCardWidthProvider,
  ShopifyCroPresentationProvider,
} from '../contract/card-surroundings'
import type { DataViewKind } from '../contract/chart-fallback'
import { KLAVIYO_REVENUE_SETUP_KEY } from '../data/klaviyo/klaviyo-revenue'
import {
  QUICKBOOKS_AR_TOTAL_MISSING,
  QUICKBOOKS_LINE_MISSING_PREFIX,
  QUICKBOOKS_REPORT_UNREADABLE,
} from '../data/quickbooks-reasons'
import { TIKTOK_ADS_GMV_MAX_STATE_SENTENCES } from '../data/tiktok/tiktok-ads-gmv-max'
import { TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES } from '../data/tiktok/tiktok-shop-copy'
import { DataView as CardView } from './data-view'
import { FindingsView } from './findings/findings-view'
import { FunnelChartView } from './findings/funnel-chart-view'
import { ConnectorMark } from './marks/connector-mark'

/** What the local platform's boards never show: missing tools, missing figures, failed reads. */

type Case = readonly [title: string, source: string, data: unknown, kind?: DataViewKind]

export const TITLE = 'Cards of connected tools'

/**
 * The specimens follow the order of the keys in `CASES`. The short cases are drawn by the same
 * function as the others, and only the providers around them differ.
 */
export function Section() {
  return (
    <>
      {Object.entries(CASES).map(([title, cases]) => (
        <Specimen key={title} title={title}>
          {cases.map(drawCase)}
        </Specimen>
      ))}
      <Specimen title="Under a section’s heading, with store analytics in short">
        <ChatCardFlatProvider value>
          <ShopifyCroPresentationProvider value>{CONCISE.map(drawCase)}</ShopifyCroPresentationProvider>
        </ChatCardFlatProvider>
      </Specimen>
      <Specimen title="Funnels, findings, marks">
        {FUNNELS.map(([title, steps, row]) => (
          <div key={title} className="w-80">
            <FunnelChartView
              {...{ title, steps }}
              source="shopify.analytics"
              data={{ ...ANALYTICS, rows: row ? [{ period: '2026-03-02', ...row }] : [] }}
              fallback={null}
            />
          </div>
        ))}
        <FindingsView data={{ findings: FINDINGS }} limit={4} />
        <FindingsView title="Nothing found" data={null} />
        {(['xs', 'sm'] as const).map((size) => (
          <div key={size} className="flex items-center gap-2">
            {[connectorIconPath('tiktok'), connectorIconPath('github'), null].map((iconPath) => (
              <ConnectorMark key={iconPath} {...{ iconPath, size }} />
            ))}
            <ConnectorMark iconPath={connectorIconPath('tiktok')} size={size} dimmed />
            <ConnectorMark iconPath={connectorIconPath('notion')} size={size} variant="bare" />
          </div>
        ))}
      </Specimen>
    </>
  )
}

/**
 * A case without a kind is a metric and gets a narrow box; any other kind takes the full width.
 * The title is also the React key, so it must be unique within its list.
 */
function drawCase([title, source, data, kind = 'metric']: Case) {
  return (
    <div key={title} className={kind === 'metric' ? 'w-72' : 'w-full'}>
      <ChatCardWidthProvider value>
        <CardView {...{ title, source, data, kind }} />
      </ChatCardWidthProvider>
    </div>
  )
}

/**
 * A readable payload with gaps at several levels: no total of money or customers, days without
 * amounts, and a channel without one. The other full shop cases spread it and change only what
 * they are about.
 */
const SHOP = {
  ...{ source: 'tiktok_shop.performance', state: 'ok', currency: 'USD', provisional: true },
  totals: { gmv: null, orders: 12, itemsSold: 15, customers: null },
  daily: ['12.50', null, '8.00', null, null].map((gmv, day) => {
    // `day` counts from 0, so the dates run from 2026-03-01 to 2026-03-05; the fixed 0 in the text
    // holds for nine days at most. The last two days have neither orders nor money, so they count
    // as not ready. The second has 3 orders but no amount, which is the other kind of gap.
    return { date: `2026-03-0${day + 1}`, gmv, orders: day > 2 ? null : 3 }
  }),
  channels: [
    { id: 'creator', label: 'Creator', gmv: '12.50', parts: [{ id: 'video', label: 'Video', gmv: '12.50' }] },
    { id: 'shop_tab', label: 'Shop tab', gmv: null },
  ],
  contentTypes: [{ id: 'video', label: 'Video', gmv: '0.00' }],
}
/**
 * The requested name isn't among the available ones. Both cases about choosing a shop use this
 * object, and only their state differs.
 */
const SHOP_CHOICE = { scope: 'client', availableShopNames: ['Panels', 'Kits'], requestedShopName: 'Rugs' }

/**
 * Each case of the books spreads this and adds its own reason, so the report stays the same
 * throughout.
 */
const BOOKS = { source: 'quickbooks.report', report: 'profit_and_loss' }
/**
 * Columns and cells belong together by position: the second column is the total, so 'Total Income'
 * is 1204.50. No column stands for a month, which fits the one case that uses it.
 */
const PERIOD_REPORT = {
  Columns: { Column: [{ ColTitle: '' }, { ColTitle: 'Total' }] },
  Rows: { Row: [{ ColData: [{ value: 'Total Income' }, { value: '1204.50' }] }] },
}

/**
 * Used as it is for someone who may connect the tool, and with `may_connect: false` for someone
 * who may not.
 */
const KLAVIYO_SETUP = {
  state: 'not_connected',
  line: 'Klaviyo isn’t connected.',
  href: '/settings',
  label: 'Connect it',
}
/**
 * One client for each status, with the status as its name, so a row of the table shows which case
 * it is. Only 'ok' gets figures; spreading `false` adds nothing to the others.
 */
const KLAVIYO_CLIENTS = ['ok', 'busy', 'unavailable', 'unsupported', 'no_permission', 'empty', 'no_access'].map(
  (status) => ({
    clientId: status,
    name: status,
    status,
    ...(status === 'ok' && { klaviyoRevenue: 12, ownedPct: 37.25 }),
  }),
)

/**
 * Holds no rows, so each use has to add its own. The range is a single week, to match the grain.
 */
const ANALYTICS = {
  ...{ source: 'shopify.analytics', grain: 'week', since: '2026-03-02', until: '2026-03-08' },
  measures: ['sessions', 'added_to_cart', 'reached_checkout', 'conversion_rate'],
}
/**
 * The comparison succeeded but came back without rows, which is not the same as a failed one. The
 * row also lacks two of the measures that the base lists.
 */
const LAST_YEAR = {
  ...{ ...ANALYTICS, rate_unit: 'unknown' },
  rows: [{ period: '2026-03-02', sessions: 120, conversion_rate: 2 }],
  compare: { ok: true, rows: [] },
}

/**
 * Title, steps, and the one row of data. Undefined steps leave the choice to the view, and a null
 * row becomes an empty list of periods. In the first case the second step is larger than the
 * first, 50 after 40, and the third has no value; in 'Zeros' any share would be 0 over 0.
 */
const FUNNELS: readonly (readonly [string, readonly string[] | undefined, object | null])[] = [
  ['A step that grows', ['sessions', 'added_to_cart', 'reached_checkout'], { sessions: 40, added_to_cart: 50 }],
  ['A step that wasn’t read', undefined, { sessions: 40 }],
  ['A step twice', ['sessions', 'sessions'], { sessions: 40 }],
  ['Zeros', ['sessions', 'added_to_cart'], { sessions: 0, added_to_cart: 0 }],
  ['No periods', ['sessions', 'added_to_cart'], null],
]

/**
 * Five entries for a limit of 4. The third has no severity, the fourth is plain text instead of an
 * object, and the last has only an id.
 */
const FINDINGS = [
  { id: '1', severity: 'critical', title: 'Sundial Hotels is 42 days overdue' },
  { id: '2', severity: 'warning', title: 'Samuel works more than agreed' },
  { id: '3', title: 'Kiyose Library has been quiet' },
  'damaged',
  { id: '5' },
]

/**
 * Drawn inside the providers for flat cards and short analytics. The pairs set a card with figures
 * against an empty one; the only day under 'Sales' has no fields at all.
 */
const CONCISE: readonly Case[] = [
  ['Sales', 'shopify.orders', { totals: { grossRevenue: 1234.56, orderCount: 12 }, currency: 'USD', days: [{}] }],
  ['Nothing sold', 'shopify.orders', { totals: { grossRevenue: 0, orderCount: 0 }, days: [] }],
  ['Visits', 'shopify.analytics', LAST_YEAR],
  ['No analytics', 'shopify.analytics', { ...ANALYTICS, rows: [] }],
]

const CASES: Readonly<Record<string, readonly Case[]>> = {
  'TikTok Ads': Object.keys(TIKTOK_ADS_GMV_MAX_STATE_SENTENCES).map((state) => {
    // The states come from the table of sentences, so a state added there gets its card here
    // without further work.
    return [state, 'tiktok_ads.gmv_max', { source: 'tiktok_ads.gmv_max', state }]
  }),
  'TikTok Shop': [
    ['Missing days and amounts', SHOP.source, SHOP, 'table'],
    ['Nothing is ready, in a sample', SHOP.source, { ...SHOP, totals: null, sample: true, channels: [] }, 'table'],
    [
      'Another time zone',
      SHOP.source,
      { ...SHOP, timeZoneNotice: 'TikTok gives this shop no figures by day.' },
      'table',
    ],
    ['Which shop?', SHOP.source, { source: SHOP.source, state: 'shop_required', shopChoice: SHOP_CHOICE }],
    ['No such shop', SHOP.source, { source: SHOP.source, state: 'unknown_shop', shopChoice: SHOP_CHOICE }],
    ...Object.keys(TIKTOK_SHOP_PERFORMANCE_STATE_SENTENCES).map((state): Case => {
      // The annotation keeps the returned array a tuple that fits the list it is spread into.
      return [state, SHOP.source, { source: SHOP.source, state }]
    }),
  ],
  'The books': [
    ['No report', BOOKS.source, { ...BOOKS, value: null, reason: QUICKBOOKS_REPORT_UNREADABLE }],
    ['No receivables', BOOKS.source, { ...BOOKS, value: null, reason: QUICKBOOKS_AR_TOTAL_MISSING }],
    ['No such line', BOOKS.source, { ...BOOKS, value: null, reason: `${QUICKBOOKS_LINE_MISSING_PREFIX}gross_profit` }],
    ...['monthly_columns_missing', 'pnl_sections_missing', 'report_unreadable'].map((reason, index): Case => {
      // Goes by position: only the first reason comes with a report, so the order of the list
      // above matters.
      const reportData = index === 0 ? PERIOD_REPORT : null
      return [reason, BOOKS.source, { ...BOOKS, monthly: 'unavailable', reason, reportData }, 'trend']
    }),
    ...['burn_unavailable', 'cash_unavailable', 'margin_unavailable', null].map((reason): Case => {
      // The template turns the last reason, null, into the title 'null', since a title must be
      // text. That case has neither a value nor a reason for its absence.
      return [`${reason}`, 'financial.intelligence', { metric: 'runway', value: null, reason }]
    }),
  ],
  Klaviyo: [
    ['Not connected', 'klaviyo.revenue', { [KLAVIYO_REVENUE_SETUP_KEY]: KLAVIYO_SETUP }],
    ['Not for you', 'klaviyo.revenue', { [KLAVIYO_REVENUE_SETUP_KEY]: { ...KLAVIYO_SETUP, may_connect: false } }],
    ['No access', 'klaviyo.revenue', { status: 'no_access' }],
    ['Clients', 'klaviyo.revenue', { clients: KLAVIYO_CLIENTS }, 'table'],
    [
      'Text messages',
      'klaviyo.performance',
      {
        ...{ source: 'klaviyo.performance', view: 'campaigns', channel: 'sms', complete: false },
        ...{ partial_reason: 'budget', results: [{ name: 'Spring', recipients: 40, opens_unique: 3 }] },
      },
      'table',
    ],
  ],
  'Predictions, clients, people': [
    ['Churn', 'predictive.churn_risk', { confidence: 'unavailable' }],
    ['Capacity', 'predictive.capacity_risk', { confidence: 'unavailable', unavailableMessage: 'Connect Harvest.' }],
    ['No hours', 'predictive.capacity_risk', { confidence: 'full' }],
    ['Revenue', 'predictive.revenue_risk', { confidence: 'full', signal: 'doomed' }],
    ['No clients', 'agency.clients', { clients: [] }, 'table'],
    [
      'Some are hidden',
      'agency.client_rollup',
      {
        metric: 'count',
        value: 3,
        rows: [],
        countLabel: '3 active',
        hiddenPrivateNote: '2 private clients aren’t counted.',
      },
    ],
    ['Nobody logged time', 'harvest.capacity', { rows: [] }, 'table'],
    [
      'Work that nobody matched',
      'workload.distribution',
      {
        ...{ groupBy: 'team', rows: [], totals: {}, basis: [], confidence: 'partial', value: null },
        missing: { connector: 'asana', message: 'Asana isn’t connected, so tasks aren’t counted.' },
        unmatched: { harvestPeople: 2, asanaPeople: 1, hoursLogged: 5 },
        window: { days: 5 },
      },
    ],
  ],
  'Sources without a view, and payloads that can’t be read': [
    ['Issues', 'linear.issues', { rows: [{ id: 1 }] }],
    ['No issues', 'linear.issues', { rows: [] }, 'table'],
    ['Another source’s payload', 'hubspot.pipeline', { source: 'stripe.charges' }],
    ['Last year is missing', 'shopify.analytics', LAST_YEAR, 'table'],
    [
      'A row without its value',
      'hubspot.pipeline',
      { source: 'hubspot.pipeline', rows: [{ group: 'Proposal', deal_count: 3 }] },
      'table',
    ],
    [
      'Low confidence',
      'hubspot.sales_forecast',
      {
        source: 'hubspot.sales_forecast',
        low_confidence: true,
        confidence_note: 'Half of the deals have no close date.',
      },
      'table',
    ],
  ],
}
