import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { restoreFocus, tabStopsIn } from '../../shared/focus/restore-focus'
import { isOverlayOpen } from '../../shared/overlays/overlay-stack'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'

const RETRY_MS = 250
const TEXT_FIELDS = 'textarea, select, [contenteditable]:not([contenteditable="false"]), input:not([type="checkbox"])'
/** A page sets it on what must stay while the focus is inside, such as the cells of a table that is edited by keyboard. */
const KEPT = '[data-keeps-page]'
/** A page sets it while changes of its own are being saved. */
const SAVING = '[data-saving]'
/** A text that its cell has refused, and that nobody else has. */
const REFUSED = 'table [aria-invalid="true"]:not([data-saved])'
/** The drag kit marks what is being dragged. */
const DRAGGED = '[aria-roledescription][aria-pressed="true"]'

type PageData<Data> = { readonly data: Data; readonly shownRead: number }

/**
 * A task page is mounted afresh for each new read, which would take away what somebody is typing, the menu they have
 * open or the thing they drag. So a new read of what is on screen waits until none of that goes on. One that brings
 * nothing new changes nothing, unless the page itself has saved something since.
 */
export function useUnhurriedRead<Data>(newest: PageData<Data>, pageRef: RefObject<HTMLElement | null>) {
  const [shown, setShown] = useState(newest)
  const hasChanged = useRef(false)
  /** Reads up to this one don't know what the page has saved since. */
  const lastStale = useRef(0)
  const focused = useRef<FocusMark | null>(null)
  const isPressed = usePointerPressed()
  useRefreshOnWebChange(() => {
    hasChanged.current = true
    lastStale.current = newest.shownRead
  })

  const { data, shownRead } = newest
  useEffect(() => {
    if (shownRead === shown.shownRead) return
    if (!hasChanged.current && JSON.stringify(data) === JSON.stringify(shown.data)) return
    function showIfIdle() {
      const page = pageRef.current
      const isStale = shownRead <= lastStale.current // It may have waited while the page saved something.
      if (isStale || isPressed.current || isOverlayOpen() || isInUse(page)) return
      hasChanged.current = false
      focused.current = markFocus(page)
      setShown({ data, shownRead })
    }
    showIfIdle()
    const timer = setInterval(showIfIdle, RETRY_MS)
    return () => clearInterval(timer)
  }, [data, shownRead, shown, pageRef, isPressed])

  // biome-ignore lint/correctness/useExhaustiveDependencies: the page that had the focus was replaced.
  useLayoutEffect(() => {
    const mark = focused.current
    focused.current = null
    if (mark) restoreFocus(() => pageRef.current && findFocus(pageRef.current, mark))
  }, [shown])
  return shown
}

function isInUse(page: HTMLElement | null): boolean {
  if (!page) return false
  const focus = document.activeElement
  const isTyping = page.contains(focus) && focus?.matches(TEXT_FIELDS)
  const isInKept = page.contains(focus) && focus?.closest(KEPT)
  return Boolean(isTyping || isInKept || page.querySelector(`${DRAGGED}, ${SAVING}, ${REFUSED}`))
}

/** A page that is replaced between press and release would lose the click. */
function usePointerPressed() {
  const isPressed = useRef(false)
  useEffect(() => {
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    const follow = ({ type }: Event) => {
      isPressed.current = type === 'pointerdown'
    }
    for (const type of ['pointerdown', 'pointerup', 'pointercancel']) window.addEventListener(type, follow, options)
    return () => listening.abort()
  }, [])
  return isPressed
}

type FocusMark = { readonly tag: string; readonly name: string | null }

const nameOf = (element: Element) => element.getAttribute('aria-label') ?? element.textContent

function markFocus(page: HTMLElement | null): FocusMark | null {
  const focus = document.activeElement
  return focus && focus !== page && page?.contains(focus) ? { tag: focus.tagName, name: nameOf(focus) } : null
}

/** The same control on the new page, or else the first one. */
function findFocus(page: HTMLElement, { tag, name }: FocusMark): HTMLElement {
  const stops = tabStopsIn(page)
  // The cells of a table take the focus, but not with Tab.
  const controls = [...stops, ...page.querySelectorAll<HTMLElement>('[tabindex="-1"][aria-label]')]
  return controls.find((stop) => stop.tagName === tag && nameOf(stop) === name) ?? stops[0] ?? page
}
