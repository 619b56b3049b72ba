/*
 * Hands the read to subscriptionsFor and binds the result as it is.
 */
import { type BoardSource, bound } from '../../board-source'
import { subscriptionsFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.subscriptions',
  read: (read) => bound(subscriptionsFor(read)),
}
