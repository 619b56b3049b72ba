import { type BoardSource, bound } from '../../board-source'
import { klaviyoClients } from '../../klaviyo-clients'
import { klaviyoDaysOf } from '../../klaviyo-days'
import { klaviyoWeeks } from '../../klaviyo-weeks'

export const SOURCE: BoardSource = {
  id: 'klaviyo.revenue',
  read: (read) =>
    bound(read.params.grain === 'week' ? klaviyoWeeks(read) : { ...klaviyoClients(read), ...klaviyoDaysOf(read) }),
}
