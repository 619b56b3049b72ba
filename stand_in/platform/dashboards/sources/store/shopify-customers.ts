/*
 * Lists customers with their place and number of orders. The list stops at 50, while the total and
 * the count of new accounts cover them all.
 */
import { type BoardSource, bound, controlOf } from '../../board-source'
import { shopCustomers } from '../../shop/shop-customers'

const MAX_LISTED = 50

/** A figure over chosen dates counts the accounts that were created in them. */
export const SOURCE: BoardSource = {
  id: 'shopify.customers',
  read({ state, params, days, controls }) {
    const customers = shopCustomers(state).all()
    // Without a date range in the controls or the params, newInRange and count are left out of the
    // answer.
    const hasRange = controlOf(controls, 'dateRange') !== undefined || params.date_range !== undefined
    const newInRange = customers.filter(({ since }) => since >= days.start && since <= days.end).length
    return bound({
      ...{ source: 'shopify.customers', total: customers.length, hasRange },
      ...(hasRange && { newInRange, count: newInRange }),
      customers: customers.slice(0, MAX_LISTED).map(({ name, city, country, orders }) => {
        // Counts all orders held for the customer, not just those of the chosen days.
        return { name, location: `${city}, ${country}`, ordersCount: orders.length }
      }),
    })
  },
}
