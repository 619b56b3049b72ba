import { addDays, weekdayOf } from '../../../../src/renderer/shared/dates/day-text'
import { stableId } from '../../company/stable-id'
import { defineStore } from '../../state'
import { chance } from '../chance'

/**
 * Tidewell's web shop for panels and measuring kits, day by day. Every shop, payment, advertising and email figure of
 * a board is worked out from these orders and visits, so that boards agree with each other. Money is in cents.
 */

export type ShopStore = {
  readonly id: string
  readonly label: string
  readonly address: string
  readonly client: { readonly id: string; readonly name: string }
  /** Several for the store that ships abroad. Combined figures leave it out, since they have one currency. */
  readonly currencies: readonly [string, ...string[]]
  /** On an ordinary day. */
  readonly visits: number
}

export type ShopOrder = {
  readonly id: string
  readonly date: string
  readonly product: ShopProduct
  readonly units: number
  readonly currency: string
  readonly amountCents: number
  readonly refundedCents: number
  readonly isFirst: boolean
  /** The email that brought it. */
  readonly email: 'campaign' | 'flow' | null
}

export type ShopDay = {
  readonly date: string
  readonly store: ShopStore
  readonly orders: readonly ShopOrder[]
  readonly sessions: number
  readonly bouncedSessions: number
  /** Sessions that came this far. Those that completed a checkout are the orders. */
  readonly addedToCart: number
  readonly reachedCheckout: number
}

export type ShopProduct = { readonly title: string; readonly category: string; readonly priceCents: number }

export type Days = { readonly start: string; readonly end: string }

/** Two years, and enough before them for any period to have an earlier one. */
const KEPT_DAYS = 2 * 366 + 100
const SHIPS_ABROAD = ['EUR', 'GBP'] as const

export const SHOP_PRODUCTS: readonly [ShopProduct, ...ShopProduct[]] = [
  { title: 'Wall panel, oak', category: 'Panels', priceCents: 12_900 },
  { title: 'Wall panel, felt', category: 'Panels', priceCents: 8_950 },
  { title: 'Ceiling baffle', category: 'Panels', priceCents: 15_400 },
  { title: 'Corner trap', category: 'Panels', priceCents: 6_990 },
  { title: 'Sound level meter', category: 'Measuring', priceCents: 24_900 },
  { title: 'Reverberation kit', category: 'Measuring', priceCents: 41_500 },
  { title: 'Measurement microphone', category: 'Measuring', priceCents: 18_250 },
  { title: 'Door seal set', category: 'Accessories', priceCents: 3_495 },
]

export const shopLedger = defineStore(({ company, startedAt, now }) => {
  const today = () => utcDay(now())
  const firstDay = addDays(utcDay(startedAt), -KEPT_DAYS)

  function store(label: string, clientName: string, visits: number, currencies: ShopStore['currencies'] = ['EUR']) {
    const client = company.clients.find(({ name }) => name === clientName)
    if (!client) throw new Error(`The shop's client ${clientName} is none of the company's`)
    const address = `${label.toLowerCase().replaceAll(' ', '-')}.shop.example.com`
    return { id: stableId('shop store', label), label, address, client, currencies, visits }
  }

  const stores: readonly ShopStore[] = [
    store('Harbour Hall', 'Harbour Hall', 240),
    store('Harbour Hall Studio', 'Harbour Hall', 90),
    store('Conservatory', 'Ostrava Conservatory', 150),
    store('Alameda', 'Alameda School', 110),
    store('Sundial', 'Sundial Hotels', 130, SHIPS_ABROAD),
    // It has opened, and nobody has bought anything yet.
    store('Kiyose', 'Kiyose Library', 0),
  ]

  /** Clients whose shop runs elsewhere: nothing is known of them but what their emails sell. */
  const emailsOnly: readonly ShopStore[] = [
    store('Larkfield', 'Larkfield Hospital', 60),
    store('Grain Street', 'Grain Street Offices', 40),
  ]

  const known = new Map<string, ShopDay>()

  function dayOf(of: ShopStore, date: string): ShopDay {
    const key = `${of.id} ${date}`
    const day = known.get(key) ?? createDay(of, date)
    known.set(key, day)
    return day
  }

  return {
    stores,
    emailsOnly,
    today,
    firstDay,
    /** Every store's days, or those of some, in the order of time. Nothing is known of days to come. */
    days({ start, end }: Days, of: readonly ShopStore[] = stores.filter(sellsInOneCurrency)): ShopDay[] {
      const last = end < today() ? end : today()
      const days: ShopDay[] = []
      for (let date = start > firstDay ? start : firstDay; date <= last; date = addDays(date, 1)) {
        for (const each of of) days.push(dayOf(each, date))
      }
      return days
    },
  }
})

function utcDay(moment: number): string {
  return new Date(moment).toISOString().slice(0, 10)
}

export function sellsInOneCurrency({ currencies }: ShopStore): boolean {
  return currencies.length === 1
}

/** Of the orders of some days. */
export function revenueCents(orders: readonly ShopOrder[]): number {
  return orders.reduce((sum, order) => sum + order.amountCents, 0)
}

function createDay(store: ShopStore, date: string): ShopDay {
  const seed = `${store.label} ${date}`
  const isWeekend = [0, 6].includes(weekdayOf(date) ?? 1)
  const yearsSince2020 = Date.parse(date) / (365.25 * 86_400_000) - 50
  const season = 1 + 0.18 * Math.cos((Number(date.slice(5, 7)) - 11) * (Math.PI / 6))
  const pace = season * (1 + 0.06 * yearsSince2020) * (isWeekend ? 0.7 : 1)
  const sessions = Math.round(store.visits * pace * (0.8 + 0.4 * chance(seed)))
  const orders = Array.from({ length: Math.round(sessions * (0.018 + 0.014 * chance(`${seed} sold`))) }, (_, index) =>
    createOrder(store, date, index),
  )
  const reachedCheckout = Math.round(orders.length * (1.5 + 0.4 * chance(`${seed} checkout`)))
  return {
    date,
    store,
    orders,
    sessions,
    bouncedSessions: Math.round(sessions * (0.36 + 0.12 * chance(`${seed} bounced`))),
    addedToCart: Math.round(reachedCheckout * (1.6 + 0.5 * chance(`${seed} cart`))),
    reachedCheckout,
  }
}

function createOrder(store: ShopStore, date: string, index: number): ShopOrder {
  const seed = `${store.label} ${date} ${index}`
  const product = SHOP_PRODUCTS[Math.floor(chance(seed) * SHOP_PRODUCTS.length)] ?? SHOP_PRODUCTS[0]
  const units = 1 + Math.floor(chance(`${seed} units`) ** 3 * 5)
  const amountCents = product.priceCents * units
  const email = chance(`${seed} email`)
  return {
    id: stableId('shop order', seed),
    date,
    product,
    units,
    currency: store.currencies[Math.floor(chance(`${seed} abroad`) * store.currencies.length)] ?? store.currencies[0],
    amountCents,
    refundedCents: chance(`${seed} refund`) < 0.03 ? amountCents : 0,
    isFirst: chance(`${seed} first`) < 0.62,
    email: email < 0.14 ? 'campaign' : email < 0.29 ? 'flow' : null,
  }
}
