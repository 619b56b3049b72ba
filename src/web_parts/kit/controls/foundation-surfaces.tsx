/*
 * Thin wrappers that give cards, icon boxes and empty states their common look. The box wrappers
 * join the caller's `className` to fixed classes, while the empty state hands its props on to the
 * shared `EmptyState`.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { EmptyState, ICON_BOX_CLASS } from '../../../renderer/shared/states/empty-state'

type BoxProps = { readonly children: ReactNode; readonly className?: string }

/**
 * An element that isn't a `section` can take the card look from this string.
 */
export const foundationSectionCardClassName = 'rounded-card border border-border bg-surface'

export function FoundationSectionCard({ children, className }: BoxProps) {
  return <section className={cx(foundationSectionCardClassName, className)}>{children}</section>
}

export function FoundationIconBox({ children, className }: BoxProps) {
  return <div className={cx(ICON_BOX_CLASS, className)}>{children}</div>
}

interface FoundationEmptyStateProps {
  readonly icon: ReactNode
  readonly title: ReactNode
  readonly description?: ReactNode
  /** "embedded" has no frame, for use inside a card. */
  readonly surface?: 'framed' | 'embedded'
  readonly className?: string
  /** Its actions. */
  readonly children?: ReactNode
}

export function FoundationEmptyState({ surface = 'framed', ...props }: FoundationEmptyStateProps) {
  // `surface` is taken out of the props above and reaches `EmptyState` only as this flag.
  return <EmptyState {...props} framed={surface === 'framed'} />
}
