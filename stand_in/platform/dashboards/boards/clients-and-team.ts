/*
 * Draws a page about the clients and a page about the team's work from agency, prediction, agent,
 * time and task sources. Each surface pairs a list of cards with a record of sources, and a card's
 * second argument is a key of that record. Both are built once when the module loads, and a read
 * passes the matching one to `drawPage`.
 */
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { cardOf, surfaceOf } from '../card-nodes'
import { drawPage } from '../draw-page'

const metric = cardOf('MetricCard')
const table = cardOf('DataTable')

/**
 * A source is either a bare name or a pair of a name and parameters. `actions` and `ledger` share
 * a source, but the tile asks for pending actions while the table asks without a status. 'AR by
 * fee' is a column that `rates` derives: an AR of 1,500 over an MRR of 2,000 gives 0.75. Its label
 * has to match the name in `totals`.
 */
const CLIENTS = surfaceOf(
  [
    metric('Monthly fees', 'fees'),
    metric('Clients', 'count'),
    metric('Clients at risk', 'risk'),
    metric('Churn', 'churn'),
    metric('Revenue', 'revenue'),
    metric('Waiting for you', 'actions'),
    table('All clients', 'clients', {
      ...{ totals: ['MRR', 'AR', 'AR by fee'], rowTintBy: 'Status' },
      rates: [{ label: 'AR by fee', numerator: 'AR', denominator: 'MRR', digits: 2 }],
    }),
    table('Clients by status', 'fees', { width: 'half' }),
    cardOf('FindingsList')('Findings', 'findings', { width: 'half', limit: 3 }),
    table('Health', 'health', { width: 'half' }),
    table('Agent actions', 'ledger', { columns: ['title', 'status'], limit: 8, width: 'half' }),
  ],
  {
    fees: 'agency.client_rollup',
    count: ['agency.client_rollup', { metric: 'count' }],
    risk: 'agency.clients',
    clients: 'agency.clients',
    churn: 'predictive.churn_risk',
    revenue: 'predictive.revenue_risk',
    actions: ['agent.actions', { status: 'pending' }],
    ledger: 'agent.actions',
    findings: 'agent.findings',
    health: ['agency.client_health', { client: 'Sundial Hotels' }],
  },
)

/**
 * `capacity` feeds a tile, a table and the trend, so changing its parameters changes all three.
 * `hours` and `by-client` ask the same source under their own keys because their parameters
 * differ.
 */
const TEAM = surfaceOf(
  [
    metric('Capacity', 'capacity'),
    metric('Hours', 'hours'),
    metric('Open tasks', 'tasks'),
    metric('Load', 'load'),
    table('Hours by person', 'capacity', { colorScale: ['Utilization'] }),
    table('Tasks by person', 'tasks', { width: 'half' }),
    table('Hours by client', 'by-client', { width: 'half' }),
    table('Workload by team', 'load', { totals: ['people', 'projects'] }),
    table('Workload by person', 'people', { totals: ['hoursLogged', 'openTasks'] }),
    cardOf('TrendChart')('Hours over time', 'capacity', { metric: 'hours', groupBy: 'day' }),
  ],
  {
    capacity: 'harvest.capacity',
    hours: ['harvest.capacity', { metric: 'hours_logged' }],
    'by-client': ['harvest.capacity', { group_by: 'client' }],
    tasks: 'asana.workload',
    load: 'workload.distribution',
    people: ['workload.distribution', { group_by: 'person' }],
  },
)

export const BOARD: Board = {
  name: 'Clients and team',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    { name: 'Clients', read: (state, caller) => drawPage(state, caller, CLIENTS) },
    { name: 'Team', read: (state, caller) => drawPage(state, caller, TEAM) },
  ],
}
