import type { ValueRowFocus } from '../role-performance/focus-target'
import type { CapacityCockpitView } from './capacity-cockpit-view'

export const ALL_FIGURES = ['revenue', 'labor', 'profit', 'margin'] as const
export const REVENUE_ONLY = ['revenue'] as const
export type CockpitFigure = (typeof ALL_FIGURES)[number]
export type CockpitFigures = Readonly<Record<CockpitFigure, number | null>>

export type CockpitGrouping = 'client' | 'role' | 'person'
export type MarginOrder = 'desc' | 'asc'

export type CockpitValueRow = CockpitFigures & { readonly key: string; readonly name: string }

const NO_FIGURES: CockpitFigures = { revenue: null, labor: null, profit: null, margin: null }

export function cockpitValueRows(view: CapacityCockpitView, grouping: CockpitGrouping): readonly CockpitValueRow[] {
  if (grouping === 'client') return view.clients.map((client, place) => ({ key: `client:${place}`, ...client }))
  const entries = grouping === 'role' ? view.roles : view.persons
  return entries.map(({ label, labor }, place) => ({ ...NO_FIGURES, key: `${grouping}:${place}`, name: label, labor }))
}

/** The clients without what salaries would tell. */
export function revenueOnlyRows({ clients }: CapacityCockpitView): readonly CockpitValueRow[] {
  return clients.map(({ name, revenue }, place) => ({ ...NO_FIGURES, key: `client:${place}`, name, revenue }))
}

/** Revenue isn't split by person, so roles and people have a total of their labour alone. */
export function cockpitValueTotals(view: CapacityCockpitView, grouping: CockpitGrouping): CockpitFigures {
  return grouping === 'client' ? view.tiles : { ...NO_FIGURES, labor: view.tiles.labor }
}

/** Rows without a margin stand last in both orders. Where margins don't decide, the higher labour stands first. */
export function sortByMargin(rows: readonly CockpitValueRow[], order: MarginOrder): readonly CockpitValueRow[] {
  const direction = order === 'desc' ? -1 : 1
  return rows.toSorted((one, other) => {
    if (one.margin === other.margin) return byLabor(one, other)
    if (one.margin === null) return 1
    if (other.margin === null) return -1
    return direction * (one.margin - other.margin)
  })
}

function byLabor(one: CockpitValueRow, other: CockpitValueRow): number {
  if (one.labor === other.labor) return 0
  return (other.labor ?? Number.NEGATIVE_INFINITY) > (one.labor ?? Number.NEGATIVE_INFINITY) ? 1 : -1
}

/** How role performance names the person at this place of the list. */
const valueNumber = (place: number) => String(place + 1)

/** Where each row opens role performance, by the row's key. */
export function valueRowFocuses({ roles, persons }: CapacityCockpitView): ReadonlyMap<string, ValueRowFocus> {
  const focuses = new Map<string, ValueRowFocus>()
  persons.forEach((_, place) => {
    focuses.set(`person:${place}`, { kind: 'person', person: valueNumber(place) })
  })
  roles.forEach(({ role }, place) => {
    if (role === undefined) return
    const people = persons.flatMap((person, at) => (person.role === role ? [valueNumber(at)] : []))
    focuses.set(`role:${place}`, { kind: 'role', role, people })
  })
  return focuses
}
