/*
 * Builds the five slides of the sample deck once, when the module loads. Most numbers are printed
 * from the first shop report by way of printedFigure, and the small helpers place them and derive
 * the ids of texts and figures. Because the slides are built at load, the results, the helpers
 * that are constants and the table texts must stand above SAMPLE_DECK. The earlier edits and
 * decisions at the end refer back to the same ids and printed texts, so a renamed id has to be
 * changed there too.
 */
import type { NonFillableRecourse } from '../../layers/non-fillable-notes'
import { printMetric } from '../../registry/print-metric'
import type { DeckBrief } from '../../resolver/label-records'
import type { RowDisposition } from '../../review/session/review-proposal'
import { SHOP_RESULTS } from '../shop-results'

// One report deck about a month of the web shop. Its pictures, texts, finds and targets all come from this record.

/** Lengths are units of a slide of 960 by 540. */
export const SLIDE_SIZE = { width: 960, height: 540 }
/**
 * Handed to the text edit layer as the presentation's id.
 */
export const DECK_ID = 'tidewell-march'
export const DECK_BRIEF: DeckBrief = { client: 'Tidewell', period: 'March 2026' }

/** A figure within a text, in the text's order. */
export interface DeckFigure {
  /**
   * Registrations and decisions by spot are keyed by this id, so it must be unique in the whole
   * deck, not just in its text.
   */
  readonly id: string
  /**
   * The exact characters as they stand in the text. Different figures may share it, which is why
   * some decisions are kept by spot.
   */
  readonly find: string
  /** What the slide calls it. */
  readonly label: string
  /**
   * Set for the table's cells only.
   */
  readonly columnHeader?: string
  /** The generation overlooked it. */
  readonly isMissed?: true
  readonly lockedReason?: string
  /** The field that filled it in the last report. */
  readonly registeredToken?: string
}

export interface DeckText {
  /**
   * Edits are stored under this id. In tiles and table cells it is the figure's id with '-text'
   * added, so the two must not be mixed up.
   */
  readonly id: string
  readonly x: number
  readonly y: number
  readonly size: number
  readonly isStrong?: true
  readonly text: string
  /**
   * Order matters: a target outside the table is located by its figure's index in this list.
   */
  readonly figures: readonly DeckFigure[]
  /**
   * Present on the table's number cells only. It makes a target carry a cell location instead of a
   * figure index.
   */
  readonly cell?: { readonly rowIndex: number; readonly columnIndex: number }
}

export interface DeckImage {
  readonly id: string
  readonly recourse: NonFillableRecourse
  /** Without it, the deck doesn't say where it is. */
  readonly place?: { readonly x: number; readonly y: number; readonly width: number; readonly height: number }
}

export interface DeckSlide {
  readonly id: string
  readonly isDark?: true
  readonly texts: readonly DeckText[]
  readonly images: readonly DeckImage[]
}

/**
 * The first report is the one for all stores. Without any report the map is empty and each printed
 * figure becomes a dash.
 */
const MARCH = SHOP_RESULTS[0]?.results ?? new Map()

/** As the workspace's data give it, or undefined. */
export function printedFigure(token: string): string | undefined {
  const result = MARCH.get(token)
  // A result with any other source counts as not available, just like a token that isn't in the
  // map.
  return result?.source === 'computed' ? printMetric(result) : undefined
}

/**
 * Text and find both come through here, so a metric without a value puts the same dash in both,
 * and the find still occurs in its text.
 */
const printed = (token: string) => printedFigure(token) ?? '—'

/**
 * Texts without figures, such as headings, get an empty list rather than undefined, so callers can
 * map over it directly.
 */
function line(id: string, x: number, y: number, size: number, text: string, figures: readonly DeckFigure[] = []) {
  return { id, x, y, size, text, figures }
}
function title(id: string, text: string): DeckText {
  return { ...line(id, 48, 36, 34, text), isStrong: true }
}
/** A large figure under its name. */
function tile(id: string, x: number, y: number, label: string, find: string, more: Partial<DeckFigure> = {}) {
  // Extra fields are spread last, so they could also replace the id, find or label.
  const figure = { id, find, label, ...more }
  return [
    line(`${id}-label`, x, y, 18, label),
    { ...line(`${id}-text`, x, y + 26, 40, find, [figure]), isStrong: true },
  ]
}

