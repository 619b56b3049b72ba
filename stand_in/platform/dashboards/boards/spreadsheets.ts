/*
 * Defines a board of three pages over data files, published datasets and a list of tasks. Two
 * surfaces are constants, and the third comes from a function, because it needs the id of a list
 * that is known only once the state and the caller are. Within a surface several cards read one
 * source and differ in column, aggregate, grouping or row filter. The file 'old survey' is bound
 * twice on the second page, once under a key that depends on the dates and once under a key that
 * doesn't, so both cases stand side by side.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import { taskStore } from '../../tasks/task-store'
import type { Board } from '../board'
import { drawPage } from '../draw-page'

/**
 * Points at an entry under dataModel.sources of the surface that holds the card. The id of a card
 * and the key of its source are separate names: on the page about dates, the card 'undated' reads
 * 'hours' and the card 'fixed' reads 'all'. Renaming a source therefore means changing the paths
 * that lead to it, but not the children of the root, which hold card ids.
 */
const path = (key: string) => ({ path: `/sources/${key}` })

/** Figures, charts and tables over one file, which follow the board's dates. */
const MEASUREMENTS: A2uiSurface = {
  surfaceId: 'sheet-measurements',
  components: [
    { id: 'root', component: 'Column', children: ['visits', 'fees', 'clarity', 'late', 'by-client', 'by-day', 'rows'] },
    {
      id: 'visits',
      component: 'MetricCard',
      title: 'Visits',
      data: path('visits'),
      column: 'Visit',
      aggregate: 'count',
    },
    {
      ...{ id: 'fees', component: 'MetricCard', title: 'Fees', data: path('visits'), column: 'Fee' },
      ...{ aggregate: 'total', sparkline: true },
    },
    {
      ...{ id: 'clarity', component: 'MetricCard', title: 'Reverberation', data: path('visits') },
      ...{ column: 'Reverberation (s)', aggregate: 'average' },
    },
    {
      ...{ id: 'late', component: 'MetricCard', title: 'In review', data: path('visits'), column: 'Fee' },
      ...{ aggregate: 'count', rows: { column: 'Status', in: ['In review', 'Open'] } },
    },
    {
      ...{ id: 'by-client', component: 'BarChart', title: 'Fees by client', data: path('visits') },
      ...{ metric: 'Fee', groupBy: 'Client' },
    },
    {
      ...{ id: 'by-day', component: 'TrendChart', title: 'Fees by day', data: path('visits') },
      ...{ metric: 'Fee', groupBy: 'day' },
    },
    {
      ...{ id: 'rows', component: 'DataTable', title: 'All visits', data: path('visits'), totals: ['Fee'] },
      ...{ colorScale: ['Speech clarity'] },
    },
  ],
  dataModel: {
    sources: {
      visits: {
        ...{ source: 'dataset.user', params: { file: 'room measurements' } },
        dependsOnControls: ['dates', 'compare'],
      },
    },
  },
  controls: { dates: { kind: 'dateRange' }, compare: { kind: 'compare' } },
}

/** Each way in which a file and the board's dates can miss each other. */
const DATES: A2uiSurface = {
  surfaceId: 'sheet-dates',
  components: [
    { id: 'root', component: 'Column', children: ['months', 'old', 'undated', 'fixed', 'hours'] },
    {
      ...{ id: 'months', component: 'MetricCard', title: 'Billed', data: path('months') },
      ...{ column: 'Billed', aggregate: 'total', compareColumn: 'Planned' },
    },
    { id: 'old', component: 'MetricCard', title: 'Answers', data: path('old'), column: 'Answers', aggregate: 'total' },
    {
      ...{ id: 'undated', component: 'MetricCard', title: 'Hours', data: path('hours'), column: 'Hours' },
      // The rows of the projects hold the sums of the others.
      ...{ aggregate: 'total', rows: { column: 'Level', in: ['Task', 'Other'] } },
    },
    {
      id: 'fixed',
      component: 'TrendChart',
      title: 'Rating, all days',
      data: path('all'),
      metric: 'Rating',
      groupBy: 'day',
    },
    {
      ...{ id: 'hours', component: 'DataTable', title: 'Hours by project', data: path('hours') },
      rowGroups: { by: 'Project', parent: { column: 'Level', in: ['Project'] } },
    },
  ],
  dataModel: {
    sources: {
      months: { source: 'dataset.user', params: { file: 'hall fees' }, dependsOnControls: ['dates'] },
      old: { source: 'dataset.user', params: { file: 'old survey' }, dependsOnControls: ['dates'] },
      hours: { source: 'dataset.user', params: { file: 'project hours' }, dependsOnControls: ['dates'] },
      all: { source: 'dataset.user', params: { file: 'old survey' } },
    },
  },
  controls: { dates: { kind: 'dateRange', defaultPreset: 'last_90_days' } },
}

