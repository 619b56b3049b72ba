/*
 * Answers with what balanceFor works out for the read.
 */
import { type BoardSource, bound } from '../../board-source'
import { balanceFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.balance',
  read: (read) => bound(balanceFor(read)),
}
