import type { OverrideEntity, OverrideTarget } from '../overrides/leadership-override'
import { overrideCellId, rowCellPrefix, targetIdOf } from '../overrides/leadership-override'
import { keepOverrideOperations, resetOverrideOperations } from '../overrides/override-operations'
import type { BoardCellMark } from '../view/leadership-board-view'
import type { BoardEditIndex } from './board-edit-index'
import { type CellConflict, conflictSentenceOf } from './conflicts'
import type { ResolveConflict } from './create-conflict-choices'
import type { OverrideSaves, SaveOverrides } from './create-override-saves'
import { duplicateOf, sameName } from './duplicates'
import type { FocusRequest, OverrideStore } from './override-store'
import { type BoardRowActions, boardRowActions } from './row-actions'
import { checkValue } from './typed-values'
import { cellMarkRef, sameOverrideValue, valueOperations } from './value-operations'

export type CellPrompt = { readonly target: OverrideTarget; readonly sentence: string }

/** Everything that the cells, rows and questions of an editable board can do. Refusals are sentences for the screen. */
export type BoardEditor = Pick<BoardEditIndex, 'shown' | 'people'> &
  BoardRowActions & {
    /** An edit of a cell begins: the version in force now is the one that its leader saw. */
    readonly begin: (target: OverrideTarget) => void
    readonly cancel: (target: OverrideTarget) => void
    /** Draws the whole board as if the value were saved. `null` ends that. */
    readonly preview: (target: OverrideTarget, value: string | number | null) => void
    /** Saves a value. Answers why it can't be saved, or `null`. */
    readonly commit: (target: OverrideTarget, value: unknown) => string | null
    readonly reset: (target: OverrideTarget) => void
    readonly keep: (target: OverrideTarget) => void
    readonly conflictAt: (target: OverrideTarget) => { readonly sentence: string } | null
    readonly conflictsOn: (entity: OverrideEntity, key: string) => readonly CellPrompt[]
    readonly resolveConflict: ResolveConflict
    /** When it rises, the cell drops what is typed in it. */
    readonly draftResetsOf: (target: OverrideTarget) => number
    /** Everything that a row shows of the editor. While each member is the same, the row looks the same. */
    readonly partsOfRow: (entity: OverrideEntity, key: string) => readonly unknown[]
    readonly focusRequest: FocusRequest | null
    readonly requestFocus: (key: string) => void
    readonly focusDone: () => void
    /** For the page's polite live region. */
    readonly announcement: string
  }

export type BoardEditorWiring = Pick<OverrideStore, 'conflicts' | 'draftResets' | 'announcement'> & {
  readonly index: BoardEditIndex
  /** By cell (`overrideCellId`). */
  readonly marks: Readonly<Record<string, BoardCellMark>>
  readonly focusRequest: FocusRequest | null
  readonly save: SaveOverrides
  readonly begin: BoardEditor['begin']
  readonly cancel: BoardEditor['cancel']
  /** The version at the edit's beginning, once. `undefined` when none began. */
  readonly takeBase: (target: OverrideTarget) => number | null | undefined
  readonly resolveConflict: ResolveConflict
  readonly setFocus: (request: FocusRequest | null) => void
  readonly preview?: BoardEditor['preview']
  readonly withdrawAdd?: OverrideSaves['withdrawAdd']
}

/** The key of such a row holds the name, so that another way to write it is no other person. */
const NAME_FIELDS: ReadonlySet<string> = new Set(['person'])

export function boardEditor(wiring: BoardEditorWiring): BoardEditor {
  const { index, marks, conflicts, draftResets, save, setFocus } = wiring
  const markAt = ({ entity, key, field }: OverrideTarget) => marks[overrideCellId(entity, key, field)]

  function commit(target: OverrideTarget, value: unknown): string | null {
    const checked = checkValue(target, value)
    if (!checked.ok) return checked.error
    const shown = index.shown(target)
    const duplicate = duplicateOf(index.rows, target, checked.value)
    if (duplicate && !sameName(checked.value, shown)) return duplicate
    const base = wiring.takeBase(target)
    if (sameOverrideValue(checked.value, shown)) return null
    if (NAME_FIELDS.has(target.field) && sameName(checked.value, shown)) return null
    save(valueOperations(index, markAt(target), target, checked.value), target, { base })
    return null
  }

  function reset(target: OverrideTarget) {
    const mark = markAt(target)
    if (mark) save(resetOverrideOperations(cellMarkRef(target, mark)), target)
  }

  function keep(target: OverrideTarget) {
    const mark = markAt(target)
    const raw = mark && index.rawMark(cellMarkRef(target, mark))
    if (raw) save(keepOverrideOperations(raw), target, { kept: new Map([[targetIdOf(raw), raw.value]]) })
  }

  function promptsOn(entity: OverrideEntity, key: string): readonly CellConflict[] {
    if (conflicts.size === 0) return []
    return [...conflicts.values()].filter(({ cell }) => cell.entity === entity && cell.key === key)
  }

  function partsOfRow(entity: OverrideEntity, key: string): readonly unknown[] {
    const { focusRequest } = wiring
    const prefix = rowCellPrefix(entity, key)
    return [
      ...[index.rowAt(entity, key), index.everybody, focusRequest?.key === key && focusRequest],
      ...promptsOn(entity, key),
      ...[...draftResets].flatMap(([id, count]) => (id.startsWith(prefix) ? [id, count] : [])),
    ]
  }

  return {
    shown: index.shown,
    people: index.people,
    begin: wiring.begin,
    cancel: wiring.cancel,
    preview: wiring.preview ?? (() => {}),
    commit,
    reset,
    keep,
    conflictAt(target) {
      const prompt = conflicts.get(targetIdOf(target))
      return prompt ? { sentence: conflictSentenceOf(prompt) } : null
    },
    conflictsOn: (entity, key) =>
      promptsOn(entity, key).map((prompt) => ({ target: prompt.cell, sentence: conflictSentenceOf(prompt) })),
    resolveConflict: wiring.resolveConflict,
    draftResetsOf: (target) => draftResets.get(targetIdOf(target)) ?? 0,
    partsOfRow,
    focusRequest: wiring.focusRequest,
    requestFocus: (key) => setFocus({ key, select: false }),
    focusDone: () => setFocus(null),
    announcement: wiring.announcement,
    ...boardRowActions({ index, markAt, save, setFocus, withdrawAdd: wiring.withdrawAdd }),
  }
}
