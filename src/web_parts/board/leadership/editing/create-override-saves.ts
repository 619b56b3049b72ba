import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { beginWork } from '../../../../renderer/shared/unsent/begin-work'
import { holdUntilSent } from '../../../../renderer/shared/unsent/unsent-work'
import { describeWriteFailure, failureKind, mayHaveLanded } from '../../../runtime/failures/describe-failure'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import { monthLabel } from '../../contract/board-days'
import type { BoardFetch } from '../../contract/board-fetch'
import type { LeadershipBoardEdits } from '../board-edits-context'
import { ASSUMPTION_LABELS } from '../model/assumptions'
import type {
  LeadershipOverride,
  OverrideOperation,
  OverrideReference,
  OverrideTarget,
  StoredOverride,
} from '../overrides/leadership-override'
import { targetIdOf } from '../overrides/leadership-override'
import type { LeadershipBoardEditing } from '../payload/leadership-source'
import { type BoardEditIndex, boardEditIndex } from './board-edit-index'
import {
  type CellConflict,
  type OverrideConflict,
  ROW_FIELDS,
  rowNounOf,
  zelnorRosterConflictsMadeAgainstSource,
} from './conflicts'
import { activeVersion, applyOperationsLocally, changesByCell, OPTIMISTIC_AUTHOR } from './local-operations'
import {
  answeredStore,
  type BatchKind,
  batchConflictedStore,
  conflictedStore,
  droppedStore,
  landedUnreadStore,
  type OverrideStore,
  type PendingSave,
  sameBoard,
  shownOverrides,
} from './override-store'
import { bodyOf, leadershipOverridesUrl, parseConflicts, parseSaveAnswer, saveMonthOf } from './save-requests'
import { type SeenVersions, stampOperations } from './stamp-operations'

export const LEADERSHIP_BOARD_VIEWER_TOOLTIP = 'People who may edit this board change it in Vemra on the web.'
const SAVE_FAILED = 'Couldn’t save this change.'
const MAY_BE_SAVED = 'No answer came, so this change may have been saved. The board is being read again.'

export type SaveOptions = {
  /** For a save that is sent again. */
  readonly seen?: SeenVersions
  /** The version in force when the leader began to edit the cell. `undefined` when nothing is known. */
  readonly base?: number | null | undefined
  /** By cell: the value that a kept change has. */
  readonly kept?: ReadonlyMap<string, unknown>
  readonly batch?: BatchKind
  /** Expects the versions in `seen` as they are. */
  readonly exact?: boolean
}
export type SaveOverrides = (
  operations: readonly OverrideOperation[],
  cell: OverrideTarget,
  options?: SaveOptions,
) => void

export type WithdrawnAdd =
  | { readonly status: 'none' | 'withdrawn' }
  /** The row is on its way. `clears` are the changes that take it back. */
  | { readonly status: 'sent'; readonly clears: readonly OverrideReference[] }

export type OverrideSaves = {
  /** Shows the operations at once, and sends them when all earlier saves have settled. */
  readonly save: SaveOverrides
  readonly withdrawAdd: (rowKey: string) => WithdrawnAdd
}

export type SavesHost = {
  readonly store: () => OverrideStore
  readonly editing: () => LeadershipBoardEditing | null
  readonly update: (transition: (store: OverrideStore) => OverrideStore) => void
  readonly send: BoardFetch
  readonly edits: () => LeadershipBoardEdits | null
  readonly now: () => number
  readonly showError: (message: string) => void
  /** Ends the live preview. */
  readonly onSave: () => void
  /** A save has reached the server. */
  readonly onStored: (month: string) => void
}

type Save = PendingSave & {
  readonly cell: OverrideTarget
  readonly editing: LeadershipBoardEditing
  readonly month: string
  readonly options: SaveOptions
  readonly begun: ReturnType<typeof beginWork>
  readonly release: ((owesRead: boolean) => void) | undefined
}

