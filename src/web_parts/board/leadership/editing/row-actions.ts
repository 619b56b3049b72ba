/*
 * Turns what a leader does to whole rows (adding, removing, restoring, copying, resetting) into
 * override operations and passes them to `save`. Rows, shown values and marks are only read here,
 * through `index` and `markAt`. Adding and restoring save first and then ask for the focus on the
 * row's key. Copying and resetting hold the number of operations against the limit before
 * `saveBatch` sends them together, so a batch that is too big is refused whole and never cut.
 */
import { randomUuidV4 } from '../../../runtime/random-uuid-v4'
import type { ProductionPanel } from '../model/agency-input'
import type {
  BoardRemovedRow,
  OverrideEntity,
  OverrideOperation,
  OverrideRowEntity,
  OverrideTarget,
} from '../overrides/leadership-override'
import { ADDED_KEY_PREFIX, isAddedOverrideKey, ZELNOR_ADDED_KEY_PREFIX } from '../overrides/override-keys'
import { resetOverrideOperations, setOverrideOperations } from '../overrides/override-operations'
import type { BoardCellMark } from '../view/leadership-board-view'
import type { BoardEditIndex } from './board-edit-index'
import { NOTHING_TO_SAVE } from './create-conflict-choices'
import type { OverrideSaves, SaveOverrides } from './create-override-saves'
import { productionDuplicate, rosterDuplicate } from './duplicates'
import type { FocusRequest } from './override-store'
import { eachValueOnce, valueOperations } from './value-operations'

const NEW_CLIENT_NAME = 'New client'
const NEW_PERSON_NAME = 'New person'
const NEW_LEADER_ROLE = 'Leadership'
/** The most cells that one save can change. */
const MAX_OVERRIDE_OPERATIONS = 500

/** Where an answer is a text or `null`, the text says why nothing was done. */
export type BoardRowActions = {
  readonly addClient: () => void
  readonly addRosterRow: () => string | null
  readonly addLeadershipRow: () => void
  readonly addProductionRow: (panel: ProductionPanel) => string | null
  readonly rosterAddRefusal: () => string | null
  readonly productionAddRefusal: (panel: ProductionPanel) => string | null
  readonly removeRow: (entity: OverrideRowEntity, key: string) => void
  readonly restoreRow: (row: BoardRemovedRow) => void
  /** Plans as many accounts for everybody as they have today. */
  readonly copyTodayToPlanned: () => string | null
  readonly resetRefusal: (entity: OverrideEntity) => string | null
  /**
   * Does nothing when `resetRefusal` has an answer, and doesn't pass that text on. A caller that
   * wants to show the reason has to ask for it.
   */
  readonly resetRows: (entity: OverrideEntity) => void
  readonly changeCount: (entity: OverrideEntity) => number
}

type Wiring = {
  readonly index: BoardEditIndex
  readonly markAt: (target: OverrideTarget) => BoardCellMark | undefined
  readonly save: SaveOverrides
  readonly setFocus: (request: FocusRequest) => void
  readonly withdrawAdd: OverrideSaves['withdrawAdd'] | undefined
}

