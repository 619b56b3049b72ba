/*
 * Makes up customers for the ledger's orders, which carry no buyer. Orders are handed out in the
 * order of time, each to a new customer or to one who already exists, and the finished list is
 * sorted by sales. Every choice is drawn from the order's id, so the same orders give the same
 * people.
 */
import { defineStore } from '../../state'
import { chance } from '../chance'
import { revenueCents, type ShopOrder, shopLedger } from './shop-ledger'

/** Who bought in the web shop. A first order makes a customer, and any other one is somebody's who is known. */
export type ShopCustomer = {
  readonly name: string
  readonly city: string
  readonly region: string
  readonly country: string
  /** The day of the first order. */
  readonly since: string
  readonly orders: ShopOrder[]
}

const FIRST_NAMES = ['Anna', 'Bjarne', 'Carla', 'Dario', 'Eline', 'Farid', 'Greta', 'Hugo', 'Ingrid', 'Jonas', 'Kaja']
const LAST_NAMES = [
  'Aas',
  'Bakker',
  'Costa',
  'Dahl',
  'Egger',
  'Ferrari',
  'Groot',
  'Hansen',
  'Ivanova',
  'Jensen',
  'Kaur',
]
const CITIES = [
  { city: 'Bergen', region: 'Vestland', country: 'Norway' },
  { city: 'Utrecht', region: 'Utrecht', country: 'Netherlands' },
  { city: 'Valencia', region: 'Valencia', country: 'Spain' },
  { city: 'Leeds', region: 'England', country: 'United Kingdom' },
  { city: 'Dresden', region: 'Saxony', country: 'Germany' },
] as const

export const shopCustomers = defineStore((state) => {
  let known: { readonly day: string; readonly customers: readonly ShopCustomer[] } | null = null

  return {
    /** All of them up to today, the one with the largest sales first. */
    all(): readonly ShopCustomer[] {
      const ledger = shopLedger(state)
      const day = ledger.today()
      // The list is rebuilt only when the day changes. Until then callers share one array, so
      // sorting or changing it in place would affect them all.
      if (known?.day !== day) {
        const orders = ledger.days({ start: ledger.firstDay, end: day }).flatMap((each) => each.orders)
        known = { day, customers: customersOf(orders) }
      }
      return known.customers
    },
  }
})

function customersOf(orders: readonly ShopOrder[]): ShopCustomer[] {
  const customers: ShopCustomer[] = []
  for (const order of orders) {
    // Squaring the draw favours low positions, which are the earliest customers: with 100 of them,
    // a draw of 0.5 picks number 25, not 50. While the list is still empty nothing is found, so
    // even an order that isn't a first one makes a customer.
    const regular = order.isFirst ? undefined : customers[Math.floor(chance(`${order.id} by`) ** 2 * customers.length)]
    if (regular) regular.orders.push(order)
    else customers.push(newCustomer(order))
  }
  // Sorting has to wait until the orders are handed out, since the draw above relies on the order
  // of arrival.
  return customers.sort((a, b) => revenueCents(b.orders) - revenueCents(a.orders))
}

function newCustomer(order: ShopOrder): ShopCustomer {
  // Eleven first and eleven last names make 121 pairs, so two customers can share a name, and it
  // can't serve as a key.
  const pick = <Item>(items: readonly Item[], what: string) => items[Math.floor(chance(order.id + what) * items.length)]
  const place = pick(CITIES, 'city') ?? CITIES[0]
  return {
    name: `${pick(FIRST_NAMES, 'first')} ${pick(LAST_NAMES, 'last')}`,
    ...place,
    since: order.date,
    orders: [order],
  }
}