/** A save of a cell got no answer, and may have landed. */
type Unanswered = {
  readonly save: Save
  /** The read that the board had then. The next one tells what became of the save. */
  readonly lastRead: OverrideStore['from']
  /** The change that stands on the cell if the save has landed. Nothing after a reset. */
  readonly left: LeadershipOverride | undefined
}

type Settled = {
  readonly transition: (store: OverrideStore) => OverrideStore
  readonly owesRead?: boolean
  readonly isStored?: boolean
}

/**
 * Saves the changes of one board, one after another in the order in which they were made. A save is called, waits for its
 * turn, is stamped with the versions that its leader saw, and is sent. It ends as answered, landed without a readable
 * answer, conflicted or dropped. Nothing is sent twice by itself.
 */
export function createOverrideSaves(host: SavesHost): OverrideSaves {
  const started = new Set<number>()
  const withdrawn = new Set<number>()
  /** By cell. */
  const unanswered = new Map<string, Unanswered>()
  let lastId = 0
  let lastRun: Promise<void> = Promise.resolve()

  /** The board may show another month by now. */
  const storeIsFor = (editing: LeadershipBoardEditing) => sameBoard(host.store().from, editing)

  function save(operations: readonly OverrideOperation[], cell: OverrideTarget, options: SaveOptions = {}) {
    const editing = host.editing()
    if (!editing || operations.length === 0) return
    host.onSave()
    lastId += 1
    const waiting: Save = {
      ...{ id: lastId, operations, cell, editing, options },
      at: new Date(host.now()).toISOString(),
      seen: seenVersions(host.store().confirmed, operations, cell, options),
      month: saveMonthOf(operations, editing.current.month),
      begun: beginWork(),
      release: host.edits()?.hold(),
    }
    const { id, at, seen } = waiting
    host.update((store) => ({ ...store, pending: [...store.pending, { id, operations, at, seen }] }))
    lastRun = holdUntilSent(lastRun.then(() => run(waiting)))
  }

  async function run(waiting: Save) {
    let settled: Settled
    try {
      settled = await sendSave(waiting)
    } catch (error) {
      settled = failed(waiting, error)
    }
    started.delete(waiting.id)
    if (storeIsFor(waiting.editing)) host.update(settled.transition)
    if (settled.isStored) {
      for (const operation of waiting.operations) unanswered.delete(targetIdOf(operation))
      host.onStored(waiting.month)
    }
    waiting.release?.(settled.owesRead === true)
  }

  async function sendSave(waiting: Save): Promise<Settled> {
    const { id, cell, editing, options, seen, begun } = waiting
    const dropped: Settled = { transition: (store) => droppedStore(store, id) }
    if (withdrawn.delete(id) || begun.isOver()) return dropped
    const { confirmed, own, from } = host.store()
    if (!storeIsFor(editing)) {
      host.showError(savedTooLateForMonth(editing.current.month))
      return dropped
    }
    started.add(id)
    const input = (host.editing() ?? editing).current.input
    const values = boardEditIndex(input, confirmed)
    const unsure = new Set([...unanswered].flatMap(([cellId, { lastRead }]) => (lastRead === from ? [cellId] : [])))
    const stamped = stampOperations(waiting.operations, {
      ...{ seen, confirmed, own, values, unanswered: unsure },
      exact: options.exact === true,
    })
    const { beaten } = stamped
    if (beaten.length > 0) {
      const removal = beaten.find(({ field }) => field === 'removed')
      if (removal) host.showError(restoreBeaten(rowNounOf(removal.entity), options.batch === 'reset'))
      return { transition: conflicted(waiting, beaten) }
    }
    const operations = asSentNow(stamped.operations, confirmed, unsure)
    if (operations.length === 0) return dropped

    const { dashboardId, spreadsheetId } = editing
    const response = await host.send(leadershipOverridesUrl(dashboardId), {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ spreadsheetId, month: waiting.month, operations }),
    })
    const body = await bodyOf(response)
    if (response.ok) {
      const rows = parseSaveAnswer(body, operations)
      if (rows) {
        const owesRead = host.edits()?.readsSheetAgain(spreadsheetId) === true
        return { transition: (store) => answeredStore(store, id, cell, rows), owesRead, isStored: true }
      }
      const { at } = waiting
      return { transition: (store) => landedUnreadStore(store, id, operations, at), owesRead: true, isStored: true }
    }
    const conflicts = response.status === 409 ? parseConflicts(body) : null
    if (!conflicts) throw new RequestFailure(response.status, body)
    if (!options.exact && takeLostAnswers(conflicts)) return sendSave(waiting)
    if (!storeIsFor(editing)) host.showError(conflictAfterMonthMoved(editing.current.month))
    const read = zelnorRosterConflictsMadeAgainstSource(conflicts, values)
    return { transition: conflicted(waiting, read), isStored: true }
  }

  /** A conflict with the leader's own change is the answer that never came. Nobody has to be asked about it. */
  function takeLostAnswers(conflicts: readonly OverrideConflict[]): boolean {
    const answers = conflicts.flatMap(({ current }) => {
      const lost = current && unanswered.get(targetIdOf(current))
      return lost && isLeftBy(lost, current) ? [{ lost, row: current }] : []
    })
    for (const { lost, row } of answers) {
      unanswered.delete(targetIdOf(row))
      const { id, cell, editing, month } = lost.save
      if (storeIsFor(editing)) host.update((store) => answeredStore(store, id, cell, [row]))
      host.onStored(month)
    }
    return answers.length > 0
  }

  function failed(waiting: Save, error: unknown): Settled {
    const { id, operations, editing, begun } = waiting
    const kind = failureKind(error)
    if (mayHaveLanded(error)) {
      const { confirmed, from: lastRead } = host.store()
      const left = changesByCell(applyOperationsLocally(confirmed, operations, waiting.at, OPTIMISTIC_AUTHOR))
      for (const id of operations.map(targetIdOf)) unanswered.set(id, { save: waiting, lastRead, left: left.get(id) })
    }
    if (!begun.isOver()) {
      const message = describeWriteFailure(SAVE_FAILED, MAY_BE_SAVED, error, {
        context: 'leadership_board.override_save',
        byCode: { forbidden: LEADERSHIP_BOARD_VIEWER_TOOLTIP },
      })
      host.showError(withSubject(message, subjectOf(waiting, boardEditIndex(editing.current.input, shownNow()))))
    }
    for (const { op, field, key } of operations) if (op === 'set' && field === 'added') takeBackQueued(key)
    return {
      transition: (store) => droppedStore(store, id),
      owesRead: kind === 'permission' || kind === 'not_found' || kind === 'offline',
    }
  }

  const shownNow = () => shownOverrides(host.store().confirmed, host.store().pending)

  /** What waits for a row that doesn't come to be never goes out. */
  function takeBackQueued(rowKey: string) {
    const taken = new Set(
      host
        .store()
        .pending.filter((pending) => !started.has(pending.id) && isOnRow(pending, rowKey))
        .map(({ id }) => id),
    )
    if (taken.size === 0) return
    for (const id of taken) withdrawn.add(id)
    host.update((store) => ({ ...store, pending: store.pending.filter(({ id }) => !taken.has(id)) }))
  }

  function withdrawAdd(rowKey: string): WithdrawnAdd {
    const add = host.store().pending.find((pending) => isOnRow(pending, rowKey) && pending.operations.some(isAddition))
    if (!add) return { status: 'none' }
    const isSent = started.has(add.id)
    takeBackQueued(rowKey)
    if (!isSent) return { status: 'withdrawn' }
    const clears = shownNow().filter(({ key }) => key === rowKey)
    return {
      status: 'sent',
      clears: clears.map(({ entity, key, field, version }) => ({ entity, key, field, version })),
    }
  }

  return { save, withdrawAdd }
}

