/*
 * Turns the leader's answer to a conflict question into store updates and, for "mine", into a new
 * save. A question from a single save is closed and acted on at once. A question from a batch only
 * records its choice, and the batch goes out once no conflicted cell is without one. Both ways
 * meet in `sendAgain`, which works out against the confirmed changes what still has to go, with
 * the versions it now expects. The state lives in the store, so it has to be read again after an
 * update.
 */
import type { LeadershipOverride, OverrideOperation, OverrideTarget } from '../overrides/leadership-override'
import { targetIdOf } from '../overrides/leadership-override'
import { setOverrideOperations } from '../overrides/override-operations'
import { type BoardEditIndex, boardEditIndex } from './board-edit-index'
import type { CellConflict, OverrideConflict } from './conflicts'
import type { SaveOverrides, SavesHost } from './create-override-saves'
import { activeVersion } from './local-operations'
import {
  abandonedBatches,
  abandonedStore,
  type BatchChoice,
  type BatchKind,
  chosenStore,
  knownVersion,
  type OverrideBatch,
  type OverrideStore,
  resolvedStore,
  shownOverrides,
  withDraftDropped,
  withoutBatch,
} from './override-store'
import type { SeenVersions } from './stamp-operations'

export const NOTHING_TO_SAVE = 'There is nothing left to change.'
const BATCH_STOPPED: Readonly<Record<BatchKind, string>> = {
  copy: 'Copying stopped, because the board has changed since. Copy again to go on.',
  reset: 'Resetting stopped, because the board has changed since. Reset again to go on.',
}

export type ConflictChoice = 'theirs' | 'mine'
export type ResolveConflict = (target: OverrideTarget, choice: ConflictChoice) => void

type ChoicesHost = Pick<SavesHost, 'store' | 'editing' | 'update'> & {
  readonly save: SaveOverrides
  readonly showInfo: (message: string) => void
}

/** Answers the questions that saves have met. "Mine" sends the change again, over the version that was described. */
export function createConflictChoices({ store, editing, update, save, showInfo }: ChoicesHost) {
  // An answer for a cell that has no open question does nothing. With "theirs" the leader's draft
  // goes last, once the question itself has been dealt with.
  function resolveConflict(target: OverrideTarget, choice: ConflictChoice) {
    const prompt = store().conflicts.get(targetIdOf(target))
    if (!prompt) return
    if (prompt.batch === undefined) resolveOne(prompt, choice)
    else resolveInBatch(prompt, prompt.batch, choice)
    if (choice === 'theirs') update((next) => withDraftDropped(next, target))
  }

  function resolveOne(prompt: CellConflict, choice: ConflictChoice) {
    update((next) => resolvedStore(next, prompt.cell))
    if (choice === 'theirs') return
    // One answer covers every conflict of the question, but each cell keeps its own described
    // version, so the new save expects the right one for each.
    const decisions = new Map(
      prompt.conflicts.map((conflict) => [targetIdOf(conflict), decisionOn(conflict, choice)] as const),
    )
    sendAgain(prompt, decisions, ({ operations, seen }) => save(operations, prompt.cell, { seen, kept: prompt.kept }))
  }

  function resolveInBatch({ cell, conflicts }: CellConflict, name: string, choice: ConflictChoice) {
    const conflict = conflicts[0]
    if (!conflict) return
    update((next) => chosenStore(next, cell, name, decisionOn(conflict, choice)))
    const chosen = store()
    const batch = chosen.batches.get(name)
    // The choice is stored by now. Nothing goes out while another conflicted cell waits for its
    // answer, or when the batch can no longer be finished.
    if (!batch || batchAsking(batch) || abandonedBatches(chosen).includes(name) || !editing()) return
    update((next) => withoutBatch(next, name))
    const { confirmed, pending } = store()
    // Pending changes count too: a cell that the leader has changed again since the batch was made
    // is left out, so the batch doesn't go over the newer change.
    const unchanged = stillAsSeen(batch, shownOverrides(confirmed, pending), store())
    sendAgain(unchanged, batch.choices, ({ operations, seen }) => {
      const first = operations[0]
      // `exact` holds the save to the versions in `seen`, so a further conflict isn't settled by
      // itself as a lost answer but leads to questions again.
      if (first) save(operations, cellOf(first), { seen, kept: batch.kept, batch: batch.kind, exact: true })
    })
  }

  function sendAgain(
    refused: RefusedOperations,
    decisions: ReadonlyMap<string, BatchChoice>,
    send: (resent: ResentOperations) => void,
  ) {
    const input = editing()?.current.input
    if (!input) return
    const { confirmed } = store()
    const resent = resentOperations(refused, decisions, confirmed, boardEditIndex(input, confirmed))
    if (resent.operations.length > 0) send(resent)
    else showInfo(NOTHING_TO_SAVE)
  }

  /** Closes the batches that can't be answered any more. To be called whenever questions or batches have changed. */
  function closeAbandoned() {
    for (const name of abandonedBatches(store())) {
      // The kind is read before the update, because the message needs it afterwards.
      const kind = store().batches.get(name)?.kind
      update((next) => abandonedStore(next, name))
      if (kind) showInfo(BATCH_STOPPED[kind])
    }
  }

  return { resolveConflict, closeAbandoned }
}

