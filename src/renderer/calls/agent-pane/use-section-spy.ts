import { useEffect, useMemo } from 'react'

/** A section counts as current while it touches this band near the top of the window. */
const SPY_ROOT_MARGIN = '-15% 0px -60% 0px'
/** For a smooth scroll whose end is never reported. */
const PIN_TIMEOUT_MS = 1_000
const AT_END_PX = 2

type Options<Section> = {
  readonly order: readonly Section[]
  readonly active: boolean
  /** Must keep its identity between renders, like `order`. */
  readonly onSpy: (section: Section) => void
}

/**
 * Brings sections into view, and tells which one has been scrolled to. During a smooth jump the spy is pinned, so that
 * the sections that pass by don't become current.
 */
export function useSectionSpy<Section extends string>({ order, active, onSpy }: Options<Section>) {
  const spy = useMemo(() => createSectionSpy(order, onSpy), [order, onSpy])
  useEffect(() => (active ? spy.watch() : undefined), [spy, active])
  useEffect(() => spy.unpin, [spy])
  const { sectionRef, jumpTo, settleOn } = spy
  return { sectionRef, jumpTo, settleOn }
}

function createSectionSpy<Section extends string>(order: readonly Section[], onSpy: (section: Section) => void) {
  const elements = new Map<Section, HTMLElement>()
  const refs = new Map<Section, (element: HTMLElement | null) => void>()
  const inBand = new Set<Element>()
  let pin: AbortController | null = null

  function firstScroller(): Element | null {
    const first = order[0] && elements.get(order[0])
    return first ? scrollerOf(first) : null
  }

  function read() {
    if (pin) return
    const scroller = firstScroller()
    const where = (test: (element: HTMLElement) => boolean) =>
      order.filter((section) => {
        const element = elements.get(section)
        return element !== undefined && test(element)
      })
    // At the end of the scroller the last section may be too short ever to reach the band.
    const current =
      scroller && isAtEnd(scroller)
        ? where((element) => isInView(element, scroller)).at(-1)
        : where((element) => inBand.has(element)).at(0)
    if (current) onSpy(current)
  }

  function unpin() {
    pin?.abort()
    pin = null
  }

  function pinUntilScrolled(element: HTMLElement, scroller: Element) {
    pin = new AbortController()
    const { signal } = pin
    const timer = setTimeout(unpin, PIN_TIMEOUT_MS)
    signal.addEventListener('abort', () => clearTimeout(timer))
    eventTargetOf(scroller).addEventListener('scrollend', unpin, { signal })
    const onFocusInside = () => {
      unpin()
      read()
    }
    element.closest('[role="tabpanel"]')?.addEventListener('focusin', onFocusInside, { signal })
  }

  return {
    /** The same function for the same section, so that a render doesn't register it again. */
    sectionRef(section: Section) {
      const ref =
        refs.get(section) ??
        ((element: HTMLElement | null) => void (element ? elements.set(section, element) : elements.delete(section)))
      refs.set(section, ref)
      return ref
    },

    /** Watches the sections that are registered now. Returns the function that stops it. */
    watch(): () => void {
      if (typeof IntersectionObserver === 'undefined') return () => {}
      const observer = new IntersectionObserver(
        (entries) => {
          for (const { target, isIntersecting } of entries) inBand[isIntersecting ? 'add' : 'delete'](target)
          read()
        },
        { rootMargin: SPY_ROOT_MARGIN },
      )
      for (const element of elements.values()) observer.observe(element)
      const onScroll = ({ target }: Event) => {
        const scroller = firstScroller()
        if (scroller && target === eventTargetOf(scroller) && isAtEnd(scroller)) read()
      }
      document.addEventListener('scroll', onScroll, { capture: true, passive: true })
      return () => {
        observer.disconnect()
        document.removeEventListener('scroll', onScroll, { capture: true })
        inBand.clear()
      }
    },

    jumpTo(section: Section) {
      const element = elements.get(section)
      if (!element) return
      const scroller = scrollerOf(element)
      const isSmooth = !matchMedia('(prefers-reduced-motion: reduce)').matches
      unpin()
      if (isSmooth && jumpMoves(element, scroller)) pinUntilScrolled(element, scroller)
      element.scrollIntoView({ block: 'start', behavior: isSmooth ? 'smooth' : 'instant' })
    },

    /** Only within the section's own panel. Where the whole page scrolls, it would go under the sticky header. */
    settleOn(section: Section) {
      const element = elements.get(section)
      const scroller = element && scrollerOf(element)
      if (!element || !scroller?.closest('[role="tabpanel"]')) return
      scroller.scrollTop += element.getBoundingClientRect().top - topOf(scroller)
    },

    unpin,
  }
}

/** A scroll that moves nothing reports no end, and would leave the spy pinned. */
function jumpMoves(element: HTMLElement, scroller: Element): boolean {
  const margin = Number.parseFloat(getComputedStyle(element).scrollMarginTop) || 0
  const distance = element.getBoundingClientRect().top - topOf(scroller) - margin
  const room = distance > 0 ? roomBelow(scroller) : scroller.scrollTop
  return Math.abs(distance) >= 1 && room >= 1
}

/** The root element stands for the viewport. */
function scrollerOf(element: Element): Element {
  const parent = element.parentElement
  if (!parent) return element
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}

const isViewport = (scroller: Element) => scroller === document.documentElement
const eventTargetOf = (scroller: Element): EventTarget => (isViewport(scroller) ? document : scroller)
const topOf = (scroller: Element) => (isViewport(scroller) ? 0 : scroller.getBoundingClientRect().top)
const roomBelow = ({ scrollHeight, clientHeight, scrollTop }: Element) => scrollHeight - clientHeight - scrollTop
const isAtEnd = (scroller: Element) => roomBelow(scroller) <= AT_END_PX

function isInView(element: Element, scroller: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > topOf(scroller) && top < topOf(scroller) + scroller.clientHeight
}
