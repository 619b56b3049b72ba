/*
 * Binds the invoices that invoicesFor returns for the read.
 */
import { type BoardSource, bound } from '../../board-source'
import { invoicesFor } from '../../shop/shop-payments'

export const SOURCE: BoardSource = {
  id: 'stripe.invoices',
  read: (read) => bound(invoicesFor(read)),
}
