/*
 * Defines a board with one page of cards whose figure is missing or covers only part of the rows.
 * Some ask a readable source for something it doesn't hold, such as a misspelled column or an
 * absent status, while others name a list or dataset meant to be absent, add up two sources, or
 * pick a particular store. The titles double as ids, so the children of the root repeat them word
 * for word, and a new title has to be changed there as well.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * Several cards read 'visits' and differ only in what they ask of it, so the reason lies in the
 * card. For the others it lies in the params or the derivation of their source.
 */
const path = (key: string) => ({ path: `/sources/${key}` })
/**
 * Makes a figure that totals one column of 'visits'. The extras come last: 'No such value' uses
 * them to keep only rows whose Status is 'Lost'. The const assertions hold the component and the
 * aggregate to their literal types, while title and column stay plain strings.
 */
const file = (title: string, column: string, more: object = {}) => ({
  ...{ id: title, component: 'MetricCard' as const, title, data: path('visits'), column, aggregate: 'total' as const },
  ...more,
})

/** Cards that say why there is no figure, or only a part of one. */
const REFUSALS: A2uiSurface = {
  surfaceId: 'unreadable-figures',
  components: [
    {
      ...{ id: 'root', component: 'Column' },
      children: [
        ...['No such column', 'A rate', 'Words', 'No such value', 'No such axis', 'No such list'],
        ...['No such dataset', 'No calculation', 'Several currencies', 'A store without sales', 'A part of the rows'],
      ],
    },
    file('No such column', 'Revnue'),
    file('A rate', 'Speech clarity'),
    file('Words', 'Client'),
    file('No such value', 'Fee', { rows: { column: 'Status', in: ['Lost'] } }),
    {
      ...{ id: 'No such axis', component: 'BarChart', title: 'No such axis', data: path('visits') },
      ...{ metric: 'Fee', groupBy: 'Country' },
    },
    { id: 'No such list', component: 'DataTable', title: 'No such list', data: path('tasks') },
    { id: 'No such dataset', component: 'DataTable', title: 'No such dataset', data: path('tenders') },
    { id: 'No calculation', component: 'MetricCard', title: 'No calculation', data: path('mixed') },
    { id: 'Several currencies', component: 'MetricCard', title: 'Several currencies', data: path('abroad') },
    {
      ...{ id: 'A store without sales', component: 'MetricCard', title: 'A store without sales', data: path('new') },
      measure: 'average_order_value',
    },
    {
      id: 'A part of the rows',
      component: 'DataTable',
      title: 'A part of the rows',
      data: path('part'),
      totals: ['Budget'],
    },
  ],
  dataModel: {
    sources: {
      visits: { source: 'dataset.user', params: { file: 'room measurements' } },
      tasks: { source: 'list.tasks', params: { list_id: 'gone' } },
      tenders: { source: 'dataset.table', params: { name: 'closed tenders' } },
      part: { source: 'dataset.table', params: { name: 'open tenders', limit: 3 } },
      mixed: { derive: { op: 'add', of: [{ source: 'shopify.orders' }, { source: 'quickbooks.report' }] } },
      abroad: { source: 'shopify.orders', params: { store: 'sundial.shop.example.com' } },
      new: { source: 'shopify.orders', params: { store: 'kiyose.shop.example.com' } },
    },
  },
}

/**
 * The surface has no controls, so its sources are fixed by their params alone.
 */
export const BOARD: Board = {
  name: 'Figures that cannot be shown',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  isSpecimen: true,
  pages: [{ name: 'Reasons', read: (state, caller) => drawPage(state, caller, REFUSALS) }],
}
