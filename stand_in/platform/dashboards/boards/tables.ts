/*
 * Defines a board of two pages that take tables through their options: totals, rates, limits,
 * tints, change columns and the sheet layout. One helper makes a table, another stacks tables in a
 * column over a common set of sources, and both pages are built from the two at load.
 */
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * Picks the DataTable member out of the union of components, so the options of a table are checked
 * against that kind alone.
 */
type TableNode = Extract<A2uiComponent, { component: 'DataTable' }>

/**
 * The title serves as the id too, so two tables on one surface need different titles. The options
 * come last and would replace the id, title or data if they held them.
 */
const table = (title: string, key: string, more: Partial<TableNode>): TableNode => ({
  ...{ id: title, component: 'DataTable', title, data: { path: `/sources/${key}` } },
  ...more,
})

/**
 * The root takes its children from the tables in the order given. A table chooses its source by
 * key, and both surfaces get the same sources, so changing the file behind 'visits' affects both
 * pages.
 */
const surface = (surfaceId: string, tables: readonly TableNode[]): A2uiSurface => ({
  surfaceId,
  components: [{ id: 'root', component: 'Column', children: tables.map(({ id }) => id) }, ...tables],
  dataModel: {
    sources: {
      visits: { source: 'dataset.user', params: { file: 'room measurements' } },
      noise: { source: 'dataset.user', params: { file: 'noise log' } },
      hours: { source: 'dataset.user', params: { file: 'project hours' } },
      tenders: { source: 'dataset.table', params: { name: 'open tenders', limit: 5 } },
      campaigns: { source: 'klaviyo.performance' },
    },
  },
})

/**
 * A rate names two columns and a label, and totals may list that label beside real columns, as
 * 'Per point' does. The second table asks for totals of text such as 'Client' and of a column it
 * doesn't show, 'Travel'.
 */
const TOTALS = surface('table-totals', [
  table('Fees of the best visits', 'visits', {
    ...{ columns: ['Visit', 'Client', 'Speech clarity', 'Fee', 'Status'], sortBy: 'Fee', limit: 8 },
    ...{ totals: ['Fee', 'Per point'], rowTintBy: 'Status' },
    rates: [
      { label: 'Per point', numerator: 'Fee', denominator: 'Speech clarity' },
      { label: 'Per second', numerator: 'Fee', denominator: 'Reverberation (s)', digits: 0 },
    ],
  }),
  table('Columns without a total', 'visits', {
    columns: ['Client', 'Reverberation (s)', 'Speech clarity', 'Status'],
    totals: ['Client', 'Reverberation (s)', 'Speech clarity', 'Travel', 'Per visit', 'Twice'],
    rates: [
      { label: 'Per visit', numerator: 'Fee', denominator: 'Visits' },
      { label: 'Twice', numerator: 'Fee', denominator: 'Reverberation (s)' },
    ],
    limit: 10,
  }),
  table('The best campaigns', 'campaigns', {
    ...{ sortBy: 'conversion_value', limit: 60, totals: ['conversion_value', 'name'] },
    rates: [{ label: 'Sales per click', numerator: 'conversion_value', denominator: 'clicks_unique' }],
  }),
])

/**
 * The last table names its change column as 'quieter', where the second uses the full heading, and
 * takes that heading for its tint instead.
 */
const SHEETS = surface('table-sheets', [
  table('All visits', 'visits', { layout: 'sheet', totals: ['Fee'], colorScale: ['Speech clarity'] }),
  table('Noise at night', 'noise', {
    ...{ layout: 'sheet', changeColumns: ['Quieter than the night before'], rowTintBy: 'Verdict' },
  }),
  table('Rows by client', 'visits', { rowTintBy: 'Client', columns: ['Visit', 'Client', 'Measured by'], limit: 6 }),
  table('Rows that can’t be tinted', 'noise', {
    ...{ rowTintBy: 'Quieter than the night before', changeColumns: ['quieter'], limit: 4 },
  }),
])

export const BOARD: Board = {
  name: 'Tables',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  isSpecimen: true,
  pages: [
    { name: 'Totals and rates', read: (state, caller) => drawPage(state, caller, TOTALS) },
    { name: 'Sheets and colors', read: (state, caller) => drawPage(state, caller, SHEETS) },
  ],
}
