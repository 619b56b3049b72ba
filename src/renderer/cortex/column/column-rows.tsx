/*
 * Draws the rows of the knowledge base column. A row is a list item with one wide button and,
 * where a pin is given, a pin toggle laid over its right end. A document row is the same row
 * filled from a tree node, and a group puts its rows in a labelled list, so a bare row needs a
 * list around it.
 */
import type { ReactNode } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { cx } from '../../shared/cx'
import { passFocusOn } from '../../shared/focus/pass-focus-on'
import { CortexIcon, type CortexIconName } from '../../shared/icons/cortex-icon'
import { COLUMN_ROW_CLASS } from '../../shared/layout/column-row-class'
import { PinToggle } from '../library/cards'
import type { Pin } from '../library/cortex-browse'

type RailRowProps = {
  label: string
  icon: CortexIconName
  /**
   * Null or left out shows no number, while 0 shows as 0 and 1234 as 1,234. With a pin but no
   * count the empty number box stays, which keeps the label from running under the toggle.
   */
  count?: number | null
  current?: boolean
  /** The tooltip. */
  title?: string
  pin?: Pin | null
  onOpen: () => void
}

/**
 * The visible label is hidden from screen readers because the list already carries the same words
 * as its name.
 */
export function RowGroup({ label, children }: { label: string; children: ReactNode }) {
  return (
    <>
      <p aria-hidden className="px-2 pt-4 pb-1 text-secondary type-label">
        {label}
      </p>
      <ul aria-label={label}>{children}</ul>
    </>
  )
}

/** The pin takes the count's place while the pointer or the focus is on the row. */
export function RailRow({ label, icon, count = null, current = false, title, pin, onOpen }: RailRowProps) {
  // The toggle sits beside the button, since a button can't hold another one. This item is what it
  // is placed against, and what the hover and focus styles of both look at.
  return (
    <li ref={passFocusOn} className="group relative flex items-center">
      <button
        type="button"
        aria-current={current ? 'page' : undefined}
        data-tip={title}
        onClick={onOpen}
        className={cx(COLUMN_ROW_CLASS, 'aria-[current=page]:font-medium aria-[current=page]:text-primary')}
      >
        <CortexIcon name={icon} />
        <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
          {label}
        </span>
        {(count !== null || pin) && (
          <span
            className={cx(
              'min-w-6 text-right text-muted tabular-nums type-caption',
              pin && 'group-hover:opacity-0 group-has-focus-visible:opacity-0 any-pointer-coarse:mr-9',
            )}
          >
            {count?.toLocaleString('en')}
          </span>
        )}
      </button>
      {pin && (
        <PinToggle
          name={label}
          pin={pin}
          className="absolute right-0.5 opacity-0 group-hover:opacity-100 group-has-focus-visible:opacity-100 any-pointer-coarse:opacity-100"
        />
      )}
    </li>
  )
}

/**
 * Gives neither count nor pin, so the name has the whole width.
 */
export function DocumentRow({ node, current, onOpen }: { node: CortexTreeNode; current: boolean; onOpen: () => void }) {
  return <RailRow label={node.name} icon={nodeIcon(node)} current={current} onOpen={onOpen} />
}
