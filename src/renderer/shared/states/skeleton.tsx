import { cx } from '../cx'

const RADII = { md: 'rounded-tick', full: 'rounded-full', none: '' }

type BoneProps = { radius?: keyof typeof RADII; label?: string; className: string }

/** One placeholder block of a skeleton. `className` sets its size. With a label it is announced. */
export function Bone({ radius = 'md', label, className }: BoneProps) {
  const aria = label ? { role: 'status', 'aria-label': label } : { 'aria-hidden': true }
  return <div {...aria} data-skeleton-bone className={cx('bone shrink-0 bg-border', RADII[radius], className)} />
}

/** Tells screen readers what is loading. */
export function SkeletonStatus({ children }: { children: string }) {
  return (
    <p role="status" className="sr-only">
      {children}
    </p>
  )
}
