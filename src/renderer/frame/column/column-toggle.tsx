/*
 * A button that shows or hides the column, with its icon. It holds no state: the parent passes
 * `open`, changes it in `onToggle`, and moves the focus through `ref`.
 */
import type { Ref } from 'react'
import { IconButton } from '../../shared/controls/icon-button'
import { shortcutText } from '../../shared/frame-kind'

const COLUMN_TOGGLE_COPY = { hide: 'Hide sidebar', show: 'Show sidebar' }

type ColumnToggleProps = { open: boolean; onToggle: () => void; ref: Ref<HTMLButtonElement> }

export function ColumnToggle({ open, onToggle, ref }: ColumnToggleProps) {
  // Names what a click will do, not the current state: an open column gives "Hide sidebar". The
  // label and the tip share it.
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

/** A window with its side column. */
function PanelIcon() {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 24 24"
      width={16}
      height={16}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.5}
    >
      <rect x="3.5" y="4" width="17" height="16" rx="3" />
      <path d="M9.2 4v16" />
    </svg>
  )
}
