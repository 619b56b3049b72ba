/*
 * Splits a shop's day into visits by channel, device, country and landing page. `visitsOf` keeps
 * the result for each day object; `splitVisits` goes through the sessions one by one and counts
 * each in the group that its draws lead to.
 */
import { chances, pick } from './chance'
import type { ShopDay } from './shop-ledger'

/** Where a day's visits came from. They add up to the day's own figures, by whatever they are told apart. */
export type ShopVisits = {
  readonly date: string
  readonly channel: string
  readonly device: string
  readonly country: string
  readonly landingPage: string
  /**
   * The counts can be written because `splitVisits` raises them on objects that are already in its
   * map.
   */
  sessions: number
  engagedSessions: number
  addToCarts: number
  checkouts: number
  purchases: number
  revenueCents: number
}

const CHANNELS = ['Organic Search', 'Direct', 'Paid Social', 'Referral', 'Email'] as const
const DEVICES = ['desktop', 'mobile', 'tablet'] as const
const COUNTRIES = ['Germany', 'Norway', 'Netherlands', 'Spain', 'United Kingdom', 'Singapore'] as const
const LANDING_PAGES = ['/', '/panels', '/measuring-kits', '/guides/quiet-classrooms', '/sale'] as const

/**
 * Keyed by the object itself: an equal day in another object is split again. Callers share the
 * stored rows, so they mustn't change them.
 */
const known = new WeakMap<ShopDay, readonly ShopVisits[]>()

export function visitsOf(day: ShopDay): readonly ShopVisits[] {
  const visits = known.get(day) ?? splitVisits(day)
  known.set(day, visits)
  return visits
}

/** The first sessions came furthest: the orders, then the open checkouts, then the filled carts. */
function splitVisits(day: ShopDay): readonly ShopVisits[] {
  const next = chances(`${day.store.label} ${day.date} visits`)
  const groups = new Map<string, ShopVisits>()
  // Orders are matched to sessions by index, so purchases and revenue add up if the day has at
  // least as many sessions as orders.
  for (let index = 0; index < day.sessions; index += 1) {
    const order = day.orders[index]
    // An order from an email skips this draw, which shifts the later ones. Reordering the picks
    // would change the split.
    const channel = order?.email ? 'Email' : pick(CHANNELS, [38, 24, 18, 12, 8], next())
    const device = pick(DEVICES, [52, 42, 6], next())
    const country = pick(COUNTRIES, [34, 20, 16, 14, 12, 4], next())
    const landingPage = pick(LANDING_PAGES, [40, 26, 16, 12, 6], next())
    const key = `${channel} ${device} ${country} ${landingPage}`
    const of = groups.get(key) ?? {
      ...{ date: day.date, channel, device, country, landingPage },
      ...{ sessions: 0, engagedSessions: 0, addToCarts: 0, checkouts: 0, purchases: 0, revenueCents: 0 },
    }
    groups.set(key, of)
    of.sessions += 1
    // Bounces come last: with 40 of 100, sessions 0 to 59 are engaged.
    if (index < day.sessions - day.bouncedSessions) of.engagedSessions += 1
    if (index < day.addedToCart) of.addToCarts += 1
    if (index < day.reachedCheckout) of.checkouts += 1
    if (order) {
      of.purchases += 1
      of.revenueCents += order.amountCents
    }
  }
  return [...groups.values()]
}