/**
 * The second entry is the metric's token. The February column adds '_prior_period' to it, so both
 * names must exist in the results or the cell shows a dash.
 */
const TABLE_ROWS = [
  ['Sessions', 'sessions'],
  ['Add to carts', 'add_to_carts'],
  ['Reached checkouts', 'reached_checkouts'],
  ['Clicks', 'gsc_clicks'],
] as const
/**
 * Each row gives three texts: its name, the March value and the February value.
 */
const TABLE_TEXTS = TABLE_ROWS.flatMap(([label, token], row): readonly DeckText[] => {
  // Rows lie 56 units apart, at 166, 222, 278 and 334, below the column headings at 116.
  const y = 166 + row * 56
  const cell = (columnIndex: number, x: number, find: string, figure: Partial<DeckFigure>): DeckText => {
    // For example 'sessions-2' for the February cell of the sessions, in the text
    // 'sessions-2-text'.
    const id = `${token}-${columnIndex}`
    // Row 0 is left to the headings and column 0 to the row names, so the first number cell is row
    // 1, column 1.
    return {
      ...line(`${id}-text`, x, y, 22, find, [{ id, find, label, ...figure }]),
      cell: { rowIndex: row + 1, columnIndex },
    }
  }
  // The x positions 420 and 660 repeat those of the headings on the website slide and must move
  // with them. The February label is overridden, so that the two cells of a row can be told apart.
  return [
    line(`${token}-row`, 48, y, 22, label),
    cell(1, 420, printed(token), { columnHeader: 'March 2026' }),
    cell(2, 660, printed(`${token}_prior_period`), { columnHeader: 'February', label: `${label} last month` }),
  ]
})

/**
 * A slide's position in this list is its slideIndex. Wholesale revenue and the change on the month
 * before are written by hand and don't follow the shop's data. The −4.8% agrees with it for now:
 * 151,433.95 / 159,061.85 − 1 is about −0.048.
 */
