import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { cx } from '../cx'
import { OverlayLayer } from './overlay-layer'
import { EDGE_LOOK } from './overlay-look'
import { stackOverlay } from './overlay-stack'
import { restoreFocus } from './restore-focus'
import { useOverlayMotion } from './use-overlay-motion'

const WIDTHS = { answer: 'w-105', task: 'w-120', read: 'w-140' }

interface DrawerProps {
  readonly labelledBy: string
  /** To answer something, to work on a task, or to read. */
  readonly width: keyof typeof WIDTHS
  /** Called on Escape. Unmount the drawer here. */
  readonly onRequestClose: () => void
  readonly children: ReactNode
}

/**
 * A non-modal detail panel at the right edge; render it only while open. Where a stray click could lose work, use
 * `ModalDialog` with the placement "right" instead.
 */
export function Drawer(props: DrawerProps) {
  return (
    <OverlayLayer>
      <DrawerPanel {...props} />
    </OverlayLayer>
  )
}

function DrawerPanel({ labelledBy, width, onRequestClose, children }: DrawerProps) {
  const ref = useRef<HTMLElement>(null)
  const openerRef = useRef<Element | null>(null)
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    onRequestClose()
  })
  useOverlayMotion(ref, 'drawer')
  useLayoutEffect(() => {
    const panel = ref.current
    if (!panel) return
    if (!panel.contains(document.activeElement)) openerRef.current = document.activeElement
    const first = panel.querySelector<HTMLElement>('[data-autofocus]') ?? panel
    first.focus()
    const unstack = stackOverlay({ panel, onEscape })
    return () => {
      unstack()
      restoreFocus(() => (openerRef.current instanceof HTMLElement ? openerRef.current : null))
    }
  }, [])
  return (
    <section
      ref={ref}
      aria-labelledby={labelledBy}
      tabIndex={-1}
      className={cx(
        'fixed inset-y-0 right-0 z-50 max-w-full overflow-y-auto overscroll-contain shadow-float outline-hidden [app-region:no-drag]',
        EDGE_LOOK,
        WIDTHS[width],
      )}
    >
      {children}
    </section>
  )
}