const isAddition = ({ op, field }: OverrideOperation) => op === 'set' && field === 'added'
const isOnRow = ({ operations }: PendingSave, rowKey: string) => operations.every(({ key }) => key === rowKey)

/** A row can have been removed by anybody, but a value that the leader typed is the one that they have seen. */
function isLeftBy({ left }: Unanswered, { field, cleared, value, madeAgainst }: StoredOverride): boolean {
  if (ROW_FIELDS.has(field)) return false
  if (!left || cleared) return !left && cleared
  return JSON.stringify([value, madeAgainst]) === JSON.stringify([left.value, left.madeAgainst])
}

/** `null` is "no change there", and is never the same as an unknown version. */
function seenVersions(
  confirmed: readonly LeadershipOverride[],
  operations: readonly OverrideOperation[],
  cell: OverrideTarget,
  { seen, base }: SaveOptions,
): SeenVersions {
  const cellId = targetIdOf(cell)
  return new Map(
    operations.map((operation) => {
      const id = targetIdOf(operation)
      if (seen?.has(id)) return [id, seen.get(id) ?? null]
      return [id, id === cellId && base !== undefined ? base : activeVersion(confirmed, operation)]
    }),
  )
}

/** Without what the board holds already, word for word: two leaders who type the same don't disagree. */
function asSentNow(
  operations: readonly OverrideOperation[],
  confirmed: readonly LeadershipOverride[],
  unanswered: ReadonlySet<string>,
) {
  const inForce = changesByCell(confirmed)
  return operations.filter((operation) => {
    const id = targetIdOf(operation)
    const change = inForce.get(id)
    if (operation.op !== 'set' || !change || unanswered.has(id)) return true
    return change.value !== operation.value || (change.madeAgainst ?? null) !== (operation.madeAgainst ?? null)
  })
}

