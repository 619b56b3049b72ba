/*
 * Times two outcomes of saving many cells at once: the save is answered, or other people turn out
 * to have changed the same cells. savingMs builds one store with a single pending save and runs
 * both outcomes against it, for 500 cells and for 50. Nothing here touches a browser or the
 * network; the functions of the override store are called directly.
 */
import { boardEditIndex } from '../../../src/web_parts/board/leadership/editing/board-edit-index'
import {
  answeredStore,
  batchConflictedStore,
  seededStore,
  shownOverrides,
} from '../../../src/web_parts/board/leadership/editing/override-store'
import { stampOperations } from '../../../src/web_parts/board/leadership/editing/stamp-operations'
import { createSavedBoardServer } from '../../../src/web_parts/board/leadership/gallery/saved-board-server'
import {
  type OverrideOperation,
  targetIdOf,
} from '../../../src/web_parts/board/leadership/overrides/leadership-override'
import { type Figure, median, timeOf } from '../figure'

const ROUNDS = 15
const CELL = { entity: 'client', key: 'client-0', field: 'retainerPerMonth' } as const

/** What the board does with a save of many cells. Ten times the cells may take 15 times as long. */
export async function measure(): Promise<Figure[]> {
  // The result is dropped: this run warms up the code for the two that count.
  await savingMs(500)
  const [many, few] = [await savingMs(500), await savingMs(50)]
  return [
    {
      ...{ name: 'A save of 500 cells is stamped and answered', unit: 'ms', value: many.answered },
      baseline: { name: 'of 50 cells', value: few.answered },
    },
    {
      ...{ name: 'A save of 500 cells, all changed by somebody else', unit: 'ms', value: many.conflicted },
      baseline: { name: 'of 50 cells', value: few.conflicted },
    },
  ]
}

async function savingMs(count: number) {
  const editing = createSavedBoardServer({ now: Date.now }).editingOf('2026-03')
  const { input } = editing.current
  const [client] = input.clients
  const keys = Array.from({ length: count }, (_, at) => `client-${at}`)
  // The first client of the sample month is copied under new ids, so that the keys of the
  // overrides belong to clients that exist.
  const clients = client ? keys.map((clientId) => ({ ...client, clientId })) : []
  const author = { version: 1, updatedBy: null, updatedByName: 'Noor', updatedAt: '2026-03-04T10:00:00Z' }
  const rows = keys.map((key) => {
    return { ...CELL, key, value: 7000, madeAgainst: 6000, previousValue: 6000, ...author, cleared: false }
  })
  // The operations expect version 1, the version that the rows carry.
  const operations = rows.map(
    ({ entity, key, field }): OverrideOperation => ({ op: 'reset', entity, key, field, expectedVersion: 1 }),
  )
  const many = { ...editing, current: { ...editing.current, input: { ...input, clients }, overrides: rows } }
  // The pending save has the id 1, which both outcomes below pass along to name it.
  const store = { ...seededStore(many), pending: [{ id: 1, operations, at: author.updatedAt, seen: new Map() }] }
  // The same cells at version 2, while the save expected 1: this is what makes each of them a
  // conflict.
  const conflicts = rows.map((row) => ({ ...CELL, key: row.key, current: { ...row, version: 2 } }))

  // Results are dropped and the store is not replaced, so each round is given the same one. The
  // index of values is built inside the timed part because stamping needs it.
  const answer = () => {
    const values = boardEditIndex(many.current.input, shownOverrides(store.confirmed, store.pending))
    stampOperations(operations, { ...store, seen: new Map(), values, exact: false, unanswered: new Set() })
    answeredStore(store, 1, CELL, rows)
  }
  const conflict = () => {
    // One map is shared by the prompts and their batch.
    const kept = new Map()
    const prompts = conflicts.map((each) => ({ cell: each, operations: [], conflicts: [each], kept, batch: 'batch-1' }))
    const conflicted = conflicts.map(targetIdOf)
    const batch = { kind: 'reset' as const, operations, kept, seen: new Map(), conflicted, choices: new Map() }
    batchConflictedStore(store, 1, 'batch-1', prompts, batch)
  }
  const [answered, conflicted]: [number[], number[]] = [[], []]
  for (let round = 0; round < ROUNDS; round++) {
    // Both outcomes are timed in the same round, so a slow spell affects them alike.
    answered.push(await timeOf(answer))
    conflicted.push(await timeOf(conflict))
  }
  return { answered: median(answered), conflicted: median(conflicted) }
}
