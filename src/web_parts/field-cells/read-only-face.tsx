/*
 * Shows a value in a plain span with no button or handler, marked with its kind for whoever looks
 * it up in the DOM.
 */
import type { ReactNode } from 'react'

type ReadOnlyFaceProps = {
  readonly kind: 'status' | 'priority' | 'due-date' | 'assignee'
  /**
   * An empty text counts as no tip, and the attribute is left out.
   */
  readonly tip?: string
  readonly children: ReactNode
}

/** A value that the person can't change. */
export function ReadOnlyFace({ kind, tip, children }: ReadOnlyFaceProps) {
  return (
    <span
      data-read-only-face={kind}
      data-tip={tip || undefined}
      className="inline-flex align-middle max-w-full items-center gap-2"
    >
      {children}
    </span>
  )
}
