import { type FocusEvent, type KeyboardEvent, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { nextRovingIndex } from '../focus/next-roving-index'
import { keyboardStillIn } from '../focus/restore-focus'
import { stackOverlay } from './overlay-stack'
import { type MenuAlign, type Point, placeMenuAt, placePopupMenu } from './place-popup-menu'
import { watchScrolls } from './watch-scrolls'

interface PopupMenuOptions {
  readonly itemCount: number
  /** The item that takes the focus on opening. */
  readonly initialIndex?: number
  readonly align: MenuAlign
  /** The max height in pixels, if the default is too small. */
  readonly tallest?: number
}

export type PopupMenuHandle = ReturnType<typeof usePopupMenu>

/**
 * A menu anchored to a button. Spread `rootProps` onto the button's wrapper and `triggerProps` onto the button, and
 * render `PopupMenu` while `open`. Every focusable element in it, a search field too, registers in `itemRefs` by index.
 */
export function usePopupMenu<Root extends HTMLElement = HTMLDivElement>(options: PopupMenuOptions) {
  const { itemCount, initialIndex = 0, align, tallest } = options
  const [open, setOpen] = useState(false)
  const menuId = useId()
  const rootRef = useRef<Root>(null)
  const triggerRef = useRef<HTMLButtonElement>(null)
  const menuRef = useRef<HTMLDivElement>(null)
  const itemRefs = useRef<(HTMLElement | null)[]>([])
  const focusIndex = useRef(0)
  const openedAt = useRef<Point | null>(null)

  if (open && itemCount === 0) setOpen(false)

  /** With a point, such as that of a right click, it opens there and not at its button. */
  const openMenu = (index = initialIndex, at: Point | null = null) => {
    openedAt.current = at
    focusIndex.current = index
    setOpen(true)
  }
  const close = () => {
    setOpen(false)
    triggerRef.current?.focus()
  }
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    close()
  })

  useLayoutEffect(() => {
    const menu = menuRef.current
    const trigger = triggerRef.current
    if (!open || !menu) return
    const place = () => {
      if (openedAt.current) placeMenuAt(menu, openedAt.current)
      else if (trigger) placePopupMenu(menu, trigger, align, tallest)
    }
    place()
    focusItem(itemRefs.current[focusIndex.current])

    const unstack = stackOverlay({
      panel: menu,
      anchor: rootRef.current,
      onEscape,
      onPressOutside: () => setOpen(false),
    })
    const listening = new AbortController()
    const { signal } = listening
    const remember = ({ target }: Event) => {
      const index = indexHolding(itemRefs.current, target)
      if (index >= 0) focusIndex.current = index
    }
    const closeOnScroll = ({ target }: Event) => {
      // Only a scroll that moves the button: a streaming answer scrolls by itself all the time.
      if (target instanceof Element && !target.contains(trigger)) return
      if (menu.contains(document.activeElement)) trigger?.focus({ preventScroll: true })
      setOpen(false)
    }
    menu.addEventListener('focusin', remember, { signal })
    const stopWatching = watchScrolls(closeOnScroll)
    window.addEventListener('resize', place, { signal })
    return () => {
      listening.abort()
      stopWatching()
      unstack()
    }
  }, [open, align, tallest])

  // After every render: the focused item may have been filtered out or deleted.
  useLayoutEffect(() => {
    if (open && itemCount > 0 && keyboardStillIn()) {
      focusItem(itemRefs.current[Math.min(focusIndex.current, itemCount - 1)])
    }
  })

  const onMenuKeyDown = (event: KeyboardEvent) => {
    const { key, target } = event
    if (key === 'Escape') {
      event.preventDefault()
      event.stopPropagation()
      close()
    } else if (key === 'Tab') {
      close() // The browser's default then continues from the button.
    } else if (key !== 'ArrowLeft' && key !== 'ArrowRight') {
      if ((key === 'Home' || key === 'End') && isTextField(target)) return
      const next = nextRovingIndex(key, indexHolding(itemRefs.current, document.activeElement), itemCount)
      if (next === null) return
      event.preventDefault()
      itemRefs.current[next]?.focus()
    }
  }

  const onRootBlur = ({ relatedTarget }: FocusEvent) => {
    if (!open || !(relatedTarget instanceof Element)) return
    const dialog = relatedTarget.closest('dialog')
    if (dialog && !dialog.contains(menuRef.current)) return // A dialog opened over the menu, which stays open.
    if (!rootRef.current?.contains(relatedTarget) && !menuRef.current?.contains(relatedTarget)) setOpen(false)
  }

  const toggle = () => (open ? setOpen(false) : openMenu())
  return {
    ...{ open, menuId, rootRef, triggerRef, menuRef, itemRefs, openMenu, toggle, close, onMenuKeyDown, onRootBlur },
    rootProps: { ref: rootRef, onBlur: onRootBlur },
    triggerProps: {
      ref: triggerRef,
      'aria-haspopup': 'menu',
      'aria-expanded': open,
      'aria-controls': open ? menuId : undefined,
      onClick: toggle,
    },
  } as const
}

type Items = readonly (HTMLElement | null)[]

const focusItem = (item: Items[number] | undefined) => item?.focus({ preventScroll: true })

const indexHolding = (items: Items, target: EventTarget | null) =>
  items.findIndex((item) => target instanceof Node && item?.contains(target))

const isTextField = (target: EventTarget) =>
  target instanceof Element && target.matches('input, textarea, [contenteditable]')
