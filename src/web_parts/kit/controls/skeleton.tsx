import { Bone } from '../../../renderer/shared/states/skeleton'

interface SkeletonProps {
  /** Its size and shape. */
  readonly className?: string
  readonly ariaLabel?: string
  /** Not announced: for all but one block of a group. */
  readonly decorative?: boolean
}

export function Skeleton({ className = '', ariaLabel = 'Loading', decorative = false }: SkeletonProps) {
  const radius = className.includes('rounded') ? 'none' : 'md'
  return <Bone radius={radius} label={decorative ? undefined : ariaLabel} className={className} />
}
