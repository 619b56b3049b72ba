import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { isTaskPageChanging } from '../../../web_parts/runtime/relay/task-page-family'
import { restoreFocus, tabStopsIn } from '../../shared/focus/restore-focus'
import { isOverlayOpen } from '../../shared/overlays/overlay-stack'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'
import type { TasksRead } from '../common/use-tasks-read'

const RETRY_MS = 250
const TEXT_FIELDS = 'textarea, select, [contenteditable]:not([contenteditable="false"]), input:not([type="checkbox"])'
/** A page sets it on what must stay while the focus is inside, such as the cells of a table that is edited by keyboard. */
const KEPT = '[data-keeps-page]'
/** A text that its cell has refused, and that nobody else has. */
const REFUSED = 'table [aria-invalid="true"]:not([data-saved])'
/** The drag kit marks what is being dragged. */
const DRAGGED = '[aria-roledescription][aria-pressed="true"]'

/** What came of a read, and what the read goes on with. */
export type PageRead<Data> = { readonly data: Data } & Pick<
  TasksRead<Data>,
  'shownRead' | 'startedReads' | 'reading' | 'refresh'
>

/** For a page that takes new data as it comes, and lays what is being saved over it. */
export function useFreshRead<Data>(newest: PageRead<Data>) {
  const { data, shownRead } = newest
  const [shown, setShown] = useState({ data, shownRead })
  const lastStale = useLastStaleRead(newest)
  if (shownRead !== shown.shownRead && shownRead > lastStale.current) setShown({ data, shownRead })
  return shown
}

/**
 * Any other task page is mounted afresh for each new read, which would take away what somebody is typing, the menu they
 * have open or the thing they drag. So a new read of what is on screen waits until none of that goes on, and no change
 * is on its way. One that brings nothing new changes nothing, unless the page itself has saved something since.
 */
export function useUnhurriedRead<Data>(newest: PageRead<Data>, pageRef: RefObject<HTMLElement | null>) {
  const { data, shownRead, reading, refresh } = newest
  const [shown, setShown] = useState({ data, shownRead })
  const hasChanged = useRef(false)
  /** The stale read in whose place a new one was asked for. */
  const replaced = useRef(0)
  const focused = useRef<FocusMark | null>(null)
  const tablePlace = useRef<Pick<Element, 'scrollTop' | 'scrollLeft'> | null>(null)
  const { isPressed, lastFocus } = useLastInput()
  const lastStale = useLastStaleRead(newest)
  useRefreshOnWebChange(() => {
    hasChanged.current = true
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: the page that had the focus was replaced.
  useLayoutEffect(() => {
    const frame = tableFrameIn(pageRef.current)
    if (frame && tablePlace.current) Object.assign(frame, tablePlace.current)
    tablePlace.current = null
    const mark = focused.current
    focused.current = null
    if (mark) restoreFocus(() => pageRef.current && findFocus(pageRef.current, mark))
  }, [shown])
  // The new page stands at once, or a key pressed meanwhile would go to the old one.
  useLayoutEffect(() => {
    if (shownRead === shown.shownRead) return
    if (!hasChanged.current && JSON.stringify(data) === JSON.stringify(shown.data)) return
    function showIfIdle() {
      if (shownRead <= lastStale.current) {
        if (!reading && replaced.current !== shownRead) refresh()
        replaced.current = shownRead
        return
      }
      const page = pageRef.current
      if (isPressed.current || isTaskPageChanging() || isOverlayOpen() || isInUse(page)) return
      hasChanged.current = false
      focused.current = markFocus(page, lastFocus.current)
      const frame = tableFrameIn(page)
      tablePlace.current = frame && { scrollTop: frame.scrollTop, scrollLeft: frame.scrollLeft }
      setShown({ data, shownRead })
    }
    showIfIdle()
    const timer = setInterval(() => flushSync(showIfIdle), RETRY_MS)
    return () => clearInterval(timer)
  }, [data, shownRead, reading, refresh, shown, pageRef, isPressed, lastFocus, lastStale])
  return shown
}

const tableFrameIn = (page: HTMLElement | null) => page?.querySelector('[data-table-frame]') ?? null

/** Once something was changed, no read that had started by then may be shown: it may lack the change. */
function useLastStaleRead({ startedReads }: Pick<PageRead<unknown>, 'startedReads'>) {
  const lastStale = useRef(0)
  useRefreshOnWebChange(() => {
    lastStale.current = startedReads()
  })
  return lastStale
}

function isInUse(page: HTMLElement | null): boolean {
  if (!page) return false
  const focus = document.activeElement
  const isTyping = page.contains(focus) && focus?.matches(TEXT_FIELDS)
  const isInKept = page.contains(focus) && focus?.closest(KEPT)
  return Boolean(isTyping || isInKept || page.querySelector(`${DRAGGED}, ${REFUSED}`))
}

/**
 * A page that is replaced between press and release would lose the click. The focus can be on nothing for a moment, as
 * when a dragged card is dropped by keyboard: then the control counts that had it last, unless somebody pressed since.
 */
function useLastInput() {
  const isPressed = useRef(false)
  const lastFocus = useRef<Element | null>(null)
  useEffect(() => {
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    const follow = ({ type }: Event) => {
      isPressed.current = type === 'pointerdown'
      if (isPressed.current) lastFocus.current = null
    }
    for (const type of ['pointerdown', 'pointerup', 'pointercancel']) window.addEventListener(type, follow, options)
    window.addEventListener('focusin', () => (lastFocus.current = document.activeElement), options)
    return () => listening.abort()
  }, [])
  return { isPressed, lastFocus }
}

type FocusMark = { readonly tag: string; readonly name: string | null }

const nameOf = (element: Element) => element.getAttribute('aria-label') ?? element.textContent

function markFocus(page: HTMLElement | null, lastFocus: Element | null): FocusMark | null {
  const isOnNothing = document.activeElement === document.body && !lastFocus?.matches(TEXT_FIELDS)
  const focus = isOnNothing ? lastFocus : document.activeElement
  return focus && focus !== page && page?.contains(focus) ? { tag: focus.tagName, name: nameOf(focus) } : null
}

/** The same control on the new page, or else the first one. */
function findFocus(page: HTMLElement, { tag, name }: FocusMark): HTMLElement {
  const stops = tabStopsIn(page)
  // The cells of a table take the focus, but not with Tab.
  const controls = [...stops, ...page.querySelectorAll<HTMLElement>('[tabindex="-1"][aria-label]')]
  return controls.find((stop) => stop.tagName === tag && nameOf(stop) === name) ?? stops[0] ?? page
}
