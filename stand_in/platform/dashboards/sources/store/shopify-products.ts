/*
 * Lists the shop's product titles with a fixed vendor and status; the read is not consulted.
 */
import { type BoardSource, bound } from '../../board-source'
import { SHOP_PRODUCTS } from '../../shop/shop-ledger'

export const SOURCE: BoardSource = {
  id: 'shopify.products',
  read: () => bound({ products: SHOP_PRODUCTS.map(({ title }) => ({ title, vendor: 'Tidewell', status: 'active' })) }),
}
