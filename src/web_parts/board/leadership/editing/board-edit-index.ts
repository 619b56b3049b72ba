/*
 * Applies a list of changes to a board's input and answers lookups on the result. The month is
 * built twice: with all changes for what is shown, and with additions alone for what the source
 * gives. Both builds keep their rows in a map by entity and key, so `valueIn` can read either one.
 * People, marks and row lists come from the shown build. The index is a snapshot, so a new input
 * or a new list of changes needs a new index.
 */
import { type AgencyModelInput, hasZelnorRoster, type ProductionPanel, type RosterRole } from '../model/agency-input'
import { cockpitAssumptionsOf, isAssumptionKey, isCockpitAssumptionKey } from '../model/assumptions'
import { rosterPerson } from '../model/team-roster'
import { applyLeadershipOverrides, commissionsScalePct, fieldValue } from '../overrides/apply-overrides'
import type {
  LeadershipOverride,
  OverrideEntity,
  OverrideMark,
  OverrideReference,
  OverrideTarget,
} from '../overrides/leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../overrides/override-fields'
import type { BoardRowKeys } from '../overrides/override-keys'
import { appliedRowKeys } from '../payload/build-board-from-source'

/** What every cell of a board shows, and what its source gives, while changes are on their way. */

export type CellValue = string | number | null

export type RosterIndexRow = {
  readonly key: string
  readonly person: string
  readonly role: RosterRole | null
  /** `null` for roles that carry no clients. */
  readonly accountsToday: number | null
  readonly listedTwice: boolean
}
export type ProductionIndexRow = { readonly key: string; readonly panel: ProductionPanel; readonly person: string }

export type BoardRowIndex = {
  readonly roster: readonly RosterIndexRow[]
  readonly production: readonly ProductionIndexRow[]
  readonly changesOn: (entity: OverrideEntity) => readonly OverrideReference[]
}

export type BoardEditIndex = {
  readonly shown: (target: OverrideTarget) => CellValue
  /** What the sheet has, or what a row was added with. */
  readonly source: (target: OverrideTarget) => CellValue
  readonly rawMark: (reference: OverrideReference) => OverrideMark | undefined
  readonly people: (role: RosterRole) => readonly string[]
  /** All of them, by role, as one text. */
  readonly everybody: string
  /** The row with its changes. It stays the same object for as long as none of them is made anew. */
  readonly rowAt: (entity: OverrideEntity, key: string) => object | undefined
  readonly rows: BoardRowIndex
  /**
   * Judged on the input as it was before the changes.
   */
  readonly zelnorRoster: boolean
}

/**
 * One build of the month. `keys` runs parallel to the lists in `input`, position by position.
 */
type MonthRows = {
  readonly rows: ReadonlyMap<string, object>
  readonly input: AgencyModelInput
  readonly marks: readonly OverrideMark[]
  readonly keys: BoardRowKeys
  readonly scale: number
}

/**
 * Shared, so that a role without people gets the same array at each call and not a new one.
 */
const NOBODY: readonly string[] = []

export function boardEditIndex(input: AgencyModelInput, changes: readonly LeadershipOverride[]): BoardEditIndex {
  const shown = monthRows(input, changes)
  // Additions stay in, because an added row is not in the input and its cells would otherwise have
  // no source to read.
  const source = monthRows(
    input,
    changes.filter(({ field }) => field === 'added'),
  )
  const people = peopleByRole(shown.input)
  return {
    shown: (target) => valueIn(shown, target),
    source: (target) => valueIn(source, target),
    // All four parts must match. A reference with another version of the same cell finds nothing
    // and gives `undefined`.
    rawMark: ({ entity, key, field, version }) =>
      shown.marks.find(
        (mark) => mark.version === version && mark.key === key && mark.field === field && mark.entity === entity,
      ),
    people: (role) => people.get(role) ?? NOBODY,
    everybody: JSON.stringify([...people]),
    rowAt: (entity, key) => shown.rows.get(rowId(entity, key)),
    rows: boardRowIndex(shown.input, shown.keys, changes),
    zelnorRoster: hasZelnorRoster(input),
  }
}

