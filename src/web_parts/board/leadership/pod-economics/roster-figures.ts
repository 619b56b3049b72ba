/*
 * Works out the figures around the roster: the footer below the people, and the list of those who
 * cost money while idle. In the sums a null counts as 0, and concepts are rounded to hundredths
 * before they are shown. The roster's footer takes its idle cost from the model, while the spare
 * capacity adds up its own rows, so the two amounts need not match.
 */
import type { PodEconomicsModel, PodEconomicsPerson } from '../../cockpits/pod-economics/pod-economics-view'
import type { Amount } from '../model/arithmetic'

export type RosterFooterFigures = {
  readonly label: string
  /** Concepts a week. */
  readonly touches: number
  readonly idleCost: Amount
}

export function rosterFooter(people: readonly PodEconomicsPerson[], model: PodEconomicsModel): RosterFooterFigures {
  const blanks = people.filter(({ missing }) => missing !== null).length
  // Somebody with a few blanks counts in both lists: among the blank inputs of the label, and with
  // their concepts in the touches. Only "all" leaves a person out of the sum.
  const withInputs = people.filter(({ missing }) => missing !== 'all')
  return {
    label: `${people.length} rows · ${blanks} with blank inputs`,
    touches: hundredths(withInputs.reduce((total, { conceptsPerWeek }) => total + (conceptsPerWeek ?? 0), 0)),
    idleCost: model.idleCost,
  }
}

export type SpareCapacityRow = {
  readonly name: string
  readonly utilisationPct: number | null
  /** Concepts a week. */
  readonly free: number
  readonly freeLabel: string
  readonly idleCost: number
}

export type SpareCapacityFigures = {
  readonly rows: readonly SpareCapacityRow[]
  readonly footer: { readonly label: string; readonly freeLabel: string; readonly idleCost: number }
}

/** Who is paid for more than they make, the most expensive first. */
export function spareCapacity(people: readonly PodEconomicsPerson[]): SpareCapacityFigures {
  const rows = people
    .map(({ name, utilisationPct, capacityPerWeek, conceptsPerWeek, idlePerMonth }) => {
      // Goes below zero when more is made than the capacity: 4 less 5.5 gives -1.5. Such a row
      // stays if it has an idle cost, and lowers the footer's total.
      const free = hundredths((capacityPerWeek ?? 0) - (conceptsPerWeek ?? 0))
      return { name, utilisationPct, free, freeLabel: formatFreePerWeek(free), idleCost: idlePerMonth ?? 0 }
    })
    .filter(({ idleCost }) => idleCost > 0)
    .sort((one, other) => other.idleCost - one.idleCost)
  return {
    rows,
    footer: {
      label: `${rows.length} people`,
      freeLabel: formatFreePerWeek(rows.reduce((total, { free }) => total + free, 0)),
      idleCost: rows.reduce((total, { idleCost }) => total + idleCost, 0),
    },
  }
}

/** "3", "3.50". */
function formatFreePerWeek(free: number): string {
  // Rounded here too, because the footer passes a fresh sum of rounded rows: 1.1 + 2.2 becomes 3.3
  // and is written "3.30".
  const concepts = hundredths(free)
  return Number.isInteger(concepts) ? String(concepts) : concepts.toFixed(2)
}

/** Sums of fractions carry binary digits that nobody typed: 1.1 + 2.2. */
function hundredths(value: number): number {
  return Math.round(value * 100) / 100
}
