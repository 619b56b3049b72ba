import type { LucideIcon } from 'lucide-react'
import { cx } from '../../renderer/shared/cx'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'

type SlideBadgeProps = {
  readonly icon: LucideIcon
  readonly corner: 'left' | 'right'
  /** Its colours. */
  readonly className: string
}

/** A small mark on the upper corner of a box. It shrinks with the slide, so that the text stays readable. */
export function SlideBadge({ icon, corner, className }: SlideBadgeProps) {
  return (
    <span
      className={cx(
        'pointer-events-none absolute top-0 z-2 grid size-[clamp(0.5rem,1.5cqw,1rem)] -translate-y-1/2 place-items-center rounded-full ring-1',
        corner === 'left' ? 'left-0 -translate-x-1/2' : 'right-0 translate-x-1/2',
        className,
      )}
    >
      <StripIcon icon={icon} strokeWidth={2.5} className="size-[65%]" />
    </span>
  )
}
