import { type KeyboardEvent, type ReactNode, useRef } from 'react'
import { tabStopsIn } from '../../../../renderer/shared/focus/restore-focus'
import { Popover } from '../../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'

type PickerPopoverProps = {
  readonly anchorRef: ElementRef
  readonly label: string
  readonly onClose: () => void
  /** A width class. */
  readonly width?: string
  readonly children: ReactNode
}

/** A small panel at its button, open while mounted. It takes the focus, and Tab goes round in it. */
export function PickerPopover({ anchorRef, label, onClose, width = 'w-50', children }: PickerPopoverProps) {
  const contentRef = useRef<HTMLDivElement>(null)
  const stops = () => (contentRef.current ? tabStopsIn(contentRef.current) : [])

  function onKeyDown(event: KeyboardEvent) {
    const all = stops()
    const [first, last] = [all[0], all.at(-1)]
    if (event.key !== 'Tab' || document.activeElement !== (event.shiftKey ? first : last)) return
    event.preventDefault()
    const next = event.shiftKey ? last : first
    next?.focus()
  }
  return (
    <Popover
      anchorRef={anchorRef}
      open
      onClose={onClose}
      onReady={() => stops()[0]?.focus()}
      align="start"
      ariaLabel={label}
      className={width}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it keeps Tab among its controls. */}
      <div ref={contentRef} onKeyDown={onKeyDown}>
        {children}
      </div>
    </Popover>
  )
}
