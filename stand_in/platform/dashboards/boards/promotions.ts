/*
 * Builds a promotion tracker from a fixed list whose dates are offsets from today, so the statuses
 * stay the same on whichever day the board is read. The first page turns the state's clock into a
 * day, and `trackerOf` derives dates, statuses, colours and counts from it. `statusOf` is the one
 * place that decides a status, and the counts and the rows both use it. The second page shows a
 * tracker that is still being read.
 */
import { addDays } from '../../../../src/renderer/shared/dates/day-text'
import { shortUtcDay } from '../../../../src/renderer/shared/dates/utc-day'
import type { PromoBoard } from '../../../../src/web_parts/board/surface/promo-tracker/read-promo-tracker-draw'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

type Promotion = {
  readonly name: string
  readonly type: string
  /** Days from today. */
  readonly starts: number
  /**
   * Length in days, with the first day included: a start of 9 and a length of 10 cover days 9 to
   * 18.
   */
  readonly lasts: number
  readonly discount: string
  /**
   * Left out, it counts as confirmed, through the default in `statusOf`.
   */
  readonly isConfirmed?: boolean
}

/**
 * Between them these cover all four statuses: the first has ended, the next two are running, the
 * fourth is planned and the last is provisional. Changing an offset can take a status off the
 * board.
 */
const PROMOTIONS: readonly Promotion[] = [
  { name: 'Spring panels', type: 'Sale', starts: -24, lasts: 14, discount: '15%' },
  { name: 'Kit of the month', type: 'Bundle', starts: -6, lasts: 28, discount: '10%' },
  { name: 'Studios and schools', type: 'Code', starts: -2, lasts: 60, discount: '12%' },
  { name: 'Free samples', type: 'Gift', starts: 9, lasts: 10, discount: 'None' },
  { name: 'Summer sale', type: 'Sale', starts: 41, lasts: 14, discount: '20%', isConfirmed: false },
]

/**
 * The keys are the status names that `statusOf` may return, and their order here is the order of
 * the legend.
 */
const STATUSES = {
  Running: { tint: 'green', tooltip: null },
  Planned: { tint: 'blue', tooltip: null },
  Provisional: { tint: 'amber', tooltip: 'The dates aren’t confirmed yet.' },
  Ended: { tint: 'gray', tooltip: 'Its orders are counted until returns close, 30 days after the end.' },
} as const

/**
 * The check for confirmation comes first, so an unconfirmed promotion is provisional whatever its
 * dates.
 */
function statusOf({ starts, lasts, isConfirmed = true }: Promotion): keyof typeof STATUSES {
  if (!isConfirmed) return 'Provisional'
  if (starts > 0) return 'Planned'
  // The sum is the first day after the end. With a length of 14, a start of -13 gives 1 and today
  // is its last day, still running; a start of -14 gives 0 and it has ended.
  return starts + lasts > 0 ? 'Running' : 'Ended'
}

/**
 * The rows under `views` are written by hand, so the code shown as running must be kept in step
 * with `PROMOTIONS`.
 */
function trackerOf(today: string): PromoBoard {
  const dayOf = (offset: number) => shortUtcDay(addDays(today, offset)) ?? ''
  const running = PROMOTIONS.filter((promotion) => statusOf(promotion) === 'Running')
  return {
    header: `Tidewell’s web shop, ${dayOf(-30)} to ${dayOf(60)}`,
    provisionalCount: PROMOTIONS.filter((promotion) => statusOf(promotion) === 'Provisional').length,
    kind: 'live',
    kpis: [
      { id: 'all', label: 'Promotions', value: String(PROMOTIONS.length) },
      { id: 'running', label: 'Running now', value: String(running.length) },
    ],
    gmvByType: [],
    table: {
      columns: ['Promotion', 'Type', 'Starts', 'Ends', 'Discount', 'Status'].map((label) => ({
        key: label.toLowerCase(),
        label,
        type: 'text',
      })),
      rows: PROMOTIONS.map((promotion) => {
        const { name, type, starts, lasts, discount } = promotion
        const status = statusOf(promotion)
        const { tint, tooltip } = STATUSES[status]
        // The keys must equal the column labels in lower case, since that is how the columns get
        // theirs.
        const cells = {
          promotion: name,
          type,
          starts: dayOf(starts),
          ends: dayOf(starts + lasts - 1),
          discount,
          status,
        }
        // The name serves as the row's id, so two promotions must not share one.
        return {
          rowId: name,
          tint,
          cells: Object.entries(cells).map(([key, text]) => ({ key, text })),
          status,
          statusTooltip: tooltip,
        }
      }),
      tintColumn: 'Status',
      legend: Object.entries(STATUSES).map(([value, { tint }]) => ({ value, tint })),
    },
    views: [
      {
        id: 'codes',
        title: 'Codes in use',
        headers: ['Code', 'Promotion', 'Status'],
        rows: [['STUDIO12', 'Studios and schools', 'Running']],
        emptyText: 'No code is in use.',
        rowTooltips: ['Shared with studios and schools by email.'],
      },
      { id: 'clashes', title: 'Clashes', headers: [], rows: [], emptyText: 'No two sales overlap.', rowTooltips: [] },
    ],
  }
}

export const BOARD: Board = {
  name: 'Promotions',
  owner: PEOPLE.priya,
  sharedWith: 'everybody',
  pages: [
    {
      name: 'Tracker',
      // The first ten characters of the ISO text are the date in UTC, so the day changes at
      // midnight UTC and not at local midnight.
      read(state) {
        const board = trackerOf(new Date(state.now()).toISOString().slice(0, 10))
        return {
          kind: 'promo_tracker',
          promoTracker: { theme: 'ocean', brand: null, tracker: { state: 'ready', board } },
        }
      },
    },
    {
      name: 'Outlet',
      read() {
        const message = 'The outlet’s promotions are being read for the first time. This takes about an hour.'
        return {
          kind: 'promo_tracker',
          promoTracker: { theme: null, brand: null, tracker: { state: 'reading', message } },
        }
      },
    },
  ],
}
