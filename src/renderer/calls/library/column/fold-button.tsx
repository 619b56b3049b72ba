/*
 * Draws the button that heads a foldable section, with a chevron that turns when the section is
 * closed; the open state belongs to the caller.
 */
import type { ComponentProps } from 'react'
import { cx } from '../../../shared/cx'
import { CallIcon } from '../../../shared/icons/call-icon'

/** The head of a section of the column, which folds and unfolds it. */
export function FoldButton({ open, children, ...rest }: ComponentProps<'button'> & { readonly open: boolean }) {
  // The order of the attributes matters: `rest` can replace type and aria-expanded, but not
  // className, which comes after it.
  return (
    <button
      type="button"
      aria-expanded={open}
      {...rest}
      className="flex min-h-7 w-full items-center gap-1 rounded-control px-2 text-secondary -outline-offset-2 type-label hover:text-primary any-pointer-coarse:min-h-11"
    >
      {children}
      <CallIcon name="chevronDown" className={cx('size-3 transition-transform duration-80', !open && '-rotate-90')} />
    </button>
  )
}
