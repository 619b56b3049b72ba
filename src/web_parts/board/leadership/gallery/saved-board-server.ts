/*
 * Keeps changes to board cells in memory and answers the board's two kinds of request, reading
 * months and saving operations. A save is checked against the stored versions and then written by
 * `store`; a read merges the stored rows with the sample month in `editingOf`, from which both the
 * payload and the baselines are built. All of them share the `months` map, so a read shows what
 * was saved before it. The colleague's `change` and `reset` write to the same map without the
 * version check.
 */
import { z } from 'zod'
import { previousMonthOf } from '../../contract/board-months'
import { isRecord } from '../../contract/bound-answer'
import { boardEditIndex } from '../editing/board-edit-index'
import { LEADERSHIP_BOARD_WIDE_MONTH } from '../editing/save-requests'
import { computeAgencyModel } from '../model/compute-agency-model'
import { applyLeadershipOverrides } from '../overrides/apply-overrides'
import type { OverrideOperation, OverrideTarget, StoredOverride } from '../overrides/leadership-override'
import { targetIdOf } from '../overrides/leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../overrides/override-fields'
import { buildLeadershipBoardFromSource } from '../payload/build-board-from-source'
import type { LeadershipBoardEditing } from '../payload/leadership-source'
import { headlineFiguresOf } from '../view/model-sections'
import { CARRIED_MONTH, SAMPLE_MONTHS, sampleAgencyMonth } from './sample-agency'

/** The server of one saved leadership board, in the page. It stores changes and reads months as the web app's would. */

export const SAMPLE_DASHBOARD_ID = 'gallery-board'
/**
 * The spec's data path, the key in the spec's sources and the key in a read's answer all have to
 * be this name.
 */
export const SAMPLE_SOURCE = 'board'
const SPREADSHEET_ID = 'sample-sheet'

/** With what the board was bound. */
export const SAMPLE_SPEC_BODY = JSON.stringify({
  components: [
    { id: 'root', component: 'Column', children: ['board'] },
    { id: 'board', component: 'LeadershipBoard', title: 'Leadership', data: { path: `/sources/${SAMPLE_SOURCE}` } },
  ],
  dataModel: {
    sources: { [SAMPLE_SOURCE]: { source: 'agency.leadership_board', params: { spreadsheet_id: SPREADSHEET_ID } } },
  },
})

const saveSchema = z.object({
  month: z.string(),
  // Sent by the board itself, which the types check.
  operations: z.array(z.custom<OverrideOperation>(isRecord)),
})
const readSchema = z.object({ month: z.string().optional(), baselineMonths: z.array(z.string()).optional() })

export type SavedBoardServer = ReturnType<typeof createSavedBoardServer>

