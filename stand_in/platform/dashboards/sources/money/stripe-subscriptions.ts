import { type BoardSource, bound } from '../../board-source'
import { subscriptionsFor } from '../../shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.subscriptions',
  read: (read) => bound(subscriptionsFor(read)),
}
