import { addDays } from '../../../src/renderer/shared/dates/day-text'
import type { Dataset } from '../../../src/web_parts/board/data/datasets/tabular-dataset'
import { AGENT_DATASET_VERSIONS_KEPT } from '../../../src/web_parts/board/data/registry/agent-dataset-params'
import { type BoardRead, failed } from './board-source'
import { chance } from './chance'
import { cutToParams } from './tabular-answer'

/** What the agent Tender publishes every day: the calls for tender that it found open, by city. */

export type PublishedVersion = { readonly day: string; readonly dataset: Dataset }

const NAME = 'open tenders'
const CITIES = ['Bergen', 'Ghent', 'Leeds', 'Lisbon', 'Ostrava', 'Valencia']

/** Newest last. */
function versionsOf({ state, params }: BoardRead): readonly PublishedVersion[] | null {
  if (params.name !== NAME) return null
  const today = new Date(state.now()).toISOString().slice(0, 10)
  return Array.from({ length: AGENT_DATASET_VERSIONS_KEPT }, (_, index) => {
    const day = addDays(today, index + 1 - AGENT_DATASET_VERSIONS_KEPT)
    return { day, dataset: tendersOn(day) }
  })
}

function tendersOn(day: string): Dataset {
  return {
    columns: [
      { key: 'title', label: 'Tender', type: 'string' },
      { key: 'city', label: 'City', type: 'string' },
      { key: 'closes', label: 'Closes', type: 'date' },
      { key: 'budget', label: 'Budget', type: 'number', format: 'currency', currency: 'EUR' },
    ],
    rows: Array.from({ length: 8 + Math.floor(9 * chance(`tenders ${day}`)) }, (_, index) => {
      const seed = `tender ${day} ${index}`
      return {
        title: `${['Concert hall', 'School', 'Library', 'Office'][index % 4]} ${index + 1}`,
        city: CITIES[Math.floor(chance(seed) * CITIES.length)] ?? null,
        closes: addDays(day, 5 + Math.floor(40 * chance(`${seed} closes`))),
        // Some calls name no budget.
        budget: index % 5 === 4 ? null : 1000 * Math.round(8 + 90 * chance(`${seed} budget`)),
      }
    }),
  }
}

/** The versions that an entry reads, each with the rows that it asks for. */
export function readVersions(read: BoardRead): readonly PublishedVersion[] | ReturnType<typeof failed> {
  const versions = versionsOf(read)
  if (!versions) return failed('No dataset of this name is published here.')
  const cut: PublishedVersion[] = []
  for (const { day, dataset } of versions) {
    const kept = cutToParams(dataset, read.params)
    if (!('reason' in kept)) cut.push({ day, dataset: kept })
    // The newest version decides: an older one may not have had the value yet.
    else if (day === versions.at(-1)?.day) return failed(kept.reason)
  }
  return cut
}

/** One figure of a version. Empty cells are left out. */
export function figureOf({ columns, rows }: Dataset, { aggregate, column: name }: BoardRead['params']): number | null {
  const column = columns.find(({ key, label }) => key === name || label === name)
  const cells = column ? rows.flatMap((row) => row[column.key] ?? []) : rows
  if (aggregate === 'count') return cells.length
  const numbers = cells.filter((cell) => typeof cell === 'number')
  const sum = numbers.reduce((all, each) => all + each, 0)
  if (aggregate === 'sum') return sum
  return numbers.length > 0 ? sum / numbers.length : null
}
