import { autoUpdate } from '@floating-ui/react'
import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { cx } from '../../shared/cx'
import { tabStopsIn } from '../../shared/focus/restore-focus'
import { OverlayLayer } from '../../shared/overlays/overlay-layer'
import { FLOATING_LOOK } from '../../shared/overlays/overlay-look'
import { stackOverlay } from '../../shared/overlays/overlay-stack'
import { placePopupMenu } from '../../shared/overlays/place-popup-menu'
import { useOverlayMotion } from '../../shared/overlays/use-overlay-motion'
import { watchScrolls } from '../../shared/overlays/watch-scrolls'

const TALL_SHARE = 0.8

/** What every menu on a picker card takes. */
export type Anchored = { readonly anchor: HTMLElement; readonly onClose: () => void }

type PickerCardProps = Anchored & {
  readonly label: string
  /** A width class. */
  readonly width?: string
  /** It stays open on a click or a scroll elsewhere, and scrolls with its anchor. */
  readonly keepOpen?: boolean
  /** For a card that changes the view behind it, which can make that view scroll. */
  readonly staysOnScroll?: boolean
  /** It may take most of the window's height. */
  readonly tall?: boolean
  readonly children: ReactNode
}

/** A card that hangs from the control that opened it. Render it only while open. */
export function PickerCard(props: PickerCardProps) {
  return (
    <OverlayLayer>
      <Card {...props} />
    </OverlayLayer>
  )
}

/** A line of text in a card, in place of a list or under it. */
export function PickerNote({ role, children }: { role?: 'status' | 'alert'; children: ReactNode }) {
  return (
    <p role={role} className={cx('px-3.5 py-2', role === 'alert' ? 'text-destructive' : 'text-muted')}>
      {children}
    </p>
  )
}

function Card({ anchor, label, width = 'w-64', keepOpen = false, tall = false, ...props }: PickerCardProps) {
  const { staysOnScroll = false, onClose, children } = props
  const ref = useRef<HTMLDivElement>(null)
  useOverlayMotion(ref, 'float')

  const dismiss = useEffectEvent(() => {
    if (!keepOpen) onClose()
  })
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    onClose()
  })

  useLayoutEffect(() => {
    const card = ref.current
    if (!card) return
    const place = () => {
      const tallest = tall ? Math.round(window.innerHeight * TALL_SHARE) : undefined
      if (anchor.isConnected) placePopupMenu(card, anchor, 'left', tallest)
    }
    // Where a colleague's change moves the anchor, the card stays under the mouse.
    const stopPlacing = autoUpdate(anchor, card, place, { layoutShift: false })
    const unstack = stackOverlay({ panel: card, anchor, onEscape, onPressOutside: dismiss })
    if (!card.contains(document.activeElement)) card.focus({ preventScroll: true })
    return () => {
      stopPlacing()
      unstack()
      if (anchor.isConnected) anchor.focus({ preventScroll: true })
    }
  }, [anchor, tall])

  useEffect(() => {
    if (staysOnScroll) return
    return watchScrolls(({ target }) => {
      if (!isInOrAbove(ref.current, target)) dismiss()
    })
  }, [staysOnScroll])

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    if (event.key === 'Tab') keepTabInside(event)
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    onClose()
  }

  return (
    <div
      ref={ref}
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      data-picker-card
      onKeyDown={onKeyDown}
      className={cx(FLOATING_LOOK, 'max-w-[calc(100vw-0.5rem)] outline-hidden', width)}
    >
      {children}
    </div>
  )
}

/** In this card, or in one that was opened from it. */
function isInOrAbove(card: HTMLElement | null, target: EventTarget | null): boolean {
  const holder = target instanceof Element ? target.closest('[data-picker-card]') : null
  if (!card || !holder) return false
  return holder === card || (card.compareDocumentPosition(holder) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0
}

/** The card stands at the end of the page, so Tab would leave the window. */
function keepTabInside(event: KeyboardEvent<HTMLElement>) {
  const card = event.currentTarget
  const stops = tabStopsIn(card)
  const [from, to] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  if (from && event.target !== from && event.target !== card) return
  event.preventDefault()
  to?.focus()
}
