/*
 * Leaves the pacing figures to pacingFor and binds them unchanged.
 */
import { type BoardSource, bound } from '../../board-source'
import { pacingFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.pacing',
  read: (read) => bound(pacingFor(read)),
}
