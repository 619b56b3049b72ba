import { type ReactNode, type RefObject, useLayoutEffect } from 'react'
import { cx } from '../cx'
import { OverlayLayer } from './overlay-layer'
import { FLOATING_LOOK } from './overlay-look'
import { type MenuAlign, placePopupMenu } from './place-popup-menu'
import { canTakeKeyboard } from './restore-focus'
import { useOverlayMotion } from './use-overlay-motion'

interface PopoverProps {
  /** The `panelId` of `useAnchoredPanel`. */
  readonly id: string
  readonly panelRef: RefObject<HTMLDivElement | null>
  readonly buttonRef: RefObject<HTMLElement | null>
  readonly label: string
  readonly align?: MenuAlign
  /** The Tab key goes round inside the card, and Escape leads out. Else it goes on to what follows the button. */
  readonly trapFocus?: boolean
  /** Its width, and air other than the usual. */
  readonly className?: string
  readonly children: ReactNode
}

/** The card of an anchored panel. Draw it while open. */
export function Popover(props: PopoverProps) {
  return (
    <OverlayLayer>
      <PopoverCard {...props} />
    </OverlayLayer>
  )
}

function PopoverCard(props: PopoverProps) {
  const { id, panelRef, buttonRef, label, align = 'left', trapFocus = false, className = 'p-4', children } = props
  useOverlayMotion(panelRef, 'float')
  useLayoutEffect(() => {
    const panel = panelRef.current
    const button = buttonRef.current
    if (!panel || !button) return
    const place = () => placePopupMenu(panel, button, align, window.innerHeight)
    place()
    const placeOnScroll = ({ target }: Event) => {
      if (!(target instanceof Node && panel.contains(target))) place()
    }
    const listening = new AbortController()
    const { signal } = listening
    window.addEventListener('resize', place, { signal })
    window.addEventListener('scroll', placeOnScroll, { signal, capture: true })
    const onTab = trapFocus ? keepTabInside : tabAsIfAfterButton
    document.addEventListener('keydown', (event) => onTab(event, panel, button), { signal })
    return () => listening.abort()
  }, [panelRef, buttonRef, align, trapFocus])

  return (
    <div
      ref={panelRef}
      id={id}
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      className={cx(FLOATING_LOOK, 'outline-hidden', className)}
    >
      {children}
    </div>
  )
}

/** The card is drawn at the end of the page. For the Tab key it stands right after its button. */
function tabAsIfAfterButton(event: KeyboardEvent, panel: HTMLElement, button: HTMLElement) {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const focused = document.activeElement
  const stops = tabStopsIn(panel)
  const atStart = focused === panel || focused === stops[0]
  const atEnd = focused === stops.at(-1) || stops.length === 0
  if (focused === button && !event.shiftKey && stops[0]) {
    event.preventDefault()
    stops[0].focus()
  } else if (panel.contains(focused) && (event.shiftKey ? atStart : atEnd)) {
    if (event.shiftKey) event.preventDefault()
    button.focus() // Forwards, the key goes on from here.
  }
}

function keepTabInside(event: KeyboardEvent, panel: HTMLElement) {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const stops = tabStopsIn(panel)
  const [first, last] = [stops[0], stops.at(-1)]
  const focused = document.activeElement
  const isLost = focused === panel || !panel.contains(focused)
  if (!isLost && focused !== (event.shiftKey ? first : last)) return
  event.preventDefault()
  const next = event.shiftKey ? last : first
  next?.focus()
}

function tabStopsIn(panel: HTMLElement): readonly HTMLElement[] {
  const stops = [...panel.querySelectorAll<HTMLElement>(TAB_STOPS)]
  return stops.filter((stop) => stop.tabIndex >= 0 && canTakeKeyboard(stop))
}

const TAB_STOPS = 'a[href], button, input, select, textarea, [tabindex], [contenteditable]'
