import type { ReactNode } from 'react'
import { cx } from '../cx'

type EmptyStateProps = {
  icon: ReactNode
  /** The current state. */
  title: ReactNode
  /** How to change it, in one sentence. */
  description?: ReactNode
  /** Adds a card border, for use outside a card. */
  framed?: boolean
  /** At most one button. */
  children?: ReactNode
  className?: string
}

export const ICON_BOX_CLASS =
  'grid size-14 place-items-center rounded-card border border-border bg-subtle text-muted [&>svg]:size-5'

export function EmptyState({ icon, title, description, framed, children, className }: EmptyStateProps) {
  return (
    <div
      className={cx(
        'grid content-center justify-items-center text-center',
        framed ? 'rounded-card border border-border bg-surface px-5 py-16' : 'px-6 py-12',
        className,
      )}
    >
      <div className={cx(ICON_BOX_CLASS, 'mb-4')}>{icon}</div>
      <h2 className="type-heading text-balance">{title}</h2>
      {description && <p className="mt-1 max-w-96 text-balance text-muted">{description}</p>}
      {children && <div className="mt-5">{children}</div>}
    </div>
  )
}
