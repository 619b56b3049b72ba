/*
 * Wraps wide content in a box that scrolls sideways and is a tab stop only while useOverflows
 * reports an overflow, so the keyboard doesn't halt at a box with nothing to scroll.
 */
import { type ReactNode, useRef } from 'react'
import { useOverflows } from '../../../../renderer/shared/layout/use-overflows'

/** Lets a wide table scroll sideways, also by keyboard. */
export function TableScroller({ className, children }: { readonly className?: string; readonly children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const overflows = useOverflows(box)
  return (
    <div
      ref={box}
      tabIndex={overflows ? 0 : undefined}
      className={`overflow-x-auto -outline-offset-2 ${className ?? ''}`}
    >
      {children}
    </div>
  )
}
