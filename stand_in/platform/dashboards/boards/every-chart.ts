/*
 * Draws a specimen board with a page for each group of chart kinds, including awkward data such as
 * losses, gaps and a single slice. `PAGES` holds the cards by page name, and `sources` holds the
 * questions they can refer to. On each read a page looks up the list of tasks in the caller's
 * workspace, and `surface` numbers the page's cards and keeps just the sources they use.
 */
import { A2UI_ROOT_ID, type A2uiSourceDescriptor } from '../../../../src/web_parts/board/contract/surface-spec'
import type { A2uiComponent, A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import { taskStore } from '../../tasks/task-store'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/** A card without the id that its place gives it. */
type Card = A2uiComponent extends infer Each ? (Each extends A2uiComponent ? Omit<Each, 'id'> : never) : never

/**
 * The last part of the path must be a key that `sources` returns; `surface` cuts it off again to
 * tell which sources a page needs.
 */
const from = (key: string) => ({ data: { path: `/sources/${key}` } })
const clients = { ...from('clients'), groupBy: 'Client' }
const byDay = { ...from('visits'), groupBy: 'Day' }
const third = { width: 'third' } as const
const half = { width: 'half' } as const
/**
 * Keeps the rows of one client, so the donut that spreads this has a single slice.
 */
const oneClient = { rows: { column: 'Client', in: ['Harbour Hall'] } }

/**
 * The keys are both the names and the order of the pages. 'Bars' has to stay first, as the board's
 * list of pages counts on it.
 */
const PAGES: Readonly<Record<string, readonly Card[]>> = {
  Bars: [
    { component: 'BarChart', title: 'Fees', metric: 'Fees', ...clients, ...half },
    { component: 'BarChart', title: 'Result, with a loss', metric: 'Result', ...clients, ...half },
    { component: 'BarChart', title: 'One client dwarfs the rest', metric: 'Licences', ...clients, ...third },
    { component: 'BarChart', title: 'On tracks', metric: 'Fees', look: 'track', ...clients, ...third },
    { component: 'BarChart', title: 'Satisfaction', metric: 'Satisfaction', ...clients, ...third },
    {
      component: 'BarChart',
      title: 'Visits by channel, beside the period before',
      comparison: 'period-over-period',
      metric: 'sessions',
      groupBy: 'sessionDefaultChannelGroup',
      ...from('channels'),
    },
  ],
  Shares: [
    { component: 'PieChart', title: 'Fees', metric: 'Fees', ...clients, ...third },
    { component: 'DonutChart', title: 'Fees', metric: 'Fees', ...clients, ...third },
    { component: 'DonutChart', title: 'A single slice', metric: 'Fees', ...clients, ...third, ...oneClient },
    { component: 'PieChart', title: 'Nearly all of it', metric: 'Licences', ...clients, ...half },
    { component: 'PieChart', title: 'A loss has no share', metric: 'Result', ...clients, ...half },
  ],
  'Side by side': [
    {
      component: 'GroupedBarChart',
      title: 'Fees, costs, result',
      measures: ['Fees', 'Costs', 'Result'],
      ...clients,
      ...half,
    },
    {
      ...{ component: 'GroupedBarChart', title: 'Fees and costs', measures: ['Fees', 'Costs'] },
      ...{ layout: 'upright', ...clients, ...half },
    },
    { component: 'GroupedBarChart', title: 'By day', measures: ['Visits', 'Demos'], layout: 'upright', ...byDay },
  ],
  Lines: [
    { component: 'LineChart', title: '60 days, with a gap', measures: ['Visits', 'Demos'], ...byDay },
    { component: 'LineChart', title: 'Two scales', measures: ['Visits', 'Rating'], ...byDay },
  ],
  Stacks: [
    {
      component: 'StackedBarChart',
      title: 'Costs and result',
      mode: 'stacked',
      measures: ['Costs', 'Result'],
      ...clients,
      ...half,
    },
    {
      component: 'StackedBarChart',
      title: 'Shares',
      mode: 'percent',
      measures: ['Fees', 'Costs'],
      ...clients,
      ...half,
    },
    {
      ...{ component: 'StackedBarChart', title: 'Visits by channel', mode: 'stacked', measures: ['sessions'] },
      ...{ groupBy: 'day', seriesBy: 'sessionDefaultChannelGroup', ...from('split') },
    },
  ],
  Points: [
    {
      component: 'ScatterChart',
      title: 'Fees and satisfaction',
      measures: ['Satisfaction', 'Fees'],
      ...clients,
      ...half,
    },
    { component: 'ScatterChart', title: 'Costs and result', measures: ['Costs', 'Result'], ...clients, ...half },
  ],
  Grids: [
    {
      component: 'Heatmap',
      title: 'Visits',
      metric: 'Visits',
      rowBy: 'City',
      columnBy: 'Week from',
      ...from('visits'),
    },
    {
      ...{ component: 'Heatmap', title: 'Hours of Main hall', metric: 'Estimated hours' },
      ...{ rowBy: 'Assignee', columnBy: 'Status', ...from('tasks') },
    },
  ],
  Map: [{ component: 'GeoMap', title: 'Where visitors come from', metric: 'sessions', ...from('countries') }],
  Timeline: [
    {
      ...{ component: 'Timeline', title: 'Main hall', label: 'Task', start: 'Start', end: 'Due' },
      ...{ lane: 'Assignee', ...from('tasks') },
    },
    { component: 'Timeline', title: 'Without lanes', label: 'Task', start: 'Start', end: 'Due', ...from('tasks') },
  ],
}

/**
 * A function rather than a constant, because the id of the task list depends on the workspace and
 * is known only when a page is read.
 */
const sources = (listId: string): Record<string, A2uiSourceDescriptor> => {
  // Every question about visits counts sessions and follows both controls; they differ by
  // dimension alone. `split` asks for two, so that its stacked chart can group by day and divide
  // each bar by channel.
  const visitsBy = (...dimensions: string[]) => ({
    source: 'ga4.report',
    params: { dimensions, metrics: ['sessions'] },
    dependsOnControls: ['dates', 'compare'],
  })
  return {
    clients: { source: 'dataset.user', params: { file: 'client results' } },
    visits: { source: 'dataset.user', params: { file: 'daily visits' } },
    channels: visitsBy('sessionDefaultChannelGroup'),
    split: visitsBy('date', 'sessionDefaultChannelGroup'),
    countries: visitsBy('countryId', 'country'),
    tasks: { source: 'list.tasks', params: { list_id: listId } },
  }
}

/**
 * The first page is named outright and `slice(1)` skips it among the keys, which keep the order
 * they were written in. Were another key put first in `PAGES`, that page would be missing and
 * 'Bars' would show twice.
 */
export const BOARD: Board = {
  name: 'Every chart',
  owner: PEOPLE.maren,
  sharedWith: [],
  isSpecimen: true,
  pages: [page('Bars'), ...Object.keys(PAGES).slice(1).map(page)],
}

/**
 * `map` also hands over an index and the array, which go unused because this takes just the name.
 */
function page(name: string): Board['pages'][number] {
  return {
    name,
    read(state, caller) {
      // The list is looked up by name on each read, so the page follows the state as it is then.
      // Its id matters only to the `tasks` source, which pages without task cards leave out, so
      // those can be drawn in a workspace that has no such list.
      const list = taskStore(state, caller.workspace).lists.find((each) => each.name === 'Main hall')
      return drawPage(state, caller, surface(name, list?.id ?? ''))
    },
  }
}

function surface(name: string, listId: string): A2uiSurface {
  // The cards in `PAGES` have no id and get one from their place: the third card of a page becomes
  // 'card-2'. Ids are therefore unique within a page but repeat between pages, and moving a card
  // changes its id. An unknown name gives a page with an empty root.
  const cards = (PAGES[name] ?? []).map((card, index): A2uiComponent => ({ ...card, id: `card-${index}` }))
  // '/sources/clients' gives 'clients'. A card without `data` gives an empty array, which
  // `flatMap` drops, and the set removes repeats.
  const used = new Set(cards.flatMap((card) => ('data' in card ? card.data.path.split('/').at(-1) : [])))
  // Sources that no card uses are filtered out: 'Map' keeps `countries` alone, while 'Grids' keeps
  // `visits` and `tasks`. The two controls are there on every page, also on those whose sources
  // don't depend on them.
  return {
    components: [{ id: A2UI_ROOT_ID, component: 'Column', children: cards.map(({ id }) => id) }, ...cards],
    dataModel: { sources: Object.fromEntries(Object.entries(sources(listId)).filter(([key]) => used.has(key))) },
    controls: { dates: { kind: 'dateRange', defaultPreset: 'last_28_days' }, compare: { kind: 'compare' } },
  }
}
