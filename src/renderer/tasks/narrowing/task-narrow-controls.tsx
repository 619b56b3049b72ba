/*
 * Shows the button that opens the quick filter's panel and, beside it, a chip with the name of the
 * open saved filter. The narrowing itself lives in `control`, and only the menu's open state is
 * kept here. Where narrowing isn't offered, the button stays but is disabled with a reason, while
 * the count, the panel and the chip are left out even if `control` still holds filters.
 */
import { useRef } from 'react'
import { Button } from '../../shared/controls/button'
import { SetFilterChip } from '../../shared/controls/chips'
import { TaskIcon } from '../common/task-icon'
import { fieldLabel } from '../common/task-labels'
import { ToolWord } from '../common/tool-word'
import { useOpenMenu } from '../pickers/use-open-menu'
import { NARROW_COPY, narrowButtonLabel, savedChipLabel } from './narrow-copy'
import type { NarrowOptions } from './narrow-options'
import { TaskNarrowPanel } from './task-narrow-panel'
import { filtersCount, type NarrowingControl } from './use-view-narrowing'

type TaskNarrowControlsProps = {
  readonly control: NarrowingControl
  readonly options: NarrowOptions
  /** The server takes a narrowing for this view. */
  readonly offered: boolean
}

/** The quick filter's button and panel, and the chip of the open saved filter. */
export function TaskNarrowControls({ control, options, offered }: TaskNarrowControlsProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  // `card` is set while the panel is open and carries the props that anchor it to the button.
  const menu = useOpenMenu<'panel'>()
  const count = offered ? filtersCount(control.narrowing.filters) : 0

  // The chip goes away together with its remove button, so the focus moves to the filter button,
  // which is rendered in every case.
  function closeSaved() {
    control.openSaved(null)
    buttonRef.current?.focus()
  }

  return (
    <>
      <Button
        ref={buttonRef}
        variant="quiet"
        size="bar"
        className="relative"
        aria-label={narrowButtonLabel(count)}
        {...menu.triggerProps('panel')}
        disabledReason={offered ? null : NARROW_COPY.notAvailable}
      >
        <TaskIcon name="filter" />
        <ToolWord tip={offered ? undefined : NARROW_COPY.notAvailable}>{NARROW_COPY.button}</ToolWord>{' '}
        {count > 0 && <span className="text-accent tabular-nums">{count}</span>}
      </Button>
      {offered && menu.card && <TaskNarrowPanel {...menu.card} control={control} options={options} />}
      {offered && control.savedName !== null && (
        <span className="flex min-w-24 max-w-80">
          <SetFilterChip
            icon={<TaskIcon name="star" />}
            removeLabel={fieldLabel(NARROW_COPY.closeSaved, savedChipLabel(control.savedName))}
            onRemove={closeSaved}
          >
            {control.savedName}
          </SetFilterChip>
        </span>
      )}
    </>
  )
}
