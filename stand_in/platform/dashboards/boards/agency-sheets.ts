/*
 * Draws two spreadsheets as a planning page and a budget page. Small helpers pair a source's name
 * with its parameters, and a card refers to a source by its key in the record that `surfaceOf`
 * receives beside the cards. Both surfaces are built once, when the module loads, and lose their
 * `controls` on the way. Each read then hands the finished surface to `drawPage` with the state
 * and the caller.
 */
import type { A2uiSurface } from '../../../../src/web_parts/board/spec/catalogue/component-schema'
import { PEOPLE } from '../../company/people'
import type { Board } from '../board'
import { cardOf, surfaceOf } from '../card-nodes'
import { drawPage } from '../draw-page'

const metric = cardOf('MetricCard')
const table = cardOf('DataTable')
/**
 * `as const` keeps the pair a tuple of a name and its parameters; without it TypeScript would
 * widen it to an array whose elements could be either.
 */
const model = (name: string) =>
  ['agency.leadership_model', { spreadsheet_id: 'tidewell-planning', table: name }] as const
const budget = (name: string) => ['agency.zelnor_budget', { spreadsheet_id: 'tidewell-budget', table: name }] as const
/**
 * The roster, the people left out and the totals are all asked for through this helper, so the
 * three carry the same exclusion. A list of its own for one of them could let a total count
 * somebody whom the roster omits.
 */
const roster = (name: string) =>
  [
    'agency.zelnor_budget_roster',
    { spreadsheet_id: 'tidewell-budget', table: name, excluded_people: [PEOPLE.daniel.name] },
  ] as const
const line = (name: string) => ['agency.zelnor_budget_line', { spreadsheet_id: 'tidewell-budget', line: name }] as const

/** A tile shows one row of the headline table. */
const headline = (title: string, figure: string, format?: string) =>
  metric(title, 'headline', {
    ...{ column: 'value', aggregate: 'total', rows: { column: 'figure', in: [figure] } },
    ...(format && { format }),
  })

/**
 * `withoutDates` is a function declaration and therefore hoisted, so this call can stand above it;
 * a `const` arrow in its place would throw while the module loads. A headline tile picks its row
 * by the text in `figure`: the gross margin tile totals `value` over the rows named 'Gross margin'
 * and passes 'percent', while the tile for retainer accounts has no `format` key at all.
 */
const PLANNING = withoutDates(
  surfaceOf(
    [
      headline('Total MRR', 'Total MRR', 'currency'),
      headline('Retainer accounts', 'Total retainer accounts'),
      headline('Gross margin', 'Gross margin', 'percent'),
      headline('Operating margin', 'Operating margin', 'percent'),
      table('Clients', 'clients', { totals: ['Retainer', 'Overage billing'] }),
      table('Team', 'team'),
      table('Costs and margin', 'costs', { width: 'half' }),
      table('Role demand', 'roles', { width: 'half' }),
      table('Assumptions', 'assumptions', { width: 'half' }),
      table('Leadership time', 'leadership', { width: 'half' }),
    ],
    {
      headline: model('headline'),
      clients: model('clients'),
      team: model('team_roster'),
      costs: model('cost_margin_lines'),
      roles: model('role_demand_supply'),
      assumptions: model('assumptions'),
      leadership: model('leadership_time'),
    },
  ),
)

/**
 * The revenue tile and the revenue chart both read `monthly`, so the tile's total and the chart's
 * months come from the same rows. Renaming a key in the second record means renaming it in each
 * card that uses it.
 */
const BUDGET = withoutDates(
  surfaceOf(
    [
      metric('Revenue this year', 'monthly', { column: 'combined_revenue', aggregate: 'total' }),
      metric('Team and contractors', 'totals', {
        ...{ column: 'amount', aggregate: 'total' },
        rows: { column: 'line', in: ['Team and contractors only'] },
      }),
      cardOf('BarChart')('Revenue by month', 'monthly', {
        metric: 'combined_revenue',
        groupBy: 'month',
        width: 'half',
      }),
      cardOf('BarChart')('Contribution margin', 'margin', {
        ...{ metric: 'grow_contribution_margin_pct', groupBy: 'month', width: 'half' },
      }),
      table('Month summary', 'summary', { width: 'half' }),
      table('Commissions', 'commissions', { width: 'half' }),
      table('Accounts', 'clients', {
        columns: ['client', 'service_line', 'included_hours', 'retainer_this_month', 'retainer_total'],
        totals: ['retainer_this_month', 'retainer_total'],
      }),
      table('Roster', 'roster', { columns: ['person', 'role', 'salary_month', 'grow_allocation'] }),
      table('Left out', 'excluded', { width: 'half' }),
      table('Active build projects', 'builds', { width: 'half' }),
      table('Commissions paid', 'paid', { width: 'half', totals: ['value'] }),
    ],
    {
      monthly: budget('monthly'),
      summary: budget('month_summary'),
      clients: budget('clients'),
      commissions: budget('commissions'),
      margin: ['agency.zelnor_budget_margin', { spreadsheet_id: 'tidewell-budget', basis_note: 'Before bonuses.' }],
      roster: roster('roster'),
      excluded: roster('roster_excluded'),
      totals: roster('roster_totals'),
      builds: line('active_build_projects'),
      paid: line('commissions_paid'),
    },
  ),
)

/** The sheets' months aren't chosen on the board. */
function withoutDates({ controls: _, ...surface }: A2uiSurface): A2uiSurface {
  // Destructuring takes `controls` out and gathers the rest in a new object, so the surface that
  // was passed in keeps its own.
  return surface
}

export const BOARD: Board = {
  name: 'Agency sheets',
  owner: PEOPLE.maren,
  sharedWith: 'everybody',
  pages: [
    { name: 'Planning', read: (state, caller) => drawPage(state, caller, PLANNING) },
    { name: 'Budget', read: (state, caller) => drawPage(state, caller, BUDGET) },
  ],
}