/** What agents publish, the sample, and a List of tasks. */
const published = (listId: string): A2uiSurface => ({
  surfaceId: 'sheet-published',
  components: [
    { id: 'root', component: 'Column', children: ['count', 'trend', 'city', 'first', 'sample', 'status', 'tasks'] },
    {
      id: 'count',
      component: 'MetricCard',
      title: 'Open tenders',
      data: path('count'),
      column: 'value',
      aggregate: 'total',
    },
    {
      id: 'trend',
      component: 'TrendChart',
      title: 'Open tenders by day',
      data: path('trend'),
      metric: 'Value',
      groupBy: 'day',
    },
    {
      id: 'city',
      component: 'DonutChart',
      title: 'Budget by city',
      data: path('table'),
      metric: 'Budget',
      groupBy: 'City',
    },
    { id: 'first', component: 'DataTable', title: 'The first five', data: path('first') },
    { id: 'sample', component: 'BarChart', title: 'Seats', data: path('sample'), metric: 'Seats', groupBy: 'City' },
    {
      id: 'status',
      component: 'BarChart',
      title: 'Tasks by status',
      data: path('tasks'),
      metric: 'count',
      groupBy: 'Status',
    },
    { id: 'tasks', component: 'DataTable', title: 'Tasks', data: path('tasks') },
  ],
  dataModel: {
    sources: {
      count: { source: 'dataset.metric', params: { name: 'open tenders', aggregate: 'count' } },
      trend: { source: 'dataset.trend', params: { name: 'open tenders', aggregate: 'count', runs: 30 } },
      table: { source: 'dataset.table', params: { name: 'open tenders' } },
      first: { source: 'dataset.table', params: { name: 'open tenders', limit: 5 } },
      sample: { source: 'dataset.sample' },
      tasks: { source: 'list.tasks', params: { list_id: listId } },
    },
  },
})

/**
 * The first two pages pass on the same surface whoever asks. The third has to look into the state
 * before it can draw, so its read has a body and builds a new surface each time.
 */
export const BOARD: Board = {
  name: 'Spreadsheets',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  isSpecimen: true,
  pages: [
    { name: 'Measurements', read: (state, caller) => drawPage(state, caller, MEASUREMENTS) },
    { name: 'Dates', read: (state, caller) => drawPage(state, caller, DATES) },
    {
      name: 'Published',
      // The lookup happens at each read and not at load, since lists belong to the workspace of
      // the caller. The id ends up in the params of the tasks source alone, which feeds two cards:
      // the bar chart by status and the table of tasks. The other five sources of the page are the
      // same for any list.
      read(state, caller) {
        // The name has to match exactly, capitals and spaces included, and the first match wins if
        // two lists share it. Renaming the list in the task data without changing it here leaves
        // list undefined.
        const list = taskStore(state, caller.workspace).lists.find(({ name }) => name === 'Main hall')
        // With no matching list, the optional access yields undefined instead of throwing, and the
        // fallback supplies the string that published requires. The surface still holds all seven
        // cards and goes to drawPage, so the figures from the datasets don't depend on the list
        // being there.
        return drawPage(state, caller, published(list?.id ?? ''))
      },
    },
  ],
}
