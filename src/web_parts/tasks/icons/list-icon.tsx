import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { parseLeadingIcon } from '../../kit/icons/icon-value'
import { IconSlot } from './icon-slot'
import { useListIcon } from './use-list-icon'

export type ListIconProps = {
  readonly listId: string
  readonly listName: string
  /** As the tree has it. */
  readonly stored: string | null
  readonly canEdit: boolean
  readonly onSaved: () => void
  /** The list's title. */
  readonly children: ReactNode
}

/** A list's title with its icon before it, or after it the button that adds one. */
export function ListIcon({ canEdit, children, ...list }: ListIconProps) {
  const { icon, saveIcon } = useListIcon(list)
  const hasIcon = parseLeadingIcon(icon) !== null
  return (
    <>
      {/* Moved by its style alone: the button keeps the focus when the first icon is chosen. */}
      <span className={cx('flex shrink-0 empty:hidden', !hasIcon && 'order-last')}>
        <IconSlot icon={icon} name={list.listName} canEdit={canEdit} onChange={saveIcon} reveal="title" />
      </span>
      {children}
    </>
  )
}
