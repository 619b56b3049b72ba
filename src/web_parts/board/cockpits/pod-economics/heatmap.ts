import type { PodEconomicsBrand, PodEconomicsPerson } from './pod-economics-view'

/** One row of the map: a person and every brand, in the order of the brands. */
export type HeatmapPerson = {
  readonly name: string
  /** Concepts a week. */
  readonly conceptsByBrand: readonly (number | null)[]
  /** From 0 to 1, beside the highest cost of anybody for any brand. `null` where the cost isn't known. */
  readonly costLevelByBrand: readonly (number | null)[]
}

/** Who makes concepts, in the order of the roster. */
export function heatmapPeople(people: readonly PodEconomicsPerson[]): readonly HeatmapPerson[] {
  const makers = people.filter(({ conceptsByBrand }) => conceptsByBrand.some(Boolean))
  const highest = makers.reduce((most, { costByBrand }) => Math.max(most, ...costByBrand.map((cost) => cost ?? 0)), 0)
  return makers.map(({ name, conceptsByBrand, costByBrand }) => ({
    name,
    conceptsByBrand,
    costLevelByBrand: costByBrand.map((cost) => (cost === null ? null : cost / (highest || 1))),
  }))
}

/** Concepts a week for each brand. */
export function touchesPerBrand(
  brands: readonly PodEconomicsBrand[],
  people: readonly HeatmapPerson[],
): readonly number[] {
  return brands.map((_, place) => people.reduce((sum, { conceptsByBrand }) => sum + (conceptsByBrand[place] ?? 0), 0))
}

/** From 1 to 4, as the legend names them. */
export function conceptLevel(concepts: number): number {
  return 1 + [2, 4, 8].filter((limit) => concepts >= limit).length
}

export function costBand(costLevel: number): number {
  return Math.min(4, Math.max(1, Math.ceil(costLevel * 4)))
}
