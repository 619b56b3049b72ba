/*
 * Gives the cards a common frame, with a header and a padded body, and a common empty state to put
 * inside it. The header runs from icon to title to badge, and pushes any actions to its far end.
 * The frame fills the height of its cell, so cards in one row end at the same line.
 */
import type { LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { foundationSectionCardClassName } from '../../../kit/controls/foundation-surfaces'

interface DashboardCardChromeProps {
  readonly title: string
  /** Spoken with the title. */
  readonly count?: number
  readonly icon?: LucideIcon
  /** Right after the title. */
  readonly subBadge?: ReactNode
  /** At the end of the header. */
  readonly actions?: ReactNode
  readonly children: ReactNode
}

/**
 * A section is a region for screen readers only when it has a name, so a card without a count is
 * not one. The test is against undefined because 0 is a real count: an empty list of tasks is
 * still named 'Recurring tasks, 0 items'.
 */
export function DashboardCardChrome({ title, count, icon, subBadge, actions, children }: DashboardCardChromeProps) {
  return (
    <section
      aria-label={count === undefined ? undefined : `${title}, ${count} items`}
      className={`${foundationSectionCardClassName} flex h-full min-w-0 flex-col`}
    >
      <header className="flex min-h-12 items-center gap-2 px-4 pt-2">
        {icon && <StripIcon icon={icon} size={16} className="shrink-0 text-secondary" />}
        {/* A badge gives way before the title does. */}
        <h2 data-tip-cut className="min-w-0 truncate type-heading">
          {title}
        </h2>
        {subBadge}
        {actions && <div className="ms-auto flex shrink-0 items-center gap-2">{actions}</div>}
      </header>
      <div className="flex min-w-0 flex-1 flex-col gap-3 px-4 pt-1 pb-4">{children}</div>
    </section>
  )
}

interface CardEmptyStateProps {
  readonly message: string
  readonly icon?: LucideIcon
  readonly action?: ReactNode
}

/**
 * Goes inside the chrome and draws no frame of its own. Only the message is required; icon and
 * action take no space when they are absent.
 */
export function CardEmptyState({ message, icon, action }: CardEmptyStateProps) {
  return (
    <div className="flex flex-col items-start gap-3 py-2">
      {icon && <IconBox icon={icon} />}
      <p className="text-pretty text-secondary">{message}</p>
      {action}
    </div>
  )
}

/** A small framed box. The icon only decorates. */
export function IconBox({ icon }: { readonly icon: LucideIcon }) {
  return (
    <span className="grid size-8 shrink-0 place-items-center rounded-control border border-border bg-subtle text-secondary">
      <StripIcon icon={icon} size={16} />
    </span>
  )
}
