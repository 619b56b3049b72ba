import type { ReactNode } from 'react'
import { RetryButton } from '../controls/retry-button'
import { cx } from '../cx'

type FailedProps = { children: string; onRetry: () => void; busy?: boolean }

/** Replaces a page's content that failed to load: what didn't work, why if we know, and a retry button. */
export function FailedState({ children, reason, onRetry, busy }: FailedProps & { reason?: string }) {
  return (
    <PageMessage alert title={children} text={reason}>
      <RetryButton busy={busy} onClick={onRetry} />
    </PageMessage>
  )
}

/** The same for a list in a column or a picker. */
export function FailedNote({ children, onRetry, busy, className }: FailedProps & { className?: string }) {
  return (
    <div className={cx('grid justify-items-start gap-2', className)}>
      <p role="alert" className="text-secondary">
        {children}
      </p>
      <RetryButton size="small" busy={busy} onClick={onRetry} />
    </div>
  )
}

export type PageMessageProps = {
  title: string
  text?: string
  /** Screen readers announce it at once. */
  alert?: boolean
  /** Its buttons. */
  children?: ReactNode
}

/** Says why a page has no content. It is set like an `EmptyState`, without the icon. */
export function PageMessage({ title, text, alert, children }: PageMessageProps) {
  return (
    <div className="grid justify-items-center gap-5 px-6 py-12 text-center">
      <div role={alert ? 'alert' : undefined} className="max-w-96 text-balance">
        <p className="type-heading">{title}</p>
        {text && <p className="mt-1 text-muted">{text}</p>}
      </div>
      {children && <div className="flex flex-wrap items-start justify-center gap-2">{children}</div>}
    </div>
  )
}
