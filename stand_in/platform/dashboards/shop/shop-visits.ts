/*
 * Splits a shop day's sessions into groups that share a channel, device and country, each with its
 * own counts and revenue. visitsOf answers from a cache and calls splitVisits for a day it hasn't
 * met; splitVisits places the sessions one by one with weighted draws. The landing page follows
 * from the other three, so it never divides a group further.
 */
import { chances } from '../chance'
import type { ShopDay } from './shop-ledger'

/** Where a day's visits came from. They add up to the day's own figures, by whatever they are told apart. */
export type ShopVisits = {
  readonly date: string
  readonly channel: string
  readonly device: string
  readonly country: string
  readonly landingPage: string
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

const CHANNEL_WEIGHTS = [38, 24, 18, 12, 8]
const DEVICE_WEIGHTS = [52, 42, 6]
const COUNTRY_WEIGHTS = [34, 20, 16, 14, 12, 4]
const EMAIL = CHANNELS.indexOf('Email')

/**
 * Keyed by the day object itself: the same object gets the same array back, while an equal copy is
 * split anew. Being weak, the map doesn't keep a day alive.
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
  const groups: ShopVisits[] = []
  for (let index = 0; index < day.sessions; index += 1) {
    const order = day.orders[index]
    // An order with an email takes no draw here, so its session uses two numbers and the others
    // three. Adding or skipping a draw changes the numbers that later sessions get.
    const channel = order?.email ? EMAIL : placeOf(CHANNEL_WEIGHTS, next())
    const device = placeOf(DEVICE_WEIGHTS, next())
    const country = placeOf(COUNTRY_WEIGHTS, next())
    // Gives each combination its own number from 0 to 89: channel 2, device 1 and country 3 make
    // (2 * 3 + 1) * 6 + 3 = 45.
    const place = (channel * DEVICES.length + device) * COUNTRIES.length + country
    const of = groups[place] ?? {
      date: day.date,
      channel: CHANNELS[channel] ?? CHANNELS[0],
      device: DEVICES[device] ?? DEVICES[0],
      country: COUNTRIES[country] ?? COUNTRIES[0],
      landingPage: LANDING_PAGES[(channel + device + country) % LANDING_PAGES.length] ?? LANDING_PAGES[0],
      ...{ sessions: 0, engagedSessions: 0, addToCarts: 0, checkouts: 0, purchases: 0, revenueCents: 0 },
    }
    groups[place] = of
    of.sessions += 1
    // Bounced sessions are the last ones: of 10 sessions with 4 bounced, indexes 0 to 5 count as
    // engaged.
    if (index < day.sessions - day.bouncedSessions) of.engagedSessions += 1
    if (index < day.addedToCart) of.addToCarts += 1
    if (index < day.reachedCheckout) of.checkouts += 1
    if (order) {
      of.purchases += 1
      of.revenueCents += order.amountCents
    }
  }
  // Places that no session fell on are holes in the array, and the filter drops them.
  return groups.filter(Boolean)
}

/** Which of some weights, that add up to 100, a number from 0 to 1 falls on. */
function placeOf(weights: readonly number[], share: number): number {
  // With the channel weights, 0.5 starts at 50, leaves 12 after 38 and -12 after 24, so it falls
  // on index 1. The share must stay below 1, because exactly 1 ends at 0 and finds no index.
  let left = share * 100
  return weights.findIndex((weight) => {
    left -= weight
    return left < 0
  })
}
