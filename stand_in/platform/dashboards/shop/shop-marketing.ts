import { chance } from '../chance'
import type { ShopDay } from './shop-ledger'
import { visitsOf } from './shop-visits'

/** What a day's visits from advertisements cost, and the emails that were sent on it. */

export type EmailSums = {
  readonly delivered: number
  readonly opened: number
  readonly clicked: number
  readonly ordered: number
  readonly revenueCents: number
}

export function adSpendCents(day: ShopDay): number {
  const centsPerVisit = 42 + Math.round(28 * chance(`${day.store.label} ${day.date} ads`))
  const visits = visitsOf(day).filter(({ channel }) => channel === 'Paid Social')
  return visits.reduce((sum, { sessions }) => sum + sessions * centsPerVisit, 0)
}

/** Orders and revenue are those that an email brought. */
export function emailSumsOf(day: ShopDay): EmailSums {
  const orders = day.orders.filter(({ email }) => email !== null)
  const seed = `${day.store.label} ${day.date} emails`
  const clicked = Math.round(day.sessions * (0.05 + 0.03 * chance(seed))) + orders.length
  const opened = Math.round(clicked * (7 + 4 * chance(`${seed} opened`)))
  return {
    delivered: Math.round(opened * (2.1 + 0.6 * chance(`${seed} delivered`))),
    opened,
    clicked,
    ordered: orders.length,
    revenueCents: orders.reduce((sum, { amountCents }) => sum + amountCents, 0),
  }
}
