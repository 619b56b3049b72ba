import { Tooltip } from '../../../../kit/overlays/tooltip'
import type { OverrideTarget } from '../../overrides/leadership-override'
import type { BoardValueContext } from '../cells/board-value-context'
import { markAt } from '../cells/board-value-context'
import { ADDED_LABEL, addedTip } from '../cells/mark-texts'

type AddedNoteProps = { readonly ctx: BoardValueContext; readonly row: Omit<OverrideTarget, 'field'> }

/** On a row that was added on the board. Any other has none. */
export function AddedNote({ ctx, row }: AddedNoteProps) {
  const mark = markAt(ctx, { ...row, field: 'added' })
  if (!mark) return null
  const tip = addedTip(mark)
  return (
    <Tooltip label={tip} tapToOpen describesTrigger={false}>
      <span
        role="img"
        aria-label={`${ADDED_LABEL}. ${tip}`}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip must be reachable by keyboard.
        tabIndex={0}
        className="tone-green mt-1 inline-flex h-5 shrink-0 items-center rounded-full px-1.5 type-caption"
      >
        {ADDED_LABEL}
      </span>
    </Tooltip>
  )
}
