import type { LeadershipOverride, OverrideOperation, StoredOverride } from '../overrides/leadership-override'
import { type OverrideTarget, targetIdOf } from '../overrides/leadership-override'
import type { LeadershipBoardEditing } from '../payload/leadership-source'
import { type CellConflict, conflictSentenceOf } from './conflicts'
import { activeVersion, applyOperationsLocally, OPTIMISTIC_AUTHOR } from './local-operations'
import type { OwnWrite, SeenVersions } from './stamp-operations'
import {
  clearedVersionsOf,
  conflictsAsStored,
  mergeConfirmed,
  raisedFloors,
  withCurrent,
  withStoredRows,
} from './stored-changes'

/**
 * What a board knows of one month's changes: those on the server, those on their way, and the open questions. Every
 * function answers the next store. `create-override-saves.ts` and `create-conflict-choices.ts` decide when
 * each is called.
 *
 * An older read never brings back a change that is gone, nor drops one that is newer than the read.
 */
export type OverrideStore = {
  /** What the store last took in. */
  readonly from: LeadershipBoardEditing | null
  /** In force on the server, as far as the board knows. At most one for each cell. */
  readonly confirmed: readonly LeadershipOverride[]
  readonly own: ReadonlyMap<string, OwnWrite>
  /** By cell: its changes up to this version were reset, and are never taken in again. */
  readonly cleared: ReadonlyMap<string, number>
  /** Cells that an own save has reached, but whose stored change no answer has shown yet. */
  readonly unread: ReadonlySet<string>
  /** Counts up when a cell has to drop what is typed in it. */
  readonly draftResets: ReadonlyMap<string, number>
  readonly pending: readonly PendingSave[]
  readonly conflicts: ReadonlyMap<string, CellConflict>
  readonly batches: ReadonlyMap<string, OverrideBatch>
  readonly focus: FocusRequest | null
  /** For the page's live region. */
  readonly announcement: string
}

export type PendingSave = {
  readonly id: number
  readonly operations: readonly OverrideOperation[]
  readonly at: string
  readonly seen: SeenVersions
}

/** Asks for a row's first field, and for its text to be selected. */
export type FocusRequest = { readonly key: string; readonly select: boolean }

export type BatchKind = 'copy' | 'reset'
/** `version` is the one that the prompt described. */
export type BatchChoice = { readonly choice: 'theirs' | 'mine'; readonly version: number | null }

/** Many cells that were changed at once, some of which somebody else had changed. It waits for an answer on each of them. */
export type OverrideBatch = {
  readonly kind: BatchKind
  readonly operations: readonly OverrideOperation[]
  readonly kept: ReadonlyMap<string, unknown>
  readonly seen: SeenVersions
  readonly conflicted: readonly string[]
  readonly choices: ReadonlyMap<string, BatchChoice>
  /** By cell: the version that the store knew when the conflicts came in. */
  readonly floors: ReadonlyMap<string, number>
}

export function seededStore(editing: LeadershipBoardEditing | null): OverrideStore {
  return {
    from: editing,
    confirmed: editing?.current.overrides ?? [],
    own: new Map(),
    cleared: clearedVersionsOf(editing) ?? new Map(),
    unread: new Set(),
    draftResets: new Map(),
    pending: [],
    conflicts: new Map(),
    batches: new Map(),
    focus: null,
    announcement: '',
  }
}

export function sameBoard(one: LeadershipBoardEditing | null, other: LeadershipBoardEditing | null): boolean {
  return (
    one !== null &&
    other !== null &&
    one.current.month === other.current.month &&
    one.dashboardId === other.dashboardId &&
    one.spreadsheetId === other.spreadsheetId
  )
}

/** Takes in a new read of the board. */
export function receivedStore(store: OverrideStore, editing: LeadershipBoardEditing | null): OverrideStore {
  if (!editing || !sameBoard(store.from, editing)) return seededStore(editing)
  const clearedVersions = clearedVersionsOf(editing)
  const cleared = clearedVersions ? raisedFloors(store.cleared, clearedVersions) : store.cleared
  const read = editing.current.overrides
  const confirmed = mergeConfirmed(store.confirmed, read, {
    ...{ own: store.own, cleared, unread: store.unread },
    listsCleared: clearedVersions !== null,
    readAt: editing.overridesReadAt,
  })
  const conflicts = conflictsAsStored(store.conflicts, confirmed)
  return {
    ...store,
    from: editing,
    ...{ confirmed, cleared, conflicts },
    unread: without(store.unread, [...read.map(targetIdOf), ...(clearedVersions?.keys() ?? [])]),
    announcement: conflicts === store.conflicts ? store.announcement : firstSentenceOf(conflicts),
  }
}

