/*
 * Answers with weekly figures for the grain 'week', and otherwise with client and day figures
 * merged, where klaviyoDaysOf wins on equal keys.
 */
import { type BoardSource, bound } from '../../board-source'
import { klaviyoClients } from '../../shop/klaviyo-clients'
import { klaviyoDaysOf } from '../../shop/klaviyo-days'
import { klaviyoWeeks } from '../../shop/klaviyo-weeks'

export const SOURCE: BoardSource = {
  id: 'klaviyo.revenue',
  read: (read) =>
    bound(read.params.grain === 'week' ? klaviyoWeeks(read) : { ...klaviyoClients(read), ...klaviyoDaysOf(read) }),
}
