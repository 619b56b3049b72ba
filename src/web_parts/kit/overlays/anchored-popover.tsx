import { type AriaRole, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { restoreFocus } from '../../../renderer/shared/focus/restore-focus'
import { OverlayLayer } from '../../../renderer/shared/overlays/overlay-layer'
import { FLOATING_LOOK } from '../../../renderer/shared/overlays/overlay-look'
import { holdsFocus, stackOverlay } from '../../../renderer/shared/overlays/overlay-stack'
import { tabAsIfAfterButton } from '../../../renderer/shared/overlays/popover'
import { useOverlayMotion } from '../../../renderer/shared/overlays/use-overlay-motion'
import { type ElementRef, type PlacementOptions, placeAnchoredPanel } from './place-anchored-panel'
import { WebPortalFrame } from './web-portal-frame'

export type PopoverCloseReason = 'escape' | 'outside'

export interface AnchoredPopoverProps extends PlacementOptions {
  readonly anchorRef: ElementRef
  readonly open: boolean
  readonly onClose: (reason: PopoverCloseReason) => void
  /** Called once per opening, when the panel has been placed. The panel takes no focus by itself: move it here. */
  readonly onReady?: () => void
  /** Replaces what Escape does, which is to focus the anchor and call `onClose`. */
  readonly onEscape?: (event: KeyboardEvent) => void
  readonly role?: AriaRole
  readonly ariaLabel?: string
  /** Each change places the panel again. */
  readonly placementNonce?: unknown
  readonly className?: string
  readonly testId?: string
  readonly id?: string
  readonly children: ReactNode
}

/** An `AnchoredPopover` that looks like a card. */
export function Popover({ className, ...props }: Omit<AnchoredPopoverProps, 'role' | 'id'>) {
  return <AnchoredPopover {...props} className={cx(FLOATING_LOOK, 'p-2', className)} />
}

/** A panel next to its anchor, inside the window. It has no look of its own: pass `FLOATING_LOOK` for the usual one. */
export function AnchoredPopover(props: AnchoredPopoverProps) {
  return props.open ? <OpenPopover {...props} /> : null
}

function OpenPopover(props: AnchoredPopoverProps) {
  // An anchor that mounts together with its popover isn't there until this render has been committed.
  const [waitsForAnchor, setWaitsForAnchor] = useState(!props.anchorRef.current)
  useLayoutEffect(() => setWaitsForAnchor(false), [])
  if (waitsForAnchor) return null
  return <PopoverPortal {...props} />
}

function PopoverPortal(props: AnchoredPopoverProps) {
  // Found by the element, because the editor renders popovers in React roots of their own.
  const [dialog] = useState(() => props.anchorRef.current?.closest('dialog'))
  return (
    <OverlayLayer dialog={dialog}>
      <WebPortalFrame>
        <PopoverPanel {...props} />
      </WebPortalFrame>
    </OverlayLayer>
  )
}

function PopoverPanel(props: AnchoredPopoverProps) {
  const { anchorRef, role = 'dialog' } = props
  const panelRef = useRef<HTMLDivElement>(null)
  usePlacement(panelRef, props)
  useDismissal(panelRef, props)
  useOverlayMotion(panelRef, 'float')

  useEffect(() => {
    if (role !== 'dialog') return
    const onKeyDown = (event: KeyboardEvent) => {
      if (panelRef.current && anchorRef.current) tabAsIfAfterButton(event, panelRef.current, anchorRef.current)
    }
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [role, anchorRef])

  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: it always has a role.
    <div
      ref={panelRef}
      id={props.id}
      role={role}
      aria-label={props.ariaLabel}
      data-testid={props.testId}
      data-overlay-primitive={role === 'menu' ? 'menu' : 'popover'}
      data-print="hide"
      className={cx(
        'fixed top-0 left-0 z-50 max-w-[calc(100vw-1rem)] overscroll-contain [app-region:no-drag] print:hidden',
        props.className,
      )}
    >
      {props.children}
    </div>
  )
}

function usePlacement(panelRef: ElementRef, props: AnchoredPopoverProps) {
  const { anchorRef, align, matchAnchorWidth, avoidRef, avoidRefs, safeBoundsRef, maxHeight, fitToAnchorSide } = props
  const isPlaced = useRef(false)

  const place = useEffectEvent(() => {
    const panel = panelRef.current
    const anchor = anchorRef.current
    if (!panel) return
    panel.style.visibility = anchor || isPlaced.current ? '' : 'hidden'
    if (!anchor) return
    placeAnchoredPanel(panel, anchor, props)
    if (isPlaced.current) return
    isPlaced.current = true
    props.onReady?.()
  })

  const inputs = [align, matchAnchorWidth, avoidRef, avoidRefs, safeBoundsRef, maxHeight, fitToAnchorSide]
  // biome-ignore lint/correctness/useExhaustiveDependencies: `place` reads them.
  useLayoutEffect(() => place(), [anchorRef, props.placementNonce, ...inputs])

  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel) return
    const onChange = (event: Event) => {
      if (!(event.target instanceof Node && panel.contains(event.target))) place()
    }
    // Content that arrives late would otherwise grow out of the window. Unit tests run without the observer.
    const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(() => place())
    observer?.observe(panel)
    window.addEventListener('scroll', onChange, true)
    window.addEventListener('resize', onChange)
    return () => {
      observer?.disconnect()
      window.removeEventListener('scroll', onChange, true)
      window.removeEventListener('resize', onChange)
    }
  }, [panelRef])
}

function useDismissal(panelRef: ElementRef, props: AnchoredPopoverProps) {
  const { anchorRef } = props
  const onPressOutside = useEffectEvent(() => props.onClose('outside'))
  const onEscape = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault()
    if (props.onEscape) return props.onEscape(event)
    anchorRef.current?.focus()
    props.onClose('escape')
  })

  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel) return
    let preventScroll = false
    const unstack = stackOverlay({
      panel,
      get anchor() {
        return anchorRef.current
      },
      capturesEscape: true,
      onEscape,
      onPressOutside() {
        preventScroll = true // Or what is being pressed would move away.
        onPressOutside()
      },
    })
    return () => {
      unstack()
      // A choice in a popover of its own can close this one with it.
      if (holdsFocus(panel)) restoreFocus(() => anchorRef.current, { preventScroll })
    }
  }, [panelRef, anchorRef])
}