function firstSentenceOf(conflicts: OverrideStore['conflicts']): string {
  return [...conflicts.values()].map(conflictSentenceOf).find((sentence) => sentence !== '') ?? ''
}

/** A save whose answer holds the stored rows. */
export function answeredStore(
  store: OverrideStore,
  saveId: number,
  cell: OverrideTarget,
  rows: readonly StoredOverride[],
): OverrideStore {
  const ids = rows.map(targetIdOf)
  const own = new Map(store.own)
  for (const row of rows) own.set(targetIdOf(row), { version: row.version, active: !row.cleared })
  const clearedRows = rows.filter((row) => row.cleared).map((row) => [targetIdOf(row), row.version] as const)
  const confirmed = withStoredRows(store.confirmed, rows)
  const open = withoutConflictsOn(store.conflicts, [targetIdOf(cell), ...ids])
  return {
    ...withoutPending(store, saveId),
    ...{ own, confirmed },
    cleared: raisedFloors(store.cleared, new Map(clearedRows)),
    unread: without(store.unread, ids),
    conflicts: conflictsAsStored(open, confirmed),
  }
}

/** A save that the server took, but whose answer couldn't be read. The next read says which versions it got. */
export function landedUnreadStore(
  store: OverrideStore,
  saveId: number,
  sent: readonly OverrideOperation[],
  at: string,
): OverrideStore {
  // A read that overtook the answer has shown the others already, with their real versions.
  const operations = sent.filter(
    (operation) => (activeVersion(store.confirmed, operation) ?? 0) <= (operation.expectedVersion ?? 0),
  )
  const floors = new Map<string, number>()
  for (const operation of operations) {
    const id = targetIdOf(operation)
    const known = [floors.get(id), operation.expectedVersion, activeVersion(store.confirmed, operation)]
    floors.set(id, Math.max(0, store.cleared.get(id) ?? 0, ...known.map((version) => version ?? 0)))
  }
  const own = new Map(store.own)
  const unread = new Set(store.unread)
  for (const operation of operations) {
    const id = targetIdOf(operation)
    const active = operation.op !== 'reset'
    own.set(id, { version: (floors.get(id) ?? 0) + 1, active })
    if (active) unread.add(id)
  }
  const applied = applyOperationsLocally(store.confirmed, operations, at, OPTIMISTIC_AUTHOR)
  const confirmed = applied.map((change) => {
    const floor = floors.get(targetIdOf(change))
    return floor === undefined ? change : { ...change, version: floor + 1 }
  })
  const conflicts = withoutConflictsOn(store.conflicts, sent.map(targetIdOf))
  return { ...withoutPending(store, saveId), ...{ own, unread, confirmed, conflicts } }
}

/** A save that met somebody else's change. The question may close at once, as on a client that is gone by now. */
export function conflictedStore(store: OverrideStore, saveId: number, prompt: CellConflict): OverrideStore {
  return askingStore(store, saveId, [prompt])
}

export function batchConflictedStore(
  store: OverrideStore,
  saveId: number,
  name: string,
  prompts: readonly CellConflict[],
  batch: Omit<OverrideBatch, 'floors'>,
): OverrideStore {
  const asking = askingStore(store, saveId, prompts)
  const floors = new Map(batch.operations.map(targetIdOf).map((id) => [id, knownVersion(asking, id)]))
  return { ...asking, batches: new Map([...asking.batches, [name, { ...batch, floors }]]) }
}

/** Of several questions, the first one is read out. */
function askingStore(store: OverrideStore, saveId: number, prompts: readonly CellConflict[]): OverrideStore {
  const met = prompts.flatMap(({ conflicts }) => conflicts)
  const clearedNow = met.flatMap((conflict) =>
    conflict.current?.cleared ? [[targetIdOf(conflict), conflict.current.version] as const] : [],
  )
  const asked = prompts.map((prompt) => [targetIdOf(prompt.cell), prompt] as const)
  const confirmed = withCurrent(store.confirmed, met)
  const conflicts = conflictsAsStored(new Map([...store.conflicts, ...asked]), confirmed)
  const opened = asked.flatMap(([id]) => conflicts.get(id) ?? [])[0]
  return {
    ...withoutPending(store, saveId),
    ...{ confirmed, conflicts },
    cleared: raisedFloors(store.cleared, new Map(clearedNow)),
    unread: without(store.unread, met.map(targetIdOf)),
    announcement: opened ? conflictSentenceOf(opened) : store.announcement,
  }
}