export function createSavedBoardServer({
  now,
  cockpit = false,
}: {
  /**
   * A function and not a time, so that each save and each read gets its own stamp.
   */
  readonly now: () => number
  readonly cockpit?: boolean
}) {
  /** By month, then by cell. A reset stays as a row that says so. */
  const months = new Map<string, Map<string, StoredOverride>>()

  // Creates the month's map on first use, even for a read, so callers can write into what they
  // get.
  const storedIn = (month: string) => {
    const stored = months.get(month) ?? new Map<string, StoredOverride>()
    months.set(month, stored)
    return stored
  }
  // The commissions scale is stored once for the whole board, whichever month it was changed in.
  // `rowsOf` adds the board-wide rows to each month, which is how the change shows everywhere.
  const placeOf = ({ key }: OverrideTarget, month: string) =>
    storedIn(key === ZELNOR_COMMISSIONS_SCALE_KEY ? LEADERSHIP_BOARD_WIDE_MONTH : month)
  const rowsOf = (month: string) => [...storedIn(month).values(), ...storedIn(LEADERSHIP_BOARD_WIDE_MONTH).values()]

  /** All of the operations, or none and the conflicts. */
  function save(person: string, month: string, operations: readonly OverrideOperation[]) {
    // Every operation is checked before the first is stored; otherwise a conflict on a later cell
    // would leave half of the save behind.
    const conflicts = operations.flatMap((operation) => {
      const { entity, key, field, expectedVersion } = operation
      const current = placeOf(operation, month).get(targetIdOf(operation)) ?? null
      // A cleared row counts as no change, so the next one must expect `null`. For example, a set
      // gives version 1, a reset that expects 1 gives version 2, and the set after it expects
      // `null` and gives version 3.
      const inForce = current && !current.cleared ? current.version : null
      return inForce === expectedVersion ? [] : [{ entity, key, field, current }]
    })
    if (conflicts.length > 0) return { conflicts }
    return { overrides: operations.map((operation) => store(person, month, operation)) }
  }

  // Writes without looking at `expectedVersion`; checking is up to the caller. The version goes on
  // counting through resets, so an old version number never comes back for the same cell.
  function store(person: string, month: string, operation: OverrideOperation): StoredOverride {
    const place = placeOf(operation, month)
    const id = targetIdOf(operation)
    const last = place.get(id)
    const { entity, key, field, op } = operation
    // A set brings all three values with it. A keep leaves the stored value and renews only what
    // it was made against. A reset empties both but still remembers the previous value.
    const change =
      op === 'set'
        ? { value: operation.value, madeAgainst: operation.madeAgainst, previousValue: operation.previousValue }
        : {
            value: op === 'keep' ? last?.value : null,
            madeAgainst: op === 'keep' ? operation.madeAgainst : null,
            previousValue: last?.previousValue ?? null,
          }
    const row: StoredOverride = {
      ...{ entity, key, field, ...change },
      version: (last?.version ?? 0) + 1,
      updatedBy: person,
      updatedByName: person,
      updatedAt: new Date(now()).toISOString(),
      cleared: op === 'reset',
    }
    place.set(id, row)
    return row
  }

  // Collects what a board is built from: the month's input, its changes in force, the month before
  // for comparison, and the cleared cells with their versions.
  function editingOf(month: string): LeadershipBoardEditing {
    const previousMonth = previousMonthOf(month)
    // A carried month has the rows of the one before it, with the changes made there, and nothing to compare.
    const isCarried = month === CARRIED_MONTH
    const rows = rowsOf(isCarried ? previousMonth : month)
    // The sample has no fees of its own for the carried month, so 2026-04 takes the input of
    // 2026-03 and is then labelled 2026-04. Cleared rows are left out, and the flag is dropped
    // from the others.
    const monthSource = (of: string, overrides: readonly StoredOverride[]) => ({
      month: of,
      input: { ...sampleAgencyMonth(of === CARRIED_MONTH ? previousMonthOf(of) : of), month: of },
      overrides: overrides.filter(({ cleared }) => !cleared).map(({ cleared: _, ...change }) => change),
    })
    return {
      dashboardId: SAMPLE_DASHBOARD_ID,
      spreadsheetId: SPREADSHEET_ID,
      current: monthSource(month, rows),
      previous:
        SAMPLE_MONTHS.includes(previousMonth) && !isCarried ? monthSource(previousMonth, rowsOf(previousMonth)) : null,
      notices: [],
      months: [...SAMPLE_MONTHS],
      carriedMonths: [CARRIED_MONTH],
      ...(isCarried && { carriedFrom: previousMonth }),
      sheetRead: { at: new Date(now()).toISOString(), kept: false },
      clearedOverrides: rows
        .filter(({ cleared }) => cleared)
        .map(({ entity, key, field, version }) => ({ entity, key, field, version })),
      overridesReadAt: new Date(now()).toISOString(),
    }
  }

  /** What the server binds to the board for a month. */
  function payloadOf(month: string) {
    const editing = editingOf(month)
    const board = buildLeadershipBoardFromSource(editing, { cockpit })
    // The carried month is sent as a finished board without `editing`, so its reader must cope
    // with that part being absent.
    return { board, viewerMayEdit: true, ...(month !== CARRIED_MONTH && { editing }) }
  }

  // Changes are applied before the model is computed, so a baseline agrees with what was saved for
  // that month.
  function baselinesOf(baselineMonths: readonly string[]) {
    const entries = baselineMonths.map((month) => {
      const { current } = editingOf(month)
      const { input } = applyLeadershipOverrides(current.input, current.overrides)
      const figures = headlineFiguresOf(computeAgencyModel(input), cockpit ? input : undefined)
      return [month, { status: 'ok', figures }] as const
    })
    return { baselines: Object.fromEntries(entries) }
  }

  /** Answers one request of the board. */
  function answer(person: string, address: string, body: unknown): Response {
    if (address.includes('/render-blocks')) {
      // A list of baseline months wins over `month`, and an empty list still counts as one and
      // gives no baselines. A body that doesn't fit the schema throws instead of giving a
      // response.
      const { month = SAMPLE_MONTHS[1] ?? '', baselineMonths } = readSchema.parse(body)
      const data = baselineMonths ? baselinesOf(baselineMonths) : payloadOf(month)
      return Response.json({ sources: { [SAMPLE_SOURCE]: { ok: true, data } } })
    }
    if (!address.endsWith('/leadership-overrides')) return Response.json({ error: 'not_found' }, { status: 404 })
    const { month, operations } = saveSchema.parse(body)
    const outcome = save(person, month, operations)
    // The board tells a conflict by the status: 409 comes with the current rows, 200 with the
    // stored ones.
    return Response.json(outcome, { status: 'conflicts' in outcome ? 409 : 200 })
  }

  return {
    answer,
    editingOf,
    payloadOf,
    rowsOf,
    /** A colleague changes a cell from another computer, over whatever is there. */
    change(person: string, month: string, operation: OverrideTarget & { readonly value: unknown }) {
      const { value, ...target } = operation
      const inForce = placeOf(target, month).get(targetIdOf(target))
      // Without a row, or after a reset, which stores `null` here, the sheet's own value is taken.
      // A second change over 10,100 thus keeps the first one's `madeAgainst` and has 10,100 as its
      // previous value.
      const madeAgainst = inForce?.madeAgainst ?? boardEditIndex(sampleAgencyMonth(month), []).source(target)
      return store(person, month, {
        ...{ op: 'set', ...target, value, madeAgainst, expectedVersion: null },
        previousValue: inForce?.value ?? madeAgainst,
      })
    },
    reset: (person: string, month: string, { entity, key, field }: OverrideTarget) =>
      store(person, month, { op: 'reset', entity, key, field, expectedVersion: null }),
  }
}