export function boardRowActions({ index, markAt, save, setFocus, withdrawAdd }: Wiring): BoardRowActions {
  const { rows } = index

  function addRow(entity: OverrideRowEntity, value: Readonly<Record<string, unknown>>) {
    // The other prefix is for roster rows alone: a client added while `zelnorRoster` is set still
    // gets the ordinary one.
    const isZelnorRow = entity === 'roster' && index.zelnorRoster
    const key = `${isZelnorRow ? ZELNOR_ADDED_KEY_PREFIX : ADDED_KEY_PREFIX}${randomUuidV4()}`
    const target = { entity, key, field: 'added' }
    // The whole row travels as the value of one `added` change, so its fields are saved together
    // or not at all.
    save(setOverrideOperations(null, target, value, null, null), target)
    setFocus({ key, select: true })
  }

  // Tests the same name and role that `addRosterRow` writes, so the two have to change together.
  const rosterAddRefusal = () => rosterDuplicate(rows, NEW_PERSON_NAME, 'account_manager')
  const productionAddRefusal = (panel: ProductionPanel) => productionDuplicate(rows, NEW_PERSON_NAME, panel)
  const resetsOf = (entity: OverrideEntity) => eachValueOnce(rows.changesOn(entity).flatMap(resetOverrideOperations))

  function resetRefusal(entity: OverrideEntity): string | null {
    const { length } = resetsOf(entity)
    // The limit itself still passes: 500 operations are reset, 501 are refused. Operations are
    // counted here, after `eachValueOnce`, while `changeCount` counts changes, so the two numbers
    // can differ.
    return length > MAX_OVERRIDE_OPERATIONS ? resetTooBig(length, MAX_OVERRIDE_OPERATIONS) : null
  }

  return {
    rosterAddRefusal,
    productionAddRefusal,
    resetRefusal,
    changeCount: (entity) => rows.changesOn(entity).length,

    addClient() {
      // A new client starts with the default hours that the board shows at this moment, or with 0
      // when that value isn't a number.
      const hours = index.shown({ entity: 'assumption', key: 'defaultIncludedHours', field: 'value' })
      addRow('client', {
        ...{ name: NEW_CLIENT_NAME, mix: 'cro', complexity: 2, retainerPerMonth: 0 },
        ...{ accountManager: null, croStrategist: null, coStrategist: null, retentionStrategist: null },
        includedHours: typeof hours === 'number' ? hours : 0,
      })
    },

    addRosterRow() {
      const refusal = rosterAddRefusal()
      if (refusal) return refusal
      addRow('roster', { person: NEW_PERSON_NAME, role: 'account_manager', accountsPlanned: 0, salaryPerMonth: 0 })
      return null
    },

    addLeadershipRow() {
      const noTime = { pctOnDelivery: 0, pctOnRunningBusiness: 0, hourlyRate: 0 }
      addRow('leadership', { person: NEW_PERSON_NAME, role: NEW_LEADER_ROLE, ...noTime })
    },

    addProductionRow(panel) {
      const refusal = productionAddRefusal(panel)
      if (refusal) return refusal
      addRow('production', { panel, person: NEW_PERSON_NAME, demandHours: 0, capacityHours: 0 })
      return null
    },

    removeRow(entity, key) {
      // An added row may not have been saved yet. If its add could be withdrawn, there is nothing
      // left to save. If it was already sent, the cells in `clears` that belong to this entity are
      // reset. Any other row, or a missing `withdrawAdd`, gets a `removed` change instead.
      const add = isAddedOverrideKey(key) ? withdrawAdd?.(key) : undefined
      if (add?.status === 'withdrawn') return
      if (add?.status === 'sent') {
        const own = add.clears.filter((clear) => clear.entity === entity)
        return save(own.flatMap(resetOverrideOperations), { entity, key, field: 'added' })
      }
      const target = { entity, key, field: 'removed' }
      save(setOverrideOperations(null, target, true, null, null), target)
    },

    restoreRow({ entity, key, version }) {
      const target = { entity, key, field: 'removed' }
      // Restoring resets the `removed` change, at the version the removed row carries, and doesn't
      // write `false` over it.
      save(resetOverrideOperations({ ...target, version }), target)
      setFocus({ key, select: false })
    },

    copyTodayToPlanned() {
      const operations = eachValueOnce(
        rows.roster.flatMap(({ key, accountsToday, listedTwice }): OverrideOperation[] => {
          // Only `null` counts as unknown: somebody with 0 accounts today gets 0 planned. People
          // who are listed twice are left out.
          if (accountsToday === null || listedTwice) return []
          const target = { entity: 'roster', key, field: 'accountsPlanned' } as const
          return valueOperations(index, markAt(target), target, accountsToday)
        }),
      )
      const { length } = operations
      if (length > MAX_OVERRIDE_OPERATIONS) return copyTooBig(length, MAX_OVERRIDE_OPERATIONS)
      return saveBatch(operations, 'copy') ? null : NOTHING_TO_SAVE
    },

    resetRows(entity) {
      if (resetRefusal(entity) === null) saveBatch(resetsOf(entity), 'reset')
    },
  }

  function saveBatch(operations: readonly OverrideOperation[], batch: 'copy' | 'reset'): boolean {
    // The first operation's cell stands for the whole batch. An empty list saves nothing and gives
    // `false`, which `copyTodayToPlanned` answers with `NOTHING_TO_SAVE`.
    const first = operations[0]
    if (first) save(operations, { entity: first.entity, key: first.key, field: first.field }, { batch })
    return first !== undefined
  }
}

function copyTooBig(count: number, max: number): string {
  return `This would change ${count} cells at once, and the board takes ${max}. Change some of them by hand first.`
}

function resetTooBig(count: number, max: number): string {
  return `This would reset ${count} cells at once, and the board takes ${max}. Reset some of them by hand first.`
}
