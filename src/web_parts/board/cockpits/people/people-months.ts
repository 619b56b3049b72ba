import { type Amount, sumKnown } from '../../leadership/model/arithmetic'
import type { PeopleMonth, PeopleReviewPerson } from './people-review-view'

// What a month says about one person, and about a department.

export type KpisMet = { readonly met: number; readonly scored: number }

export function monthEntryOf({ months }: PeopleReviewPerson, month: string): PeopleMonth | undefined {
  return months.find((entry) => entry.month === month)
}

/** The newest months, the oldest of them first. */
export function lastMonths(months: readonly PeopleMonth[], span: number): readonly PeopleMonth[] {
  return months.slice(-span)
}

/** Null when nobody was scored. */
export function teamKpisMet(people: readonly PeopleReviewPerson[], month: string): KpisMet | null {
  const results = people.flatMap((person) => {
    const entry = monthEntryOf(person, month)
    return entry?.kind === 'data' ? [entry] : []
  })
  const scored = results.reduce((sum, result) => sum + result.scored, 0)
  return scored > 0 ? { scored, met: results.reduce((sum, result) => sum + result.met, 0) } : null
}

export function monthUnread(people: readonly PeopleReviewPerson[], month: string): boolean {
  return people.some((person) => (monthEntryOf(person, month)?.kind ?? 'unread') === 'unread')
}

export type TeamClientTotals = { readonly clients: number; readonly retainer: Amount; readonly bonus: Amount }

/** A client whom two people carry counts once. Null when nobody's clients are known. */
export function teamClientTotals(people: readonly PeopleReviewPerson[]): TeamClientTotals | null {
  const clients = new Map<string, { readonly retainer: Amount; readonly bonus: Amount }>()
  for (const client of people.flatMap((person) => person.clients ?? [])) {
    if (!clients.has(client.name)) clients.set(client.name, client)
  }
  if (clients.size === 0) return null
  const counted = [...clients.values()]
  return {
    clients: clients.size,
    retainer: sumKnown(counted.map(({ retainer }) => retainer)),
    bonus: sumKnown(counted.map(({ bonus }) => bonus)),
  }
}
