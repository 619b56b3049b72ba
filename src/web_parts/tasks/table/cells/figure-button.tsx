/*
 * Draws a figure as a button that keeps no state: the caller swaps it for a box. The label
 * replaces the children for screen readers, so it must include the value.
 */
import type { ReactNode } from 'react'

type FigureButtonProps = { readonly label: string; readonly onClick: () => void; readonly children: ReactNode }

/** A figure that becomes a box when it is pressed. */
export function FigureButton({ label, onClick, children }: FigureButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      onClick={onClick}
      className="min-h-7 min-w-0 grow truncate rounded-control text-right text-secondary tabular-nums -outline-offset-2 any-pointer-coarse:min-h-9.5"
    >
      {children}
    </button>
  )
}
