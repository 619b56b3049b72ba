import {
  type LeadershipOverride,
  type OverrideTarget,
  type StoredOverride,
  targetIdOf,
} from '../overrides/leadership-override'
import { isAddedOverrideKey } from '../overrides/override-keys'
import type { LeadershipBoardEditing } from '../payload/leadership-source'
import { type CellConflict, type OverrideConflict, ROW_FIELDS } from './conflicts'
import { activeOf, changesByCell } from './local-operations'
import type { OwnWrite } from './stamp-operations'

/** How what the server reports joins what a board knows already. */

type Versions = ReadonlyMap<string, number>
type Changes = readonly LeadershipOverride[]

type Knowledge = {
  readonly own: ReadonlyMap<string, OwnWrite>
  readonly cleared: Versions
  readonly unread: ReadonlySet<string>
  /** The read also lists the cells that were reset. */
  readonly listsCleared: boolean
  readonly readAt: string | undefined
}

/** By cell: the version that reset it. `null` when the read doesn't list such cells. */
export function clearedVersionsOf(editing: LeadershipBoardEditing | null): Versions | null {
  if (!editing?.clearedOverrides) return null
  return new Map(editing.clearedOverrides.map((cleared) => [targetIdOf(cleared), cleared.version]))
}

/** The very same record when nothing rises. */
export function raisedFloors(floors: Versions, versions: Versions): Versions {
  const higher = [...versions].filter(([id, version]) => version > (floors.get(id) ?? Number.NEGATIVE_INFINITY))
  return higher.length > 0 ? new Map([...floors, ...higher]) : floors
}

/** The read's own list when it says all there is to say, so that the view that came with it can be drawn. */
export function mergeConfirmed(confirmed: Changes, read: Changes, known: Knowledge): Changes {
  const kept = changesByCell(confirmed)
  const readByCell = changesByCell(read)
  const merged = [...new Set([...kept.keys(), ...readByCell.keys()])].flatMap((id) => {
    const stored = kept.get(id)
    const sent = readByCell.get(id)
    const isKept = stored && !sent && (known.listsCleared || staysOnOlderPayload(id, stored, known))
    const change = sent && stored && stored.version > sent.version ? stored : (sent ?? (isKept ? stored : undefined))
    const floor = known.cleared.get(id)
    return change && (floor === undefined || change.version > floor) ? [change] : []
  })
  const isWholeRead =
    merged.length === read.length && merged.every((change) => readByCell.get(targetIdOf(change)) === change)
  return isWholeRead ? read : merged
}

/** Whether a change that a read lacks is newer than the read. */
function staysOnOlderPayload(id: string, change: LeadershipOverride, { own, unread, readAt }: Knowledge): boolean {
  if (unread.has(id)) return false
  const readTime = Date.parse(readAt ?? '')
  const changeTime = Date.parse(change.updatedAt)
  if (!Number.isNaN(readTime) && !Number.isNaN(changeTime)) return changeTime >= readTime
  const write = own.get(id)
  return write?.active === true && write.version === change.version
}

export function withStoredRows(changes: Changes, rows: readonly StoredOverride[]): Changes {
  const next = changesByCell(changes)
  for (const row of rows) {
    if (row.cleared) next.delete(targetIdOf(row))
    else next.set(targetIdOf(row), activeOf(row))
  }
  return [...next.values()]
}

/** The changes as the server described them where it refused a save. */
export function withCurrent(changes: Changes, conflicts: readonly OverrideConflict[]): Changes {
  const next = changesByCell(changes)
  for (const conflict of conflicts) {
    const { current } = conflict
    if (current && !current.cleared) next.set(targetIdOf(conflict), activeOf(current))
    else next.delete(targetIdOf(conflict))
  }
  return [...next.values()]
}

/** Open questions, as the confirmed changes have them by now. The very same record when nothing is new. */
export function conflictsAsStored(
  prompts: ReadonlyMap<string, CellConflict>,
  confirmed: Changes,
): ReadonlyMap<string, CellConflict> {
  if (prompts.size === 0) return prompts
  const inForce = changesByCell(confirmed)
  const fresh = [...prompts].flatMap(([id, prompt]) =>
    isRowGone(prompt.cell, inForce) ? [] : [[id, promptAsStored(prompt, inForce)] as const],
  )
  const isSame = fresh.length === prompts.size && fresh.every(([id, prompt]) => prompts.get(id) === prompt)
  return isSame ? prompts : new Map(fresh)
}

type InForce = ReadonlyMap<string, LeadershipOverride>

function isRowGone(cell: OverrideTarget, inForce: InForce): boolean {
  return (!ROW_FIELDS.has(cell.field) && rowRemoved(cell, inForce)) || addedRowGone(cell, inForce)
}

function rowRemoved({ entity, key }: OverrideTarget, inForce: InForce): boolean {
  return inForce.has(targetIdOf({ entity, key, field: 'removed' }))
}

function addedRowGone({ entity, key }: OverrideTarget, inForce: InForce): boolean {
  return isAddedOverrideKey(key) && !inForce.has(targetIdOf({ entity, key, field: 'added' }))
}

function promptAsStored(prompt: CellConflict, inForce: InForce): CellConflict {
  const conflicts = prompt.conflicts.map((conflict): OverrideConflict => {
    const { current } = conflict
    const change = inForce.get(targetIdOf(conflict))
    const described = current && !current.cleared ? current.version : null
    if (described === (change?.version ?? null)) return conflict
    return { ...conflict, current: change ? { ...change, cleared: false } : null }
  })
  return conflicts.some((conflict, at) => conflict !== prompt.conflicts[at]) ? { ...prompt, conflicts } : prompt
}
