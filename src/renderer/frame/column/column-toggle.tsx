import type { Ref } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { shortcutText } from '../../shared/frame-kind'
import { PanelIcon } from './panel-icon'

const COLUMN_TOGGLE_COPY = { hide: 'Hide sidebar', show: 'Show sidebar' }

type ColumnToggleProps = { open: boolean; onToggle: () => void; ref: Ref<HTMLButtonElement> }

export function ColumnToggle({ open, onToggle, ref }: ColumnToggleProps) {
  const name = open ? COLUMN_TOGGLE_COPY.hide : COLUMN_TOGGLE_COPY.show
  return (
    <IconButton
      ref={ref}
      label={name}
      data-tip={`${name} (${shortcutText('\\')})`}
      aria-keyshortcuts="Meta+Backslash Control+Backslash"
      onClick={onToggle}
    >
      <PanelIcon />
    </IconButton>
  )
}
