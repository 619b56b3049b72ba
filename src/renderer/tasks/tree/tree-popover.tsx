import { type KeyboardEvent, type ReactNode, useEffectEvent, useId, useLayoutEffect, useRef } from 'react'
import { cx } from '../../shared/cx'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { OverlayLayer } from '../../shared/overlays/overlay-layer'
import { FLOATING_LOOK } from '../../shared/overlays/overlay-look'
import { stackOverlay } from '../../shared/overlays/overlay-stack'
import { GAP_PX } from '../../shared/overlays/place-popup-menu'
import { type MenuAction, MenuRow } from '../../shared/overlays/popup-menu'
import { useOverlayMotion } from '../../shared/overlays/use-overlay-motion'
import { watchScrolls } from '../../shared/overlays/watch-scrolls'

const EDGE_PX = GAP_PX
const FOCUSABLE = 'button:not(:disabled), input'

/** The panel opens below an element, or at a point of the window. */
export type PopoverAnchor = HTMLElement | { readonly top: number; readonly left: number }

export type TreeMenuItem = Omit<MenuAction, 'onSelect'> & { readonly onSelect: () => void }

type TreePopoverProps = {
  readonly anchor: PopoverAnchor
  /** A panel starts as a menu, and becomes a dialog in a step that has a form. */
  readonly role: 'menu' | 'dialog'
  readonly label: string
  readonly onClose: () => void
  /** The element with `data-autofocus` gets the focus, else the first control. */
  readonly children: ReactNode
}

/** A panel beside a row. It closes on Escape, a press outside, a scroll and a resize. */
export function TreePopover(props: TreePopoverProps) {
  return (
    <OverlayLayer>
      <Panel {...props} />
    </OverlayLayer>
  )
}

function Panel({ anchor, role, label, onClose, children }: TreePopoverProps) {
  const ref = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  useOverlayMotion(ref, 'float')

  useLayoutEffect(() => {
    const panel = ref.current
    if (!panel) return
    const unstack = stackOverlay({
      panel,
      anchor: anchor instanceof HTMLElement ? anchor : null,
      onEscape(event) {
        event.preventDefault()
        close()
      },
      onPressOutside: () => close(),
    })
    const listening = new AbortController()
    const closeOnScroll = ({ target }: Event) => !(target instanceof Node && panel.contains(target)) && close()
    const stopWatching = watchScrolls(closeOnScroll)
    window.addEventListener('resize', () => close(), { signal: listening.signal })
    return () => {
      listening.abort()
      stopWatching()
      unstack()
    }
  }, [anchor])

  // After every render: another step or an error line changes its size, and takes the focused control away.
  useLayoutEffect(() => {
    const panel = ref.current
    if (!panel) return
    placePopover(panel, anchor)
    if (panel.contains(document.activeElement)) return
    const first = panel.querySelector<HTMLElement>('[data-autofocus]') ?? panel.querySelector<HTMLElement>(FOCUSABLE)
    first?.focus({ preventScroll: true })
  })

  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    const isTab = event.key === 'Tab'
    // In a menu, the browser's default then goes on from where the focus is given back.
    if (role === 'menu' && isTab) return onClose()
    if (role === 'dialog' && !isTab) return
    // The arrow keys go round a menu, and Tab goes round a form.
    const key = isTab ? (event.shiftKey ? 'ArrowUp' : 'ArrowDown') : event.key
    const controls = [...event.currentTarget.querySelectorAll<HTMLElement>(FOCUSABLE)]
    const focused = event.target instanceof HTMLElement ? controls.indexOf(event.target) : -1
    const next = nextRovingIndex(key, focused, controls.length)
    if (next === null) return
    event.preventDefault()
    controls[next]?.focus()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useAriaPropsSupportedByRole: it is a menu or a dialog.
    <div
      ref={ref}
      role={role}
      aria-label={label}
      tabIndex={-1}
      onKeyDown={onKeyDown}
      className={cx(
        FLOATING_LOOK,
        'max-h-[calc(100dvh-0.5rem)] outline-hidden',
        role === 'menu' ? 'w-56 py-1' : 'w-72 p-3',
      )}
    >
      {children}
    </div>
  )
}

/** Keeps the panel inside the window. If it doesn't fit, the left and top edges win. */
export function placePopover(panel: HTMLElement, anchor: PopoverAnchor) {
  const { top, left } = anchor instanceof HTMLElement ? pointBelow(anchor) : anchor
  const within = (wanted: number, room: number) => `${Math.max(EDGE_PX, Math.min(wanted, room - EDGE_PX))}px`
  panel.style.left = within(left, window.innerWidth - panel.offsetWidth)
  panel.style.top = within(top, window.innerHeight - panel.offsetHeight)
}

export function pointBelow(element: Element) {
  const { bottom, left } = element.getBoundingClientRect()
  return { top: bottom + GAP_PX, left }
}

/** The content of a `TreePopover` that is a menu. Choosing an item doesn't close it: that is the item's business. */
export function TreeMenuItems({ items }: { items: readonly TreeMenuItem[] }) {
  const id = useId()
  return items.map(({ onSelect, ...item }, index) => (
    <MenuRow key={item.label} id={`${id}-${index}`} onChoose={onSelect} {...item} />
  ))
}
