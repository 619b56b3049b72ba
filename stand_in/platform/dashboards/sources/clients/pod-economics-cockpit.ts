/*
 * Answers with the linked sheet of the pod economics. The caller's role is checked first, so for
 * other roles the sheet is not even built.
 */
import { A2UI_ACCESS_DENIED } from '../../../../../src/web_parts/board/contract/bound-answer'
import { type BoardSource, bound, failed } from '../../board-source'
import { linkedSheet } from '../../pod-economics'

/** For owners and admins alone, since it names salaries. */
export const SOURCE: BoardSource = {
  id: 'zarn.pod_economics_cockpit',
  read({ state, caller }) {
    if (caller.role !== 'owner' && caller.role !== 'admin') return failed(A2UI_ACCESS_DENIED)
    return bound({ state: 'ready', view: linkedSheet(state) })
  },
}
