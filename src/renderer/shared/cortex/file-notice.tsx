import type { ReactNode } from 'react'
import { cx } from '../cx'

export type FileNoticeProps = {
  readonly title: string
  readonly body: string
  readonly className?: string
  /** Its actions. */
  readonly children?: ReactNode
}

/** Says why a document's file isn't shown, on the document's page and in the reader alike. */
export function FileNotice({ title, body, className, children }: FileNoticeProps) {
  return (
    <div
      role="note"
      aria-label={title}
      className={cx('grid max-w-3xl justify-items-start gap-3 rounded-card bg-subtle px-4 py-3', className)}
    >
      <div>
        <strong className="type-strong">{title}</strong>
        <p className="text-secondary">{body}</p>
      </div>
      {children}
    </div>
  )
}
