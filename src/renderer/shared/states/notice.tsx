import type { ReactNode } from 'react'
import { CloseButton } from '../controls/close-button'
import { cx } from '../cx'

const TONES = {
  /** Something of the person's own is in progress. */
  strong: 'border-primary bg-surface',
  /** Needs the person's attention. */
  amber: 'border-transparent tone-amber',
  /** Failed. */
  red: 'border-transparent tone-red',
  /** Information. */
  neutral: 'border-border bg-surface text-secondary',
}

type NoticeProps = {
  tone: keyof typeof TONES
  icon: ReactNode
  title: string
  titleAs?: 'p' | 'h2'
  /** One sentence. */
  children?: ReactNode
  /** What follows the sentence, and isn't announced with it. */
  body?: ReactNode
  /** One or two buttons of size "bar". */
  actions?: ReactNode
  onClose?: () => void
}

/** A banner above the content it refers to. */
export function Notice({ tone, icon, title, titleAs: Title = 'p', children, body, actions, onClose }: NoticeProps) {
  return (
    <div className={cx('flex flex-wrap items-start gap-x-4 gap-y-2 rounded-card border px-4 py-3', TONES[tone])}>
      <div className="flex min-w-48 flex-1 gap-3 py-1">
        <span className="flex h-[1lh] items-center [&>svg]:size-4">{icon}</span>
        <div className="min-w-0 flex-1 text-secondary wrap-anywhere">
          <div role={tone === 'red' ? 'alert' : undefined}>
            <Title className="type-strong text-primary">{title}</Title>
            {children}
          </div>
          <div className="mt-1 grid grid-cols-1 gap-1 empty:hidden">{body}</div>
        </div>
      </div>
      {(actions || onClose) && (
        <div className="flex items-center gap-2">
          {actions}
          {onClose && <CloseButton onClose={onClose} className="-me-2" />}
        </div>
      )}
    </div>
  )
}
