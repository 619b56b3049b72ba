/*
 * Draws a full-width button with a label that is cut when too long and a chevron that turns
 * sideways when folded. The caller owns the open state.
 */
import type { ComponentProps } from 'react'
import { cx } from '../cx'
import { CallIcon } from '../icons/call-icon'

/** The head of a section of an area's column, which folds and unfolds it. */
export function FoldButton({ open, children, ...rest }: ComponentProps<'button'> & { readonly open: boolean }) {
  // `className` follows the spread, so one passed by the caller has no effect.
  return (
    <button
      type="button"
      aria-expanded={open}
      {...rest}
      className="flex min-h-7 w-full items-center gap-1 rounded-control px-2 text-secondary -outline-offset-2 type-label hover:text-primary any-pointer-coarse:min-h-11"
    >
      <span dir="auto" data-tip-cut className="truncate">
        {children}
      </span>
      <CallIcon
        name="chevronDown"
        className={cx('size-3 shrink-0 transition-transform duration-80', !open && '-rotate-90')}
      />
    </button>
  )
}
