/*
 * Supplies two pages of finished widgets with fixed figures. Each `read` ignores the state and the
 * caller and binds no source, so numbers arrive with their display text already made. Small
 * helpers pair values with week labels and fill in the fields that trends and categories share.
 * Totals on the cards are typed by hand, so changing a list of figures means changing the cards
 * that sum it up.
 */
import type { DashboardWidget } from '../../../../src/bridge/dashboards/dashboards'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'

/**
 * Labels are matched to figures by index, so each list drawn through `points` needs as many values
 * as there are weeks here.
 */
const WEEKS = ['2 Mar', '9 Mar', '16 Mar', '23 Mar', '30 Mar', '6 Apr', '13 Apr', '20 Apr']
/**
 * Adds up to 32, the figure typed on the card "Surveys done".
 */
const SURVEYS = [3, 4, 2, 5, 4, 6, 3, 5]
/**
 * Has ten entries against eight weeks. The null stands for a week without a figure, which is
 * different from a week with zero surveys.
 */
const SURVEYS_LAST_YEAR = [2, 3, 3, null, 4, 4, 5, 3, 4, 2]
/**
 * Adds up to 1,559, the figure typed on the card "Hours on site".
 */
const HOURS = [182, 196, 171, 204, 199, 212, 188, 207]
/** In euros, so that the axis shows money. */
const RESULT = [4200, 3100, -1800, 5200, 2600, 6100, -700, 3900]

/**
 * Keeps the number for drawing and the text for reading. The third result becomes the label "16
 * Mar", the value -1800 and the display "-€1,800". A value beyond the last week would get an empty
 * label.
 */
const points = (values: readonly number[], display: (value: number) => string) =>
  values.map((value, index) => ({ label: WEEKS[index] ?? '', value, display: display(value) }))
/**
 * The locale is fixed, so the text doesn't depend on the machine: 1559 gives "1,559".
 */
const plain = (value: number) => value.toLocaleString('en-US')
/**
 * Whole euros, without cents: 4200 gives "€4,200".
 */
const euros = (value: number) =>
  value.toLocaleString('en-US', { style: 'currency', currency: 'EUR', maximumFractionDigits: 0 })

type Trend = Extract<DashboardWidget, { kind: 'trend' }>
/**
 * What is given is spread last, so a trend can replace the defaults, as "Surveys" does with its
 * comparison and notes.
 */
const trend = (given: Pick<Trend, 'id' | 'title' | 'points' | 'style'> & Partial<Trend>): Trend => ({
  kind: 'trend',
  comparison: null,
  empty: null,
  notes: [],
  ...given,
})
/**
 * Adds up to 23, which is also typed as "Rooms measured" and as the table's `totalRows`. The kinds
 * stand from most to fewest rooms, so cutting the list short keeps the largest.
 */
const ROOMS = [
  { label: 'Concert halls', value: 9, display: '9' },
  { label: 'Schools', value: 6, display: '6' },
  { label: 'Offices', value: 5, display: '5' },
  { label: 'Hospitals', value: 3, display: '3' },
]
/**
 * `omitted` counts kinds, not rooms: with `shown` at 3, "Hospitals" is left out and `omitted` is
 * 1, though it stands for three rooms. Without `shown`, all four appear and `omitted` is 0.
 */
const categories = (id: string, title: string, style: string, shown = ROOMS.length): DashboardWidget => ({
  ...{ id, title, style },
  kind: 'categories',
  items: ROOMS.slice(0, shown),
  omitted: ROOMS.length - shown,
  empty: null,
})

/** Every kind and style of widget. */
export const BOARD: Board = {
  name: 'Weekly figures',
  owner: PEOPLE.maren,
  sharedWith: [PEOPLE.priya],
  copyForClient: true,
  pages: [
    {
      name: 'Surveys',
      // Last year's points carry no labels of their own. The null among them needs its own branch,
      // since formatting it as a number would throw. "Night measurements" has no points at all and
      // so shows a trend without data.
      read: () => ({
        rows: [
          {
            widgets: [
              { id: 'done', kind: 'metric', title: 'Surveys done', figure: '32', note: 'in eight weeks' },
              { id: 'hours', kind: 'metric', title: 'Hours on site', figure: '1,559', note: null },
              { id: 'rooms', kind: 'metric', title: 'Rooms measured', figure: '23', note: 'in 11 buildings' },
              { id: 'sales', kind: 'unavailable', title: 'Panels sold', reason: 'web_only' },
            ],
          },
          { widgets: [{ id: 'weeks', kind: 'heading', title: 'Week by week', caption: 'Weeks begin on Monday' }] },
          {
            widgets: [
              trend({
                id: 'surveys',
                title: 'Surveys',
                style: 'bars',
                points: points(SURVEYS, plain),
                comparison: {
                  label: 'Last year',
                  currentLabel: 'This year',
                  points: SURVEYS_LAST_YEAR.map((value) => ({ value, display: value === null ? null : plain(value) })),
                },
                notes: ['The studio was closed in the fourth week of last year.'],
              }),
              trend({ id: 'hours-by-week', title: 'Hours on site', style: 'area', points: points(HOURS, plain) }),
            ],
          },
          {
            widgets: [
              trend({
                id: 'result',
                title: 'Result',
                style: 'line',
                scale: 'money',
                currency: 'EUR',
                points: points(RESULT, euros),
              }),
              trend({ id: 'noise', title: 'Night measurements', style: 'line', points: [] }),
            ],
          },
        ],
      }),
    },
    {
      name: 'Rooms',
      // The bar chart is cut to three kinds, while the ring and the pie get all four. The table
      // holds three rows and states 23 in all, so it stands for a shortened list. The last widget
      // has neither a title nor figures, just a reason.
      read: () => ({
        rows: [
          {
            widgets: [
              categories('bars', 'Rooms by kind', 'bar', 3),
              categories('donut', 'As a ring', 'donut'),
              categories('pie', 'As a pie', 'pie'),
            ],
          },
          {
            widgets: [
              {
                id: 'table',
                kind: 'table',
                title: 'Longest reverberation',
                columns: [
                  { label: 'Room', numeric: false },
                  { label: 'Building', numeric: false },
                  { label: 'Volume', numeric: true },
                  { label: 'Time', numeric: true },
                ],
                rows: [
                  ['Main hall', 'Harbour Hall', '14,200 m³', '2.1 s'],
                  ['Practice room 4', 'Ostrava Conservatory', '62 m³', '1.4 s'],
                  ['Reading room', 'Kiyose Library', '1,850 m³', '1.2 s'],
                ],
                totalRows: 23,
              },
            ],
          },
          {
            widgets: [
              {
                id: 'text',
                kind: 'text',
                text: 'Times are measured **without an audience**, as our survey guide asks.',
              },
              { id: 'failed', kind: 'unavailable', title: null, reason: 'failed' },
            ],
          },
        ],
      }),
    },
  ],
}
