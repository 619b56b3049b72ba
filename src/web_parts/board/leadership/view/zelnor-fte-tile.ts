/*
 * Builds the FTE tile of a budget sheet's board from the month's demand and supply of people. With
 * both numbers it shows supply against demand, compares demand with the previous month, and
 * explains the headcount and the sum in the tip. With either one missing it shows a muted n/a, and
 * the tip says why, by the problem that the FTE result carries.
 */
import { monthLabel } from '../../contract/board-days'
import type { ZelnorFte } from '../model/agency-model'
import type { BoardViewContext } from './board-comparison'
import { figure } from './board-figures'
import { formatCount, formatPlain, NOT_AVAILABLE, plainChangeText, twoDecimals } from './figure-texts'
import { BOARD_FTE_TILE_LABEL, HEADCOUNT_PREFIX, KPI_CHIP } from './kpi-rules'
import type { BoardKpiTile } from './leadership-board-view'

export const ZELNOR_KPI_FTE_SOURCE_TIP =
  'The people on the Resource Mapping tab in this month, against what the retainer accounts need.'
const ZELNOR_BUDGET_ROSTER_LEFT_OUT_DAYS_UNREAD =
  'The Start and End Dates of the people this board leaves out couldn’t be read this time, so the FTE tile shows n/a. Read the sheet again to try once more.'

/** The team on the budget sheet in the month, against the accounts that it has to carry. */
export function zelnorFteTile({ current, previous, change }: BoardViewContext, fte: ZelnorFte): BoardKpiTile {
  const { demand, supply } = fte
  const tile = { key: 'fte', label: BOARD_FTE_TILE_LABEL, sourceTip: ZELNOR_KPI_FTE_SOURCE_TIP } as const
  // Only `null` counts as missing. A zero goes on and is drawn as a number.
  if (demand === null || supply === null) {
    const tipLines = [zelnorFteNoFigureSentence(fte, current.month)]
    return { ...tile, figure: figure(NOT_AVAILABLE, null, 'muted'), changePrefix: '', tipLines }
  }
  // Without a previous month, or without FTE numbers in it, `prior` is undefined: the headcount
  // line is left out and `change` gets no earlier demand.
  const prior = previous?.result.zelnorFte
  const { direction, format } = KPI_CHIP.fte
  // The chip follows demand alone, hence its "Demand " prefix, so a change in supply is told in
  // the tip instead. A supply of 9 and a demand of 8.5 make the figure's text from 9 first, then
  // 8.5.
  const headcount = prior ? plainChangeText(prior.supply, supply) : null
  return {
    ...tile,
    figure: figure(
      `${formatPlain(supply)} / ${twoDecimals(demand)}`,
      demand,
      'plain',
      change(demand, prior?.demand, direction, format),
    ),
    changePrefix: 'Demand ',
    tipLines: [...(headcount === null ? [] : [HEADCOUNT_PREFIX + headcount]), workedOut(fte)],
  }
}

/** "12 retainer accounts at 8.67 accounts per person". */
function workedOut({ accounts, capacity }: ZelnorFte): string {
  return `${formatCount(accounts)} retainer accounts at ${formatPlain(capacity)} accounts per person`
}

function zelnorFteNoFigureSentence(fte: ZelnorFte, month: string): string {
  const name = monthLabel(month)
  switch (fte.problem) {
    case 'roster_unread': {
      const unread = `The Resource Mapping tab’s team couldn’t be read, so there is no FTE figure for ${name}.`
      // `rosterProblem` may be absent, and the trim then removes the space left at the end.
      return `${unread} ${fte.rosterProblem ?? ''}`.trim()
    }
    case 'left_out_unread':
      // The reason that came with the result wins over the general sentence.
      return fte.leftOutProblem ?? ZELNOR_BUDGET_ROSTER_LEFT_OUT_DAYS_UNREAD
    case 'dates_unreadable': {
      const whose = fte.unreadable === 1 ? '1 person’s' : `${fte.unreadable} people’s`
      return `${whose} Start Date or End Date on the Resource Mapping tab can’t be read, so the board can’t tell who is on the team in ${name}.`
    }
    case 'no_team':
      return `No one on the Resource Mapping tab is on the team in ${name}, so there is no FTE figure for it.`
    // Any problem not named above ends here, so a new kind needs its own case or it is explained
    // as a lack of capacity and allocation.
    default:
      return `No one on the team in ${name} has a Capacity per FTE and a Grow allocation on the Resource Mapping tab, so there is no FTE demand for it.`
  }
}
