/*
 * Shows the agency's leadership model as one of several tables. SOURCE reads the input of a month,
 * computes the model from it and hands both to the builder in TABLES that `params.table` names.
 * Some builders show the input as it was read, others the computed results, and some join the two.
 * Cells belong to columns by position alone, so a column and its cell must be moved together.
 */
import type { AgencyModelInput } from '../../../../../src/web_parts/board/leadership/model/agency-input'
import type { AgencyModel } from '../../../../../src/web_parts/board/leadership/model/agency-model'
import { ASSUMPTION_LABELS, isAssumptionKey } from '../../../../../src/web_parts/board/leadership/model/assumptions'
import { computeAgencyModel } from '../../../../../src/web_parts/board/leadership/model/compute-agency-model'
import {
  BOARD_DEMAND_ROLE_LABEL,
  BOARD_ROSTER_ROLE_LABEL,
  SERVICE_MIX_LABEL,
} from '../../../../../src/web_parts/board/leadership/view/role-labels'
import { leadershipSource } from '../../leadership/leadership-source'
import { count, dollars, type SheetTable, sheetSource, text } from '../../leadership/sheet-table'

/**
 * `input` is what was read, `model` what was computed from it, and `defaulted` holds the keys of
 * assumptions that are labelled as model defaults.
 */
type Month = { readonly input: AgencyModelInput; readonly model: AgencyModel; readonly defaulted: readonly string[] }

/**
 * The keys are the values that `params.table` can take.
 */
const TABLES: Readonly<Record<string, (month: Month) => SheetTable>> = {
  // Money, percentages and numbers of people share one value column, so only the label tells which
  // unit a row has.
  headline({ model: { book, pnl, target, fteDemand, fteSupply } }) {
    return {
      columns: [text('figure', 'Figure'), count('value', 'Value')],
      rows: [
        ['Total retainer accounts', book.retainerAccounts],
        ['Total MRR', pnl.revenue],
        ['FTE demand', fteDemand],
        ['Headcount', fteSupply],
        ['Gross margin', pnl.grossMarginPct],
        ['Operating margin', pnl.operatingMarginPct],
        ['Required monthly revenue', target.requiredMonthlyRevenue],
      ],
    }
  },
  // The overage is matched by position: entry 3 of clientOverage is taken for client 3. Sorting or
  // filtering the clients before this map would give them each other's billing. A client without
  // an entry gets null.
  clients: ({ input, model }) => ({
    columns: [
      text('client', 'Client'),
      text('service_mix', 'Service mix'),
      dollars('retainer', 'Retainer'),
      text('account_manager', 'Account manager'),
      text('cro_strategist', 'CRO strategist'),
      text('retention_strategist', 'Retention strategist'),
      count('included_hours', 'Included hours'),
      count('actual_hours', 'Actual hours'),
      dollars('overage_billing', 'Overage billing'),
    ],
    rows: input.clients.map((client, index) => [
      ...[client.name, SERVICE_MIX_LABEL[client.mix], client.retainerPerMonth],
      ...[client.accountManager, client.croStrategist, client.retentionStrategist],
      ...[client.includedHours, client.actualHours, model.clientOverage[index]?.overageBilling ?? null],
    ]),
  }),
  // Comes from the model's roster and not from the input's, because the accounts and the revenue
  // of a person are computed.
  team_roster: ({ model }) => ({
    columns: [
      text('person', 'Person'),
      text('role', 'Role'),
      count('accounts_today', 'Accounts today'),
      count('accounts_planned', 'Accounts planned'),
      count('capacity', 'Capacity'),
      dollars('revenue_managed', 'Revenue managed'),
    ],
    rows: model.roster.persons.map(
      ({ person, role, accountsToday, accountsPlanned, capacityAccounts, revenueManaged }) => {
        // A role that is null passes through as it is, without a look at the labels.
        return [
          person,
          role && BOARD_ROSTER_ROLE_LABEL[role],
          accountsToday,
          accountsPlanned,
          capacityAccounts,
          revenueManaged,
        ]
      },
    ),
  }),
  // The type tells revenue, costs and totals apart. Amounts keep the sign that the model gives
  // them, so whoever adds up the column must go by the type.
  cost_margin_lines({ model: { pnl } }) {
    const lines: readonly (readonly [string, string, number | null])[] = [
      ['Revenue', 'revenue', pnl.revenue],
      ['Salaries', 'cost', pnl.salaries],
      ['Build variable cost', 'cost', pnl.buildVariableCost],
      ['Offshore overflow', 'cost', pnl.offshoreCost],
      ['Other fixed COGS', 'cost', pnl.otherFixedCogs],
      ['Gross profit', 'total', pnl.grossProfit],
      ['Fixed OPEX', 'cost', pnl.fixedOpex],
      ['Operating profit', 'total', pnl.operatingProfit],
    ]
    // The order starts at 1 for revenue and ends at 8 for operating profit; a line put in between
    // renumbers those after it.
    return {
      columns: [
        text('line', 'Line'),
        text('line_type', 'Type'),
        dollars('amount_per_month', 'Amount per month'),
        count('order', 'Order'),
      ],
      rows: lines.map((line, index) => [...line, index + 1]),
    }
  },
  // Follows the list of labels, so an assumption needs a label to get a row.
  assumptions: ({ input, defaulted }) => ({
    columns: [
      text('group', 'Group'),
      text('assumption', 'Assumption'),
      count('value', 'Value'),
      text('source', 'Source'),
    ],
    rows: Object.entries(ASSUMPTION_LABELS).map(([key, { group, label }]) => {
      // Object.entries gives its keys as plain strings, so the check is needed before one can
      // index the assumptions. A key that fails it shows null.
      const value = isAssumptionKey(key) ? input.assumptions[key] : null
      // Only the label depends on `defaulted`; the value comes from the input either way.
      return [group, label, value, defaulted.includes(key) ? 'Model default' : 'Sheet']
    }),
  }),
  leadership_time: ({ input }) => ({
    columns: [
      text('person', 'Person'),
      text('role', 'Role'),
      count('pct_on_delivery', '% on delivery'),
      count('pct_on_running_business', '% on running the business'),
    ],
    rows: input.leadership.map(({ person, role, pctOnDelivery, pctOnRunningBusiness }) => {
      return [person, role, pctOnDelivery, pctOnRunningBusiness]
    }),
  }),
  // The gap is the model's own figure and isn't worked out again from demand and supply here.
  role_demand_supply: ({ model }) => ({
    columns: [
      text('role', 'Role'),
      count('demand_fte', 'Demand, FTE'),
      count('supply_fte', 'Supply, FTE'),
      count('gap_fte', 'Gap, FTE'),
    ],
    rows: model.roles.map(({ role, demand, supply, gap }) => [BOARD_DEMAND_ROLE_LABEL[role], demand, supply, gap]),
  }),
}

/** The sheet without the changes that were made on the board: those are never written to it. */
export const SOURCE = sheetSource('agency.leadership_model', ({ state, params }) => {
  // A month that isn't text becomes undefined, which leaves the choice to leadershipSource.
  const month = typeof params.month === 'string' ? params.month : undefined
  // If the source names no defaults, the list is empty and the assumptions table marks every row
  // 'Sheet'.
  const { input, defaulted = [] } = leadershipSource(state, month, []).current
  // An unknown table gives undefined, and the model isn't computed then, since the optional call
  // skips its arguments too.
  return TABLES[String(params.table)]?.({ input, defaulted, model: computeAgencyModel(input) })
})
