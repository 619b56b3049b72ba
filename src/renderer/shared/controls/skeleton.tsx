import { cx } from '../cx'

const RADII = { md: 'rounded-tick', full: 'rounded-full', none: '' }

/** One placeholder block of a skeleton. `className` sets its size. */
export function Bone({ radius = 'md', className }: { radius?: keyof typeof RADII; className: string }) {
  return <div aria-hidden data-skeleton-bone className={cx('bone shrink-0 bg-border', RADII[radius], className)} />
}

/** Tells screen readers what is loading. */
export function SkeletonStatus({ children }: { children: string }) {
  return (
    <p role="status" className="sr-only">
      {children}
    </p>
  )
}
