import type { BoardEditor } from '../../editing/board-editor'
import type { FocusRequest } from '../../editing/override-store'
import { type OverrideTarget, targetIdOf } from '../../overrides/leadership-override'
import { NOT_AVAILABLE } from '../../view/figure-texts'
import type { BoardCellMark } from '../../view/leadership-board-view'

type CellMarksById = Readonly<Record<string, BoardCellMark>>

/** What every cell of the board gets. */
export type BoardValueContext = {
  /** By cell id. */
  readonly marks: CellMarksById
  /** `null` when the board can't be changed. */
  readonly editor: BoardEditor | null
  /** Why it can't be changed. */
  readonly tip: string
  /** What a typed cell without a value shows. */
  readonly emptyText?: string
}

export function boardValueContextOf(
  marks: CellMarksById,
  editor: BoardEditor | null,
  tip: string,
  isZelnorBoard: boolean,
): BoardValueContext {
  return { marks, editor, tip, ...(isZelnorBoard && { emptyText: NOT_AVAILABLE }) }
}

export function markAt({ marks }: Pick<BoardValueContext, 'marks'>, target: OverrideTarget): BoardCellMark | undefined {
  const id = targetIdOf(target)
  return Object.hasOwn(marks, id) ? marks[id] : undefined
}

/** The editor's request, when it is for this row. */
export function focusFor({ editor }: Pick<BoardValueContext, 'editor'>, key: string): FocusRequest | null {
  return editor?.focusRequest?.key === key ? editor.focusRequest : null
}
