/*
 * Binds the payouts that payoutsFor returns for the read.
 */
import { type BoardSource, bound } from '../../board-source'
import { payoutsFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.payouts',
  read: (read) => bound(payoutsFor(read)),
}