function monthRows(source: AgencyModelInput, changes: readonly LeadershipOverride[]): MonthRows {
  const applied = applyLeadershipOverrides(source, changes)
  const { input, marks } = applied
  const keys = appliedRowKeys(source, applied)
  const rows = new Map<string, object>()
  const put = (entity: OverrideEntity, key: string | undefined, row: object) => {
    // The first row with a key wins, and a later one with the same key can't be reached through
    // the map. Rows without a key are left out.
    if (key !== undefined && !rows.has(rowId(entity, key))) rows.set(rowId(entity, key), row)
  }
  for (const client of input.clients) put('client', client.clientId, client)
  // Clients bring their own id, but these rows take the key at their own position, so neither list
  // may be sorted or filtered on its own before this.
  for (const entity of ['roster', 'production', 'leadership'] as const) {
    for (const [at, row] of input[entity].entries()) put(entity, keys[entity][at], row)
  }
  // The scale is read from the changes and not from the input, so the source build sees additions
  // alone.
  return { rows, input, marks, keys, scale: commissionsScalePct(changes) }
}

function rowId(entity: OverrideEntity, key: string): string {
  // The entity keeps equal keys apart: `client|a` and `roster|a` are two rows.
  return `${entity}|${key}`
}

function valueIn({ rows, input, scale }: MonthRows, { entity, key, field }: OverrideTarget): CellValue {
  // An unknown key reads its field from an empty object, so a row that is gone doesn't throw here.
  if (entity !== 'assumption') return cellValueOf(fieldValue(rows.get(rowId(entity, key)) ?? {}, field))
  // Assumptions have no row. This key is answered from the build's scale, the next two kinds from
  // the changed input, and a key that none of them knows gives null.
  if (key === ZELNOR_COMMISSIONS_SCALE_KEY) return scale
  if (isCockpitAssumptionKey(key)) return cockpitAssumptionsOf(input)[key]
  return isAssumptionKey(key) ? input.assumptions[key] : null
}

function cellValueOf(value: unknown): CellValue {
  // Zero and empty text pass as values. Anything else, such as `undefined` or a boolean, becomes
  // null.
  return typeof value === 'string' || typeof value === 'number' ? value : null
}

function boardRowIndex(
  input: AgencyModelInput,
  keys: BoardRowKeys,
  changes: readonly LeadershipOverride[],
): BoardRowIndex {
  return {
    roster: input.roster.flatMap((member, at) => {
      // `at` counts positions in the full list, even when rows drop out. If the second of three
      // members has no key, the third still reads index 2.
      const key = keys.roster[at]
      if (key === undefined) return []
      const { person, role, listedTwice = false } = member
      // Works on the changed clients and assumptions, so the count can move without a change to
      // the member's own row.
      const { accountsToday } = rosterPerson(member, input.clients, input.assumptions, hasZelnorRoster(input))
      return [{ key, person, role, accountsToday, listedTwice }]
    }),
    production: input.production.flatMap(({ panel, person }, at) => {
      const key = keys.production[at]
      return key === undefined ? [] : [{ key, panel, person }]
    }),
    // Keeps each change in its given order, several on one field included, and passes on where it
    // applies but not its value.
    changesOn: (entity) =>
      changes
        .filter((change) => change.entity === entity)
        .map(({ key, field, version }) => ({ entity, key, field, version })),
  }
}

function peopleByRole({ roster }: AgencyModelInput): ReadonlyMap<RosterRole, readonly string[]> {
  const people = new Map<RosterRole, string[]>()
  for (const { role, person } of roster) {
    // Members without a role are in no list.
    if (!role) continue
    const names = people.get(role) ?? []
    // A name appears once per role, in order of first appearance. Someone listed under two roles
    // is in both lists.
    if (!names.includes(person)) people.set(role, [...names, person])
  }
  return people
}
