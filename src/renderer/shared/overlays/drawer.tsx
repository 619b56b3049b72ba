import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { cx } from '../cx'
import { restoreFocus } from '../focus/restore-focus'
import { OverlayLayer } from './overlay-layer'
import { EDGE_LOOK, type PanelAttributes, type PanelShape } from './overlay-look'
import { stackOverlay } from './overlay-stack'
import { useOverlayMotion } from './use-overlay-motion'

const WIDTHS = { answer: 'w-105', task: 'w-120', read: 'w-140' }

interface DrawerProps {
  /** The id of its title. Without one, give it an `aria-label` in `attributes`. */
  readonly labelledBy: string | undefined
  /** To answer something, to work on a task, or to read. */
  readonly width: keyof typeof WIDTHS | PanelShape
  readonly attributes?: PanelAttributes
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

function DrawerPanel({ labelledBy, width, attributes, onRequestClose, children }: DrawerProps) {
  const shape: PanelShape =
    typeof width === 'string' ? { layout: 'inset-y-0 right-0 max-w-full', box: cx(EDGE_LOOK, WIDTHS[width]) } : width
  const ref = useRef<HTMLElement>(null)
  const openerRef = useRef<Element | null>(null)
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    onRequestClose()
  })
  useOverlayMotion(ref, shape.motion ?? 'drawer')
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
      {...attributes}
      aria-labelledby={labelledBy}
      tabIndex={-1}
      className={cx(
        'fixed z-50 overflow-y-auto overscroll-contain shadow-float outline-hidden [app-region:no-drag]',
        shape.layout,
        shape.box,
      )}
    >
      {children}
    </section>
  )
}
