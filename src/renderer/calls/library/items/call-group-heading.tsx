import type { ReactNode } from 'react'
import { counted } from '../../../../bridge/counted'
import { cx } from '../../../shared/cx'

const monthCountLabel = (count: number) => counted(count, 'call')

export const callGroupHeadingId = (groupKey: string) => `calls-group-${groupKey}`

type CallGroupHeadingProps = { groupKey: string; label: string; count?: number; className?: string }

export function CallGroupHeading({ groupKey, label, count, className }: CallGroupHeadingProps) {
  return (
    <h2 id={callGroupHeadingId(groupKey)} className={cx('flex items-baseline gap-2 type-heading', className)}>
      {label}
      {count !== undefined && (
        <>
          <span aria-hidden="true" className="text-muted tabular-nums type-caption">
            {count}
          </span>
          <span className="sr-only">{monthCountLabel(count)}</span>
        </>
      )}
    </h2>
  )
}

export function CallGroupSection({ children, ...heading }: CallGroupHeadingProps & { children: ReactNode }) {
  return (
    <section aria-labelledby={callGroupHeadingId(heading.groupKey)}>
      <CallGroupHeading {...heading} />
      {children}
    </section>
  )
}