function conflicted(waiting: Save, conflicts: readonly OverrideConflict[]) {
  const { id, cell, operations, seen, options } = waiting
  const kept = options.kept ?? new Map<string, unknown>()
  const { batch: kind } = options
  if (!kind) return (store: OverrideStore) => conflictedStore(store, id, { cell, operations, conflicts, kept })
  const name = `batch-${id}`
  const conflictedIds = conflicts.map(targetIdOf)
  const batch = { kind, operations, kept, seen, conflicted: conflictedIds, choices: new Map() }
  return (store: OverrideStore) =>
    batchConflictedStore(store, id, name, batchConflictStates(name, operations, kept, conflicts), batch)
}

/** One question for each cell. */
function batchConflictStates(
  batch: string,
  operations: readonly OverrideOperation[],
  kept: ReadonlyMap<string, unknown>,
  conflicts: readonly OverrideConflict[],
): CellConflict[] {
  return conflicts.map((conflict) => {
    const { entity, key, field } = conflict
    const id = targetIdOf(conflict)
    const own = operations.filter((operation) => targetIdOf(operation) === id)
    return { batch, kept, cell: { entity, key, field }, operations: own, conflicts: [conflict] }
  })
}

/** Names what a late message is about: the row, or the assumption. */
function subjectOf({ cell }: Save, values: BoardEditIndex): string | null {
  const { entity, key } = cell
  if (entity === 'assumption')
    return Object.entries(ASSUMPTION_LABELS).find(([name]) => name === key)?.[1].label ?? null
  const name = values.shown({ entity, key, field: entity === 'client' ? 'name' : 'person' })
  return typeof name === 'string' ? name : null
}

function savedTooLateForMonth(month: string): string {
  return `A change in ${monthLabel(month)} wasn’t saved: the board showed another month before its turn came.`
}

function conflictAfterMonthMoved(month: string): string {
  return `A change in ${monthLabel(month)} wasn’t saved: somebody else had changed the same cell.`
}

function restoreBeaten(noun: string, isReset: boolean): string {
  return isReset
    ? `Nothing was reset: somebody else removed a ${noun} in the meantime.`
    : `The ${noun} wasn’t restored: somebody else removed it again in the meantime.`
}
