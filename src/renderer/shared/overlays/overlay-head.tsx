import type { ReactNode } from 'react'
import { CloseButton } from '../controls/close-button'

interface OverlayHeadProps {
  readonly titleId: string
  readonly title: string
  readonly onClose: () => void
  /** Buttons before the close button. */
  readonly children?: ReactNode
}

/** The sticky header of a drawer or a read-only dialog. */
export function OverlayHead({ titleId, title, onClose, children }: OverlayHeadProps) {
  return (
    <div className="sticky top-0 z-10 flex items-center gap-2 bg-elevated py-3 pr-3 pl-5">
      <h2 id={titleId} dir="auto" data-tip-cut className="grow truncate text-left type-title">
        {title}
      </h2>
      {children}
      <CloseButton onClose={onClose} />
    </div>
  )
}
