/*
 * Gives rows their remove button and the handler behind it. A person's row goes on the first click
 * and a client's after a question, but both use the same button. Without an editor a disabled
 * control with a reason takes its place. The handler from `useRemoveRow` takes a key, tells the
 * editor to remove that row, and then asks it for the next focus.
 */
import { X } from 'lucide-react'
import { useCallback } from 'react'
import { isFirstClick } from '../../../../../renderer/shared/controls/is-first-click'
import { cx } from '../../../../../renderer/shared/cx'
import { useLatest } from '../../../../../renderer/shared/use-latest'
import { makeIcon } from '../../../../kit/icons/make-icon'
import { useConfirm } from '../../../../kit/overlays/confirm-dialog'
import { DisabledRemove, REMOVE_ROW_LABEL } from '../../controls/read-only-controls'
import type { OverrideRowEntity } from '../../overrides/leadership-override'
import type { BoardValueContext } from '../cells/board-value-context'
import { focusKeyAfter } from './row-keys'

const REMOVE_DESCRIPTION = 'The row leaves this board, and stays on the sheet. You can restore it below the table.'
const REMOVE_CONFIRM = 'Remove client'
const removeQuestion = (name: string) => `Remove ${name}?`

const RemoveIcon = makeIcon(X)

type RemoveProps = { readonly name: string; readonly onRemove: () => void; readonly compact?: boolean }
type RemoveToolProps = RemoveProps & {
  readonly ctx: BoardValueContext
  /** Why this row can't be removed. */
  readonly blocked?: string | null
}

/** At the end of a person's row. */
export function RemoveTool({ ctx: { editor, tip }, blocked = null, ...row }: RemoveToolProps) {
  if (editor && blocked === null) return <RemoveButton {...row} />
  // With an editor, the reason of the row is shown. Without one, `tip` wins even if the row is
  // blocked, because the whole board can't be changed then.
  return <DisabledRemove name={row.name} compact={row.compact ?? false} tip={(editor && blocked) || tip} />
}

/** At the end of a client's row. */
export function RemoveClientTool({
  ctx: { editor, tip },
  name,
  onRemove,
}: Omit<RemoveToolProps, 'compact' | 'blocked'>) {
  if (editor) return <RemoveRowButton name={name} onRemove={onRemove} />
  return <DisabledRemove name={name} compact tip={tip} />
}

/** Removes at once. The row can be restored. */
function RemoveButton({ name, onRemove, compact = false }: RemoveProps) {
  const label = `${REMOVE_ROW_LABEL}: ${name}`
  return (
    <button
      type="button"
      aria-label={label}
      data-tip={REMOVE_ROW_LABEL}
      onClick={(event) => isFirstClick(event) && onRemove()}
      className={cx(
        'touch-target grid shrink-0 place-items-center rounded-control text-secondary hover:bg-hover hover:text-destructive',
        compact ? 'size-6' : 'size-7',
      )}
    >
      <RemoveIcon size={14} />
    </button>
  )
}

/** Removes a client, after a question. */
function RemoveRowButton({ name, onRemove }: Omit<RemoveProps, 'compact'>) {
  const confirm = useConfirm()
  async function ask() {
    // Nothing is removed until the question is answered, and a refusal leaves the row as it is.
    const isConfirmed = await confirm({
      title: removeQuestion(name),
      description: REMOVE_DESCRIPTION,
      confirmLabel: REMOVE_CONFIRM,
      tone: 'danger',
    })
    if (isConfirmed) onRemove()
  }
  return <RemoveButton name={name} onRemove={() => void ask()} compact />
}

/** Removes a row, and moves the focus to the next one. Stable, so that no row renders again because of it. */
export function useRemoveRow(
  entity: OverrideRowEntity,
  keys: readonly string[],
  addKey: string,
  { editor }: BoardValueContext,
) {
  // Lets the callback read the keys and the editor of the moment of the click without depending on
  // them. A callback that changed with them would make `memoRow` draw the rows again.
  const latest = useLatest({ keys, editor })
  return useCallback(
    (key: string) => {
      // Taken before the removal, because `focusKeyAfter` looks for the removed key in the list.
      // With `a`, `b`, `c`, removing `b` asks for `c`, and removing `c` asks for `addKey`, the
      // button that adds a row.
      const { keys, editor } = latest.current
      editor?.removeRow(entity, key)
      editor?.requestFocus(focusKeyAfter(keys, key, addKey))
    },
    [latest, entity, addKey],
  )
}
