import { A2UI_ACCESS_DENIED } from '../../../../../src/web_parts/board/contract/bound-answer'
import { buildLeadershipBoardFromSource } from '../../../../../src/web_parts/board/leadership/payload/build-board-from-source'
import { capacityCockpit } from '../../agency-cockpits'
import { type BoardSource, bound, failed } from '../../board-source'
import { editingOf, isEditable } from '../../leadership/leadership-command'
import { leadershipSource } from '../../leadership/leadership-source'
import { zelnorBudgetSource } from '../../leadership/zelnor-budget-source'

/** The agency has two sheets: this one has the cockpit's layout. */
export const COCKPIT_SPREADSHEET_ID = 'tidewell-cockpit'

/** An agency's month as one page, for those who lead it. A cockpit is for everybody, without the salaries. */
export const SOURCE: BoardSource = {
  id: 'agency.leadership_board',
  read({ state, caller, params }) {
    if (params.capacity_app === true) return bound(capacityCockpit(state, caller))
    if (caller.role !== 'owner' && caller.role !== 'admin') return failed(A2UI_ACCESS_DENIED)
    const month = typeof params.month === 'string' ? params.month : undefined
    const source =
      params.zelnor_spreadsheet_id === undefined
        ? leadershipSource(state, month)
        : zelnorBudgetSource(state, month, params.zelnor_excluded_people)
    const cockpit = params.spreadsheet_id === COCKPIT_SPREADSHEET_ID
    const board = buildLeadershipBoardFromSource(source, { cockpit })
    return bound({ board, viewerMayEdit: true, ...(isEditable(state) && { editing: editingOf(source) }) })
  },
}
