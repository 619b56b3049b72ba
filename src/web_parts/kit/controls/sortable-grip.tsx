import type { DraggableAttributes, DraggableSyntheticListeners } from '@dnd-kit/core'
import { GripVertical } from 'lucide-react'
import type { Ref } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'

const SIZES = { default: 'size-8', compact: 'size-6' }

type SortableGripProps = {
  /** The drag kit's `setActivatorNodeRef`: the keyboard needs it. */
  readonly ref?: Ref<HTMLButtonElement>
  readonly attributes: DraggableAttributes
  readonly listeners: DraggableSyntheticListeners
  readonly ariaLabel: string
  readonly tip?: string
  readonly size?: keyof typeof SIZES
  /** "overlay" lies over the edge of its item, and "inline" stands in its row. */
  readonly placement?: 'overlay' | 'inline'
  /** When an overlay grip shows. */
  readonly revealClassName?: string
  /** For fingers, a compact overlay grip stands beside its item, where it is large enough. */
  readonly reachesOutward?: boolean
}

/** The handle of an item that can be put in another order. */
export function SortableGrip(props: SortableGripProps) {
  const { ref, attributes, listeners, ariaLabel, size = 'default', placement = 'overlay' } = props
  const isOverlay = placement === 'overlay'
  return (
    <button
      ref={ref}
      type="button"
      {...attributes}
      {...listeners}
      aria-label={ariaLabel}
      data-tip={props.tip}
      className={cx(
        'grid shrink-0 cursor-grab touch-none place-items-center rounded-control text-muted -outline-offset-2 hover:text-primary',
        SIZES[size],
        isOverlay && 'absolute top-1/2 left-0 -translate-y-1/2',
        isOverlay && props.revealClassName,
        isOverlay &&
          size === 'compact' &&
          props.reachesOutward &&
          'any-pointer-coarse:-left-4 any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11',
      )}
    >
      <StripIcon icon={GripVertical} size={16} />
    </button>
  )
}
