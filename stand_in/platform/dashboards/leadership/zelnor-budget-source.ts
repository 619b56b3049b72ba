/*
 * Recasts a month of the leadership board as a budget sheet would state it. The source comes from
 * `leadershipSource`; the inputs of its current and previous month go through `budgetInput`, which
 * reshapes clients, roster and assumptions. The extra figures of the board are worked out beside
 * that, from the current input as it was before. Both ways take their costs from `costsOf`, so the
 * assumptions and the figures rest on the same totals.
 */
import { monthShortLabel } from '../../../../src/web_parts/board/contract/board-days'
import {
  type AgencyModelInput,
  agencyModelInputSchema,
} from '../../../../src/web_parts/board/leadership/model/agency-input'
import type { LeadershipBoardSource } from '../../../../src/web_parts/board/leadership/payload/leadership-source'
import { boardLine } from '../../../../src/web_parts/board/leadership/view/board-figures'
import { formatPlain } from '../../../../src/web_parts/board/leadership/view/figure-texts'
import { marginToday } from '../../../../src/web_parts/board/leadership/view/model-sections'
import { SERVICE_MIX_LABEL } from '../../../../src/web_parts/board/leadership/view/role-labels'
import { moneyFigure } from '../../../../src/web_parts/board/leadership/view/waterfall-section'
import type { ZelnorBudgetFigures } from '../../../../src/web_parts/board/leadership/view/zelnor-budget'
import { PEOPLE } from '../../company/people'
import type { PlatformState } from '../../state'
import { agencyMonthInput, sheetMonths } from '../agency-month-input'
import { leadershipSource } from './leadership-source'

const COMMISSION_SHARE = 0.03
/**
 * A null amount counts as 0, and so does an empty list, so one unknown salary or retainer doesn't
 * spoil a total.
 */
const SUM = (amounts: readonly (number | null)[]) => amounts.reduce<number>((sum, amount) => sum + (amount ?? 0), 0)

/** The same month, as a budget sheet of the Zelnor layout has it. Without a list of people to leave out it shows no pay. */
export function zelnorBudgetSource(state: PlatformState, month: string | undefined, leftOut: unknown) {
  // Undefined, an empty list or a value that is no array all hide the pay. What the list holds
  // isn't compared with the roster.
  const showsPay = Array.isArray(leftOut) && leftOut.length > 0
  const scale = {
    entity: 'assumption',
    ...{ key: 'zelnorCommissionsScalePct', field: 'value', value: 80 },
    ...{
      madeAgainst: 100,
      previousValue: 100,
      version: 2,
      updatedBy: PEOPLE.maren.id,
      updatedByName: PEOPLE.maren.name,
    },
    updatedAt: new Date(state.startedAt).toISOString(),
  } as const
  const source = leadershipSource(state, month, [scale])
  const { current, previous } = source
  const asBudget = (of: typeof current) => ({ ...of, defaulted: [], input: budgetInput(of.input, showsPay) })
  // The two months must follow the spread to replace those of the source, and an absent previous
  // month stays absent. `budgetFigures` gets the input from before `asBudget`: the converted one
  // already has delivery pay in its fixed costs, and `costsOf` would add it a second time.
  return {
    ...source,
    current: asBudget(current),
    previous: previous && asBudget(previous),
    zelnorBudget: budgetFigures(state, current.input),
  } satisfies LeadershipBoardSource
}

function budgetInput(input: AgencyModelInput, showsPay: boolean): AgencyModelInput {
  // Taken from the input rather than from the roster below, so the sheet's total still holds all
  // pay when the single salaries are hidden.
  const pay = input.roster.map(({ salaryPerMonth }) => salaryPerMonth)
  // The place in the roster decides the made-up numbers: places 0, 1 and 2 get 4, 5 and 6
  // accounts, and then it starts over. Each third person gives half of their time to Grow.
  // Somebody who isn't in `PEOPLE` gets an empty role text.
  const roster = input.roster.map(({ person, actualHours, salaryPerMonth, accountsPlanned }, index) => ({
    ...{ person, actualHours, accountsPlanned, salaryPerMonth: showsPay ? salaryPerMonth : null },
    roleText: Object.values(PEOPLE).find(({ name }) => name === person)?.job ?? '',
    capacityAccounts: 4 + (index % 3),
    growAllocationPct: index % 3 === 2 ? 50 : 100,
  }))
  const [first, ...others] = roster
  // An empty roster has no first person, so it stays empty here instead of gaining two blank
  // lines.
  const twice = first ? [{ ...first, listedTwice: true, growAllocationPct: 50 }] : []
  // Later keys win over the spread ones. So the two costs come from `costsOf`, and the overage
  // rate and the developers per build are null whatever the input said.
  return agencyModelInputSchema.parse({
    ...input,
    ...{ clientSource: 'zelnor_budget', rosterSource: 'zelnor_budget', production: [] },
    clients: input.clients.map((client) => ({
      ...client,
      ...{ accountManager: null, croStrategist: null, coStrategist: null, retentionStrategist: null },
      zelnor: zelnorDetails(client),
    })),
    // The sheet lists the first person on two lines, with half of the pay on each.
    roster: [...twice, ...twice, ...others].map((row, index) => {
      // The first two places are the two copies. A salary of 5,000 becomes 2,500 on each, so the
      // roster's sum stays the same. Hidden pay stays null, where halving it would give 0.
      return index < 2 && row.salaryPerMonth !== null ? { ...row, salaryPerMonth: row.salaryPerMonth / 2 } : row
    }),
    zelnorSheetRosterTotal: SUM(pay),
    zelnorLeftOutTeam: { supply: 0.5, people: 1, unreadable: 0 },
    assumptions: { ...input.assumptions, ...costsOf(input), overageRatePerHour: null, devsPerBuild: null },
  })
}

