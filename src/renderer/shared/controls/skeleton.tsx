import { cx } from '../cx'

const RADII = { md: 'rounded-tick', full: 'rounded-full', none: '' }

/** One block in the shape of what is on its way. `className` gives its size. */
export function Bone({ radius = 'md', className }: { radius?: keyof typeof RADII; className: string }) {
  return <div aria-hidden data-skeleton-bone className={cx('bone shrink-0 bg-border', RADII[radius], className)} />
}

/** What is loading, for those who can't see the bones. */
export function SkeletonStatus({ children }: { children: string }) {
  return (
    <p role="status" className="sr-only">
      {children}
    </p>
  )
}
