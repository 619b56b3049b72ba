import type { ComponentProps, ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { type SlideRect, slideRectStyle } from '../slide-rect'

type SlideButtonProps = Omit<ComponentProps<'button'>, 'style' | 'className' | 'children'> & {
  readonly boundingBox: SlideRect
  /** Classes of what shows on the box. Their `group-…` variants follow the button. */
  readonly look: string
  readonly badge: ReactNode
  /** Above its neighbours. */
  readonly raised?: boolean
}

/**
 * A button over a part of a slide. It shows exactly there, but is never too small to press: it grows to the right and
 * downwards, where the next one lies on top of it.
 */
export function SlideButton({ boundingBox, look, badge, raised = false, ...rest }: SlideButtonProps) {
  return (
    <div style={slideRectStyle(boundingBox)} className={cx('group absolute', raised && 'z-1')}>
      <button
        type="button"
        {...rest}
        className="absolute top-0 left-0 size-full min-h-11 min-w-11 rounded-tick unusable:cursor-not-allowed"
      />
      <span aria-hidden className={cx('pointer-events-none absolute inset-0 rounded-tick', look)} />
      <span aria-hidden className="pointer-events-none">
        {badge}
      </span>
    </div>
  )
}