/**
 * A retainer of 4,000 gives a target of 4,000, or 4,500 with the add-on. One of 1,800, or none, is
 * lifted to the floor: 2,500, and 3,000 with the add-on. Clients of the retention mix have no
 * add-on, so both of its fields are null.
 */
function zelnorDetails({ name, mix, retainerPerMonth }: AgencyModelInput['clients'][number]) {
  const retainer = retainerPerMonth ?? 0
  return {
    revenueType: 'Retainer',
    businessUnit: 'Grow',
    serviceLine: SERVICE_MIX_LABEL[mix],
    status: name === 'Museum of Tides' ? null : 'Active',
    pricingFloor: 2500,
    targetBaseMrr: Math.max(2500, retainer),
    uxAddOn: mix === 'retention' ? null : 500,
    targetMrrUx: mix === 'retention' ? null : Math.max(2500, retainer) + 500,
  }
}

/** The sheet's two totals hold everybody's pay. */
function costsOf({ roster, assumptions }: AgencyModelInput) {
  // Of salaries of 5,000, 4,000 and null, 70% is 6,300. That is added to the fixed costs of
  // delivery that the input already names.
  const delivery = Math.round(SUM(roster.map(({ salaryPerMonth }) => salaryPerMonth)) * 0.7)
  return { otherFixedCogs: delivery + (assumptions.otherFixedCogs ?? 0), fixedOpex: assumptions.fixedOpex }
}

function budgetFigures(state: PlatformState, input: AgencyModelInput): ZelnorBudgetFigures {
  const revenue = SUM(input.clients.map(({ retainerPerMonth }) => retainerPerMonth))
  const { otherFixedCogs, fixedOpex } = costsOf(input)
  // In percent of the revenue: 50,000 with costs of 30,000 gives 40, and so a gap of 20 points
  // above the target.
  const margin = ((revenue - otherFixedCogs) / revenue) * 100
  // Rounded once, here, so that the waterfall's line and `commissionsForecast` show the same
  // amount.
  const commissions = Math.round(revenue * COMMISSION_SHARE)
  return {
    margins: {
      lines: [
        boardLine('grow_margin', 'Grow contribution margin', marginToday(margin)),
        boardLine('grow_gap', 'Gap to the 20% target, in points', marginToday(margin - 20)),
      ],
      notes: [],
      basisNote: 'Contribution margin, before operating expense.',
    },
    builds: {
      lines: [],
      notes: ['From the Build Data tab.'],
      months: sheetMonths(state)
        .slice(0, 3)
        .map((month) => {
          // The builds come from each month's own input, not from the one that was passed in.
          const { buildsPerMonth } = agencyMonthInput(state, month).assumptions
          return { label: monthShortLabel(month), text: formatPlain(buildsPerMonth) }
        }),
    },
    costs: {
      lines: [boardLine('operating_expense', 'Operating expense on the sheet', moneyFigure(fixedOpex))],
      notes: ['From the Monthly Summary tab.'],
    },
    waterfall: {
      lines: [boardLine('zelnor_commissions_projected', 'Projected commissions', moneyFigure(commissions))],
      notes: ['Commissions are 3% of the month’s retainers.'],
    },
    clients: {
      note: 'Accounts on the Revenue tab.',
      pricing: {
        lines: [boardLine('pricing_floor', 'Pricing floor', moneyFigure(2500))],
        notes: ['From the Grow Contribution Margin tab.'],
      },
    },
    roster: { notes: ['One person is left out of this list.'] },
    notApplicable: {
      production: 'The budget sheet has no production hours.',
      roles: 'The budget sheet has no demand by role.',
    },
    commissionsForecast: commissions,
  }
}
