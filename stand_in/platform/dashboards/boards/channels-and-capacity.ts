/*
 * Draws one page that mixes cards fed by sources with cards whose text or failure is written here.
 * `CARDS` gives the cards and their order, `SURFACE` adds the sources, the form's values and the
 * attribution control, and the options given to `drawPage` fill in the rest.
 * `withPeopleWithoutHours` is the one step that changes data which a source has answered.
 */
import { TRIPLE_WHALE_MODEL_NOT_READ } from '../../../../src/web_parts/board/blocks/triple-whale/channel-figures'
import { isRecord } from '../../../../src/web_parts/board/contract/bound-answer'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * A card finds its data by path, so the key must also stand under `sources` in `SURFACE`: 'hours'
 * becomes '/sources/hours'.
 */
const from = (key: string) => ({ data: { path: `/sources/${key}` } })

/**
 * The cards appear in this order, because the root takes its children from the same array.
 * 'insights' cites the card 'orders' by id, so the two must be renamed together.
 */
const CARDS: readonly A2uiComponent[] = [
  { id: 'channels', component: 'DataTable', title: 'Marketing channels', ...from('channels') },
  { id: 'unread', component: 'DataTable', title: 'Channels of the old shop', ...from('unread'), width: 'half' },
  { id: 'refused', component: 'DataTable', title: 'Channels abroad', ...from('refused'), width: 'half' },
  { id: 'hours', component: 'ProgressBar', title: 'Hours of last week', ...from('hours'), width: 'half' },
  { id: 'note', component: 'NotesPanel', title: 'Notes', width: 'half' },
  { id: 'insights', component: 'Insights', title: 'What stands out', cites: ['orders'] },
  { id: 'orders', component: 'MetricCard', title: 'Orders', ...from('orders'), measure: 'orders', width: 'half' },
  {
    ...{ id: 'visits', component: 'TrendChart', title: 'Visitors of the shop', ...from('visits') },
    ...{ metric: 'sessions', groupBy: 'day', measureSwitch: true },
  },
  { id: 'who', component: 'TextField', label: 'Who helps out', value: { path: '/form/who' }, width: 'third' },
  {
    ...{ id: 'when', component: 'ChoicePicker', label: 'When', value: { path: '/form/when' }, width: 'third' },
    options: [
      { value: 'this', label: 'This week' },
      { value: 'next', label: 'Next week' },
    ],
  },
  {
    id: 'ask',
    component: 'Button',
    label: 'Ask for help',
    actionId: 'ask-for-help',
    variant: 'primary',
    width: 'third',
  },
]

/**
 * The three tables of channels ask the same source and follow the `model` control; their keys
 * differ so that two of them can be refused while the first is answered. The form's values sit
 * where the fields' paths point: `/form/when` starts as 'next', which is the option labelled 'Next
 * week'.
 */
const SURFACE: A2uiSurface = {
  surfaceId: 'channels-and-capacity',
  components: [{ id: 'root', component: 'Column', children: CARDS.map(({ id }) => id) }, ...CARDS],
  dataModel: {
    sources: {
      ...Object.fromEntries(
        ['channels', 'unread', 'refused'].map((key) => [
          key,
          { source: 'triple_whale.attribution', dependsOnControls: ['model'] },
        ]),
      ),
      orders: { source: 'shopify.orders' },
      hours: { source: 'harvest.capacity', params: { last_weeks: 1 } },
      visits: {
        source: 'ga4.report',
        params: { metrics: ['sessions', 'eventCount', 'totalUsers'], dimensions: ['date'] },
      },
    },
    form: { who: 'Yusuf Demir', when: 'next' },
  },
  controls: { model: { kind: 'attributionModel' } },
}

export const BOARD: Board = {
  name: 'Channels and capacity',
  owner: PEOPLE.noor,
  sharedWith: 'everybody',
  pages: [
    {
      name: 'Overview',
      // `notes` and `insights` are keyed by the ids of their cards, and `unread` by the sources
      // that get a reason instead of rows. A key that matches neither a card nor a source here
      // would have nothing to fill.
      read: (state, caller) =>
        drawPage(state, caller, SURFACE, {
          notes: { note: 'Samuel is on site until Thursday.\nMove the panel delivery to next week.' },
          insights: {
            insights: [
              'Emails cost nothing, and still bring orders.',
              'Chloé has no weekly hours in Harvest, so her week **can’t be compared**.',
            ],
          },
          change: withPeopleWithoutHours,
          unread: {
            unread: TRIPLE_WHALE_MODEL_NOT_READ,
            refused: 'Triple Whale isn’t connected for this shop.',
          },
        }),
    },
  ],
}

/** Three more people of the company, whom Harvest has no weekly hours for. */
function withPeopleWithoutHours(key: string, data: unknown): unknown {
  // The callback is given a key with the data, and just 'hours' is meant to change. The shape is
  // checked too, so an answer without a list of rows passes through untouched instead of breaking
  // the spread below.
  if (key !== 'hours' || !isRecord(data) || !Array.isArray(data.rows)) return data
  // The capacity is null rather than 0, which keeps "no weekly hours known" apart from "no hours
  // to work".
  const others = [PEOPLE.chloe, PEOPLE.daniel, PEOPLE.yusuf].map(({ name }) => ({ group: name, weeklyCapacity: null }))
  // The extra people go after the rows that were read, in new objects: five rows become eight, and
  // the data passed in stays the same.
  return { ...data, rows: [...data.rows, ...others] }
}
