/*
 * Shows how many statuses are hidden, in a chip whose menu brings them back one by one or
 * together, and whose remove button brings back all. It holds no state: the caller owns the hidden
 * set and changes it in `onShow`.
 */
import { SetFilterChip } from '../../shared/controls/chips'
import { TaskIcon } from '../common/task-icon'
import { TaskMenuButton, type TaskMenuItem } from '../pickers/task-menu-button'
import { GROUP_COPY, hiddenStatusesLabel, hiddenStatusesText, showStatusLabel } from './status-copy'

type HiddenStatusesChipProps = {
  readonly hidden: readonly { readonly key: string; readonly label: string }[]
  readonly onShow: (keys: readonly string[]) => void
  /** The chip is about to go, and the focus needs another place. */
  readonly onEmptied: () => void
}

export function HiddenStatusesChip({ hidden, onShow, onEmptied }: HiddenStatusesChipProps) {
  if (hidden.length === 0) return null

  function show(keys: readonly string[]) {
    onShow(keys)
    // With three hidden, showing one leaves the chip in place. Showing the only one, or all three,
    // leaves it nothing to show, so the focus must move.
    if (keys.length === hidden.length) onEmptied()
  }
  const showAll = () => show(hidden.map(({ key }) => key))
  const items = hidden.map(
    ({ key, label }): TaskMenuItem => ({ key, label: showStatusLabel(label), icon: 'eye', run: () => show([key]) }),
  )
  // With a single hidden status, its own entry already does the same.
  if (hidden.length > 1) items.push({ key: '*all', label: GROUP_COPY.showAll, ruleAbove: true, run: showAll })

  return (
    <SetFilterChip removeLabel={GROUP_COPY.showAllStatuses} onRemove={showAll}>
      <TaskMenuButton
        label={hiddenStatusesLabel(hidden.length)}
        items={items}
        rootClassName="flex"
        className="flex items-center gap-1.5 rounded-tick -outline-offset-1"
      >
        <TaskIcon name="eyeOff" className="size-3" />
        {hiddenStatusesText(hidden.length)}
      </TaskMenuButton>
    </SetFilterChip>
  )
}