function cellOf({ entity, key, field }: OverrideOperation): OverrideTarget {
  return { entity, key, field }
}

function decisionOn({ current }: OverrideConflict, choice: ConflictChoice): BatchChoice {
  return { choice, version: describedVersion(current) }
}

/**
 * A reset counts as no change: version 7 in force gives 7, but a cell cleared at version 7 gives
 * `null`.
 */
function describedVersion(current: OverrideConflict['current']): number | null {
  return current && !current.cleared ? current.version : null
}

function batchAsking({ conflicted, choices }: OverrideBatch): boolean {
  return conflicted.some((id) => !choices.has(id))
}

/** The batch without the cells that have moved on since it was made. */
function stillAsSeen(
  batch: OverrideBatch,
  shown: readonly LeadershipOverride[],
  known: Pick<OverrideStore, 'own' | 'cleared'>,
): OverrideBatch {
  const operations = batch.operations.filter((operation) => {
    const id = targetIdOf(operation)
    if (batch.conflicted.includes(id)) return true
    const saw = batch.seen.get(id) ?? null
    // With 4 seen and no floor, the cell stays only if 4 is still shown and no version above 4 is
    // known. With nothing seen and a floor of 3, a known 3 passes and a known 4 drops the cell.
    const newest = Math.max(saw ?? 0, batch.floors.get(id) ?? 0)
    return activeVersion(shown, operation) === saw && knownVersion(known, id) <= newest
  })
  return operations.length === batch.operations.length ? batch : { ...batch, operations }
}

type RefusedOperations = Pick<OverrideBatch, 'operations' | 'kept'> & { readonly seen?: SeenVersions }
type ResentOperations = { readonly operations: readonly OverrideOperation[]; readonly seen: SeenVersions }

/** What goes out again of a refused save, with the versions that it now expects. */
function resentOperations(
  refused: RefusedOperations,
  decisions: ReadonlyMap<string, BatchChoice>,
  confirmed: readonly LeadershipOverride[],
  values: BoardEditIndex,
): ResentOperations {
  const seen = new Map<string, number | null>()
  const operations: OverrideOperation[] = []
  for (const operation of refused.operations) {
    const id = targetIdOf(operation)
    const decision = decisions.get(id)
    if (decision?.choice === 'theirs') continue
    // The answered version comes first, then the one that the batch saw. A single question carries
    // no `seen`, so its undecided cells take the version that is confirmed now.
    const described = decision
      ? decision.version
      : refused.seen
        ? (refused.seen.get(id) ?? null)
        : activeVersion(confirmed, operation)
    seen.set(id, described)
    // A kept change is worked out anew from its value, against the source and what is shown now,
    // because the change it was to keep may be another one or gone.
    if (operation.op === 'keep' && refused.kept.has(id)) {
      const target = cellOf(operation)
      const mark = described === null ? null : { ...target, version: described }
      const value = refused.kept.get(id)
      // A set goes out even where no change is in force, but a reset needs one. If both sides have
      // reset the cell, nothing is left, and the leader is told so.
      operations.push(...setOverrideOperations(mark, target, value, values.source(target), values.shown(target)))
    } else if (operation.op === 'set' || described !== null) {
      operations.push(operation)
    }
  }
  return { operations, seen }
}
