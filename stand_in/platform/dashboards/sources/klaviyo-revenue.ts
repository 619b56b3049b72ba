/*
 * Answers with the weekly figures that klaviyoWeeks works out.
 */
import { type BoardSource, bound } from '../board-source'
import { klaviyoWeeks } from '../klaviyo-weeks'

export const SOURCE: BoardSource = {
  id: 'klaviyo.revenue',
  read: (read) => bound(klaviyoWeeks(read)),
}