/** A save that left nothing behind: it was withdrawn, failed, or had nothing to send. */
export function droppedStore(store: OverrideStore, saveId: number): OverrideStore {
  return withoutPending(store, saveId)
}

export function resolvedStore(store: OverrideStore, cell: OverrideTarget): OverrideStore {
  return { ...store, conflicts: withoutConflictsOn(store.conflicts, [targetIdOf(cell)]), announcement: '' }
}

export function chosenStore(
  store: OverrideStore,
  cell: OverrideTarget,
  name: string,
  choice: BatchChoice,
): OverrideStore {
  const resolved = resolvedStore(store, cell)
  const batch = store.batches.get(name)
  if (!batch) return resolved
  const choices = new Map([...batch.choices, [targetIdOf(cell), choice]])
  return { ...resolved, batches: new Map([...store.batches, [name, { ...batch, choices }]]) }
}

/** What is typed in a cell gives way to what its leader has just chosen to keep. */
export function withDraftDropped(store: OverrideStore, cell: OverrideTarget): OverrideStore {
  const id = targetIdOf(cell)
  return { ...store, draftResets: new Map([...store.draftResets, [id, (store.draftResets.get(id) ?? 0) + 1]]) }
}

/** Batches that can't be answered as they were asked: a question of theirs has closed, or a cell has moved on. */
export function abandonedBatches(store: OverrideStore): string[] {
  const isAbandoned = (name: string, { conflicted, choices, floors }: OverrideBatch) =>
    conflicted.some((id) => {
      const isAsked = choices.has(id) || store.conflicts.get(id)?.batch === name
      return !isAsked || knownVersion(store, id) > (floors.get(id) ?? 0)
    })
  return [...store.batches].filter(([name, batch]) => isAbandoned(name, batch)).map(([name]) => name)
}

export function abandonedStore(store: OverrideStore, name: string): OverrideStore {
  const conflicts = new Map([...store.conflicts].filter(([, { batch }]) => batch !== name))
  const hasClosed = conflicts.size < store.conflicts.size
  return { ...withoutBatch(store, name), conflicts, announcement: hasClosed ? '' : store.announcement }
}

export function withoutBatch(store: OverrideStore, name: string): OverrideStore {
  return { ...store, batches: withoutIds(store.batches, [name]) }
}

/** The version that own saves and resets show for a cell, or 0. */
export function knownVersion({ own, cleared }: Pick<OverrideStore, 'own' | 'cleared'>, id: string): number {
  return Math.max(own.get(id)?.version ?? 0, cleared.get(id) ?? 0)
}

/** What the board shows: the confirmed changes, and over them those on their way. */
export function shownOverrides(
  confirmed: readonly LeadershipOverride[],
  pending: readonly PendingSave[],
): readonly LeadershipOverride[] {
  return pending.reduce<readonly LeadershipOverride[]>(
    (changes, { operations, at }) => applyOperationsLocally(changes, operations, at, OPTIMISTIC_AUTHOR),
    confirmed,
  )
}

function withoutPending(store: OverrideStore, saveId: number): OverrideStore {
  return { ...store, pending: store.pending.filter(({ id }) => id !== saveId) }
}

function withoutConflictsOn(conflicts: OverrideStore['conflicts'], ids: readonly string[]): OverrideStore['conflicts'] {
  return ids.some((id) => conflicts.has(id)) ? withoutIds(conflicts, ids) : conflicts
}

function withoutIds<Value>(record: ReadonlyMap<string, Value>, ids: readonly string[]): ReadonlyMap<string, Value> {
  return new Map([...record].filter(([id]) => !ids.includes(id)))
}

function without(set: ReadonlySet<string>, ids: readonly string[]): ReadonlySet<string> {
  const gone = new Set(ids)
  return new Set([...set].filter((id) => !gone.has(id)))
}