export const SAMPLE_DECK: readonly DeckSlide[] = [
  {
    id: 'cover',
    isDark: true,
    texts: [
      title('cover-title', 'Monthly report'),
      line('cover-client', 48, 84, 22, 'Tidewell, March 2026'),
      ...tile('cover-revenue', 48, 250, 'Gross revenue', printed('gross_revenue')),
      ...tile('cover-share', 520, 250, 'New customers', printed('new_revenue_share')),
      line('cover-footer', 48, 486, 16, '© 2026 Tidewell', [
        {
          id: 'cover-year',
          find: '2026',
          label: 'Year',
          lockedReason: 'This text belongs to the slide’s layout, which a report can’t change.',
        },
      ]),
    ],
    images: [],
  },
  {
    id: 'sales',
    texts: [
      title('sales-title', 'Sales'),
      ...tile('sales-orders', 48, 120, 'Orders', printed('orders')),
      ...tile('sales-aov', 360, 120, 'Average order value', printed('average_order_value')),
      ...tile('sales-conversion', 680, 120, 'Conversion rate', printed('conversion_rate')),
      ...tile('sales-wholesale', 48, 270, 'Wholesale revenue', '$18,400.00'),
      ...tile('sales-change', 360, 270, 'Change on the month before', '−4.8%'),
      line('sales-new', 48, 440, 20, `New customers’ revenue was ${printed('new_customers_revenue')}.`, [
        {
          id: 'sales-new-revenue',
          find: printed('new_customers_revenue'),
          label: 'New customers’ revenue',
          isMissed: true,
        },
      ]),
    ],
    images: [],
  },
  {
    id: 'website',
    texts: [
      title('website-title', 'Website'),
      line('website-march', 420, 116, 18, 'March 2026'),
      line('website-february', 660, 116, 18, 'February'),
      ...TABLE_TEXTS,
      line(
        'website-visits',
        48,
        440,
        20,
        `Direct ${printed('shopify_direct_visits')}, social ${printed('shopify_social_visits')}`,
        [
          { id: 'visits-direct', find: printed('shopify_direct_visits'), label: 'Direct visits', isMissed: true },
          { id: 'visits-social', find: printed('shopify_social_visits'), label: 'Social visits', isMissed: true },
        ],
      ),
    ],
    images: [],
  },
  {
    id: 'email',
    texts: [
      title('email-title', 'Email'),
      ...tile('email-revenue', 48, 110, 'Email revenue', printed('klaviyo_email_revenue')),
      ...tile('email-open', 360, 110, 'Open rate', printed('klaviyo_open_rate'), {
        registeredToken: 'klaviyo_open_rate',
      }),
      ...tile('email-click', 48, 210, 'Click rate', printed('klaviyo_click_rate'), {
        registeredToken: 'klaviyo_click_rate',
      }),
      ...tile('email-ctr', 360, 210, 'CTR', printed('gsc_ctr')),
      line('email-story', 48, 330, 20, 'The spring sale brought many readers back.', [
        { id: 'email-summary', find: 'The spring sale brought many readers back.', label: 'Summary' },
      ]),
    ],
    images: [
      { id: 'email-chart', recourse: 'linked-chart', place: { x: 48, y: 380, width: 380, height: 130 } },
      { id: 'email-photo', recourse: 'pasted-picture', place: { x: 700, y: 300, width: 212, height: 200 } },
      { id: 'email-logo', recourse: 'pasted-picture' },
    ],
  },
  {
    id: 'summary',
    texts: [
      title('summary-title', 'In short'),
      line(
        'summary-line',
        48,
        140,
        24,
        `${printed('sessions')} sessions led to ${printed('orders')} orders from ${printed('unique_customers')} customers.`,
        [
          { id: 'summary-sessions', find: printed('sessions'), label: 'Sessions' },
          { id: 'summary-orders', find: printed('orders'), label: 'Orders' },
          { id: 'summary-customers', find: printed('unique_customers'), label: 'Unique customers' },
        ],
      ),
      line('summary-next', 48, 220, 20, 'Next month we look at the checkout.'),
      line('summary-vat', 48, 440, 18, 'Prices include 19% VAT.', [
        { id: 'summary-vat-rate', find: '19%', label: 'VAT' },
      ]),
      line('summary-page', 780, 486, 16, 'Page 5 of 5', [{ id: 'summary-page-number', find: '5 of 5', label: 'Page' }]),
    ],
    images: [],
  },
]

/** Somebody has typed over the field that stood there. */
export const EARLIER_EDITS = { 'email-click-text': { after: printed('klaviyo_click_rate') } }

/** What was decided in an earlier sitting: by find, or by spot where one find stands for different things. */
export const EARLIER_DECISIONS: {
  /**
   * Keyed by the printed text. Each find listed here belongs to just one figure of the deck, so
   * the text alone identifies it.
   */
  readonly byFind: Readonly<Record<string, RowDisposition>>
  /**
   * Keyed by find, then by figure id. The shop's data use the number of orders as the number of
   * unique customers too, so one printed number stands for orders in two places and for customers
   * in a third.
   */
  readonly spotsByFind: Readonly<Record<string, Readonly<Record<string, RowDisposition>>>>
} = {
  byFind: {
    'The spring sale brought many readers back.': { kind: 'human_input', token: 'summary_of_the_month' },
    '19%': { kind: 'literal' },
    '5 of 5': { kind: 'dismiss' },
  },
  spotsByFind: {
    [printed('orders')]: {
      'sales-orders': { kind: 'rebind', token: 'orders' },
      'summary-orders': { kind: 'rebind', token: 'orders' },
      'summary-customers': { kind: 'rebind', token: 'unique_customers' },
    },
  },
}
