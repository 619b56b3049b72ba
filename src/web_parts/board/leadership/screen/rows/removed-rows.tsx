/*
 * Lists the rows taken off the board, each with its name, a line about the removal and a restore
 * button. Nothing is drawn for an empty list, not even the heading. When the editor knows of a
 * conflict about the removal, its prompt appears below the entry, and the answer also decides
 * where the focus goes.
 */
import { useRef } from 'react'
import { Button } from '../../../../../renderer/shared/controls/button'
import { isFirstClick } from '../../../../../renderer/shared/controls/is-first-click'
import { keyboardStillIn } from '../../../../../renderer/shared/focus/restore-focus'
import { DisabledButton } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'
import type { ConflictChoice } from '../../editing/create-conflict-choices'
import type { BoardRemovedRow, OverrideTarget } from '../../overrides/leadership-override'
import { ConflictPrompt } from '../cells/conflict-prompts'
import { removedLine } from '../cells/mark-texts'
import { SubHeading } from '../panels/board-panel'

const RESTORE_LABEL = 'Restore'
export const REMOVED_PEOPLE_HEADING = 'Removed people'
export const REMOVED_CLIENTS_HEADING = 'Removed clients'
export const REMOVED_PRODUCTION_HEADING = 'Removed from production'

type Editing = {
  /**
   * With `null`, the restore button is disabled and shows `tip`.
   */
  readonly editor: BoardEditor | null
  /** Why the board can't be changed. */
  readonly tip: string
}
type RemovedRowsProps = Editing & { readonly heading: string; readonly rows: readonly BoardRemovedRow[] }

/** What was removed on the board, with a way back. */
export function RemovedRows({ heading, rows, editor, tip }: RemovedRowsProps) {
  if (rows.length === 0) return null
  return (
    <div className="grid min-w-0 gap-1">
      <SubHeading>{heading}</SubHeading>
      <ul>
        {rows.map((row) => (
          <RemovedEntry key={`${row.entity}|${row.key}`} row={row} editor={editor} tip={tip} />
        ))}
      </ul>
    </div>
  )
}

function RemovedEntry({ row, editor, tip }: Editing & { readonly row: BoardRemovedRow }) {
  const { entity, key, name } = row
  const restoreRef = useRef<HTMLButtonElement>(null)
  // A removal is addressed like a cell, with `removed` as its field, so conflicts about it are
  // found and answered the same way as those of typed values.
  const target: OverrideTarget = { entity, key, field: 'removed' }
  const conflict = editor?.conflictAt(target)
  // The prompt can vanish with the answer and take the focus with it. After `mine`, the editor is
  // asked to focus the row by its key. The timer then tries the restore button, which works only
  // while this entry is still drawn: once it is gone, the ref is null and nothing happens.
  // `keyboardStillIn` is asked inside the timer, so that it judges the focus as it is by then.
  function afterChoice(choice: ConflictChoice) {
    if (choice === 'mine') editor?.requestFocus(key)
    // The board is drawn with the choice first.
    setTimeout(() => keyboardStillIn() && restoreRef.current?.focus())
  }
  return (
    <li className="flex min-h-9 flex-wrap items-center gap-x-3 gap-y-1 border-divider border-b py-1">
      <span dir="auto" data-tip-cut className="min-w-0 max-w-full truncate">
        {name}
      </span>
      <span className="min-w-40 flex-1 text-muted type-caption">{removedLine(row)}</span>
      {editor ? (
        <Button
          ref={restoreRef}
          variant="secondary"
          size="small"
          aria-label={`${RESTORE_LABEL} ${name}`}
          onClick={(event) => isFirstClick(event) && editor.restoreRow(row)}
        >
          {RESTORE_LABEL}
        </Button>
      ) : (
        <DisabledButton tip={tip}>{RESTORE_LABEL}</DisabledButton>
      )}
      {editor && conflict && (
        <div className="w-full">
          <ConflictPrompt editor={editor} target={target} sentence={conflict.sentence} afterChoice={afterChoice} />
        </div>
      )}
    </li>
  )
}
