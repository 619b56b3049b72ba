import { DragOverlay } from '@dnd-kit/core'
import { type ReactNode, useContext } from 'react'
import { createPortal } from 'react-dom'
import { SurroundingDialog } from '../overlays/overlay-layer'

/** What follows the pointer, above the whole page. Keep it rendered, and give it children only during a drag. */
export function MovingCopy({ children }: { children: ReactNode }) {
  const dialog = useContext(SurroundingDialog) // It would cover what lies on the page.
  return createPortal(
    <DragOverlay dropAnimation={null} transition="none" className="pointer-events-none">
      {children && (
        <div aria-hidden data-moving-copy>
          {children}
        </div>
      )}
    </DragOverlay>,
    dialog ?? document.body,
  )
}

/** How many more things travel with the one that is shown. It stands on its owner's top right corner. */
export function OthersBadge({ others }: { others: number }) {
  if (others < 1) return null
  return (
    <span className="absolute -top-2 -right-2 rounded-full bg-dark px-2 py-0.5 text-on-dark tabular-nums type-caption">
      +{others}
    </span>
  )
}
