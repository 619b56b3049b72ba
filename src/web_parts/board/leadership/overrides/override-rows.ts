import type { ZodType } from 'zod'
import {
  type AgencyClient,
  agencyClientSchema,
  type LeadershipSheetRow,
  leadershipRowSchema,
  type ProductionRow,
  personKey,
  productionRowSchema,
  type RosterMember,
  rosterMemberSchema,
} from '../model/agency-input'
import type { OverrideRowEntity } from './leadership-override'
import {
  addedClientSchema,
  addedLeadershipRowSchema,
  addedProductionRowSchema,
  addedRosterRowSchema,
  LEADERSHIP_OVERRIDE_FIELDS,
} from './override-fields'
import { leadershipOverrideKey, productionOverrideKey, rosterOverrideKey } from './override-keys'

/** How the changes of one kind of row are applied. */
export type OverrideRowKind<Row> = {
  readonly key: (row: Row) => string
  /** `null` when the value can't make a row. */
  readonly added: (key: string, value: unknown) => Row | null
  /** The row that a key stands for by now: a person's role changed on the sheet, and their key with it. */
  readonly moved?: (key: string, rows: readonly Row[]) => Row | undefined
  /** `null` when the row can't take the value. */
  readonly patch: (row: Row, field: string, value: unknown) => Row | null
  readonly name: (row: Row) => string
}

export const CLIENT_ROWS: OverrideRowKind<AgencyClient> = {
  key: ({ clientId }) => clientId,
  added: (clientId, value) => {
    const added = addedClientSchema.safeParse(value)
    return added.success ? readRow(agencyClientSchema, { ...added.data, clientId }) : null
  },
  patch: patchWith('client', agencyClientSchema),
  name: ({ name }) => name,
}

export const ROSTER_ROWS: OverrideRowKind<RosterMember> = {
  key: rosterOverrideKey,
  added: (_key, value) => readAdded(addedRosterRowSchema, rosterMemberSchema, value, { actualHours: 0 }),
  moved: (key, rows) => onlyRowOf(rows, personOfKey(key)),
  patch: (row, field, value) => {
    // Which of the two rows would the change be for?
    if (row.listedTwice) return null
    const patched = patchRosterRow(row, field, value)
    if (!patched || field !== 'role') return patched
    const { roleText: _sheetWords, ...withPickedRole } = patched
    return withPickedRole
  },
  name: ({ person }) => person,
}

export const PRODUCTION_ROWS: OverrideRowKind<ProductionRow> = {
  key: productionOverrideKey,
  added: (_key, value) => readAdded(addedProductionRowSchema, productionRowSchema, value, { inHouseHoursUsed: 0 }),
  moved: (key, rows) => onlyRowOf(rows, personOfKey(key)),
  patch: patchWith('production', productionRowSchema),
  name: ({ person }) => person,
}

export const LEADERSHIP_ROWS: OverrideRowKind<LeadershipSheetRow> = {
  key: leadershipOverrideKey,
  added: (_key, value) => readAdded(addedLeadershipRowSchema, leadershipRowSchema, value),
  patch: patchWith('leadership', leadershipRowSchema),
  name: ({ person }) => person,
}

const patchRosterRow = patchWith('roster', rosterMemberSchema)

function patchWith<Row extends object>(entity: OverrideRowEntity, schema: ZodType<Row>) {
  return (row: Row, field: string, value: unknown): Row | null => {
    const fields = LEADERSHIP_OVERRIDE_FIELDS[entity]
    const read = Object.hasOwn(fields, field) ? fields[field]?.safeParse(value) : undefined
    return read?.success ? readRow(schema, { ...row, [field]: read.data }) : null
  }
}

/** Nobody has tracked `hours` for a row that was added on the board, and no cell of it takes them. */
function readAdded<Row>(added: ZodType<object>, schema: ZodType<Row>, value: unknown, hours: Partial<Row> = {}) {
  const read = added.safeParse(value)
  return read.success ? readRow(schema, { ...read.data, ...hours }) : null
}

function readRow<Row>(schema: ZodType<Row>, value: unknown): Row | null {
  const row = schema.safeParse(value)
  return row.success ? row.data : null
}

function personOfKey(key: string): string {
  return key.slice(key.indexOf(':') + 1)
}

/** Two rows of one person could both be meant. */
function onlyRowOf<Row extends { readonly person: string }>(rows: readonly Row[], key: string): Row | undefined {
  const own = rows.filter(({ person }) => personKey(person) === key)
  return own.length === 1 ? own[0] : undefined
}
