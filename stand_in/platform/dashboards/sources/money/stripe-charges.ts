/*
 * Hands the whole read to chargesFor and binds its result.
 */
import { type BoardSource, bound } from '../../board-source'
import { chargesFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.charges',
  read: (read) => bound(chargesFor(read)),
}
