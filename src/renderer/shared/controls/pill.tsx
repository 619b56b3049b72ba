import type { ReactNode } from 'react'
import { cx } from '../cx'
import { TONE_CLASS, type Tone } from './tone-class'

/** A status, a label or a tag. Icons in it are 12 px. */
export function Pill({ tone, children }: { tone: Tone; children: ReactNode }) {
  return (
    <span
      className={cx(
        'inline-flex min-h-5.5 max-w-full items-center gap-1 rounded-full px-2 type-caption [&>svg]:size-3',
        TONE_CLASS[tone],
      )}
    >
      {typeof children === 'string' ? (
        <span dir="auto" data-tip-cut className="truncate">
          {children}
        </span>
      ) : (
        children
      )}
    </span>
  )
}
