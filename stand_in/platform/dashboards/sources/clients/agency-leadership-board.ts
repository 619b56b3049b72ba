import { A2UI_ACCESS_DENIED } from '../../../../../src/web_parts/board/contract/bound-answer'
import { buildLeadershipBoardFromSource } from '../../../../../src/web_parts/board/leadership/payload/build-board-from-source'
import type {
  LeadershipBoardSource,
  LeadershipMonthSource,
} from '../../../../../src/web_parts/board/leadership/payload/leadership-source'
import { capacityCockpit } from '../../agency-cockpits'
import { type BoardSource, bound, failed } from '../../board-source'
import { editingOf, isEditable } from '../../leadership/leadership-command'
import { leadershipSource } from '../../leadership/leadership-source'
import { zelnorBudgetSource } from '../../leadership/zelnor-budget-source'

/** The agency has several sheets: this one has the cockpit's layout. */
export const COCKPIT_SPREADSHEET_ID = 'tidewell-cockpit'
/** Its hours can't be read, because Harvest isn't connected to it. */
export const UNCONNECTED_COCKPIT_ID = 'tidewell-cockpit-unconnected'
/** Harvest refuses to read its hours. */
export const UNREAD_HOURS_SPREADSHEET_ID = 'tidewell-planning-unread'

/** An agency's month as one page, for those who lead it. A cockpit is for everybody, without the salaries. */
export const SOURCE: BoardSource = {
  id: 'agency.leadership_board',
  read({ state, caller, params }) {
    if (params.capacity_app === true) return bound(capacityCockpit(state, caller))
    if (caller.role !== 'owner' && caller.role !== 'admin') return failed(A2UI_ACCESS_DENIED)
    const month = typeof params.month === 'string' ? params.month : undefined
    const sheet = params.spreadsheet_id
    const source =
      params.zelnor_spreadsheet_id === undefined
        ? withHoursOf(sheet, leadershipSource(state, month))
        : zelnorBudgetSource(state, month, params.zelnor_excluded_people)
    const cockpit = sheet === COCKPIT_SPREADSHEET_ID || sheet === UNCONNECTED_COCKPIT_ID
    const board = buildLeadershipBoardFromSource(source, { cockpit })
    // The rows of a carried month are changed in the month that they come from.
    const isChangeable = isEditable(state) && source.carriedFrom === undefined
    return bound({ board, viewerMayEdit: true, ...(isChangeable && { editing: editingOf(source) }) })
  },
}

function withHoursOf(sheet: unknown, source: LeadershipBoardSource): LeadershipBoardSource {
  if (sheet !== UNCONNECTED_COCKPIT_ID && sheet !== UNREAD_HOURS_SPREADSHEET_ID) return source
  const { harvest: _, current, previous, ...others } = source
  if (sheet === UNCONNECTED_COCKPIT_ID) {
    return { ...others, current: withoutHours(current), previous: previous && withoutHours(previous) }
  }
  return {
    ...{ ...others, previous, current: withoutHours(current) },
    harvest: { status: 'not_read', reason: 'Harvest didn’t answer, so this month has no hours.' },
  }
}

function withoutHours({ input, ...month }: LeadershipMonthSource): LeadershipMonthSource {
  return {
    ...month,
    input: {
      ...input,
      clients: input.clients.map((client) => ({ ...client, actualHours: null })),
      roster: input.roster.map((member) => ({ ...member, actualHours: null })),
      production: input.production.map((row) => ({ ...row, inHouseHoursUsed: null })),
    },
  }
}
