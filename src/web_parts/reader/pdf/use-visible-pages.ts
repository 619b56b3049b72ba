import { useCallback, useEffect, useRef, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import { motionSafeScrollIntoView } from '../../../renderer/shared/layout/motion-safe-scroll-into-view'

const RENDER_ROOT_MARGIN = '1200px 0px'
/** The page scrolls inside a box, which clips what `rootMargin` adds unless it has the margin too. */
const NEAR_VIEWPORT = { rootMargin: RENDER_ROOT_MARGIN, scrollMargin: RENDER_ROOT_MARGIN, threshold: 0 }
/** What has scrolled behind the window's band and the toolbar isn't in sight. */
const COVERED_TOP_PX = 96
const IN_SIGHT = { rootMargin: `-${COVERED_TOP_PX}px 0px 0px`, threshold: [0, 0.25, 0.5, 0.75, 1] }
/** While a button's scroll runs, the pages that pass by don't count, or a second press would start from one of them. */
const SCROLL_MS = 700

/** Follows which pages are near the viewport, and which one is being read. Every page calls `registerRef`. */
export function useVisiblePages(numPages: number) {
  const [elements] = useState(() => new Map<number, Element>())
  const [currentPage, setCurrentPage] = useState(1)
  const [activePages, setActivePages] = useState<ReadonlySet<number>>(new Set())
  const inSight = useRef<ReadonlyMap<number, number>>(new Map())
  const scrollTimer = useRef<ReturnType<typeof setTimeout> | null>(null)

  const registerRef = useCallback(
    (pageNumber: number, element: Element | null) => {
      if (element) elements.set(pageNumber, element)
      else elements.delete(pageNumber)
    },
    [elements],
  )

  useEffect(() => {
    if (typeof IntersectionObserver === 'undefined') {
      return setActivePages(new Set(Array.from({ length: numPages }, (_, index) => index + 1)))
    }
    const stopNear = watchPages(elements, NEAR_VIEWPORT, (ratios) => setActivePages(new Set(ratios.keys())))
    const stopInSight = watchPages(elements, IN_SIGHT, (ratios) => {
      inSight.current = ratios
      if (scrollTimer.current === null) setCurrentPage((page) => mostVisible(ratios) ?? page)
    })
    return () => {
      stopNear()
      stopInSight()
    }
  }, [elements, numPages])

  return {
    currentPage,
    activePages,
    registerRef,
    goTo(wanted: number) {
      const pageNumber = clamp(wanted, 1, numPages)
      clearTimeout(scrollTimer.current ?? undefined)
      scrollTimer.current = setTimeout(() => {
        scrollTimer.current = null
        // The person may have scrolled elsewhere in the meantime.
        if (!inSight.current.has(pageNumber)) setCurrentPage((page) => mostVisible(inSight.current) ?? page)
      }, SCROLL_MS)
      setCurrentPage(pageNumber)
      motionSafeScrollIntoView(elements.get(pageNumber), { block: 'start' })
    },
    /** Call before the pages change their size. Returns what scrolls back to the line that is being read. */
    markPlace(): (() => void) | null {
      const page = elements.get(currentPage)
      if (!page) return null
      const isOnItsWay = scrollTimer.current !== null
      return isOnItsWay ? () => page.scrollIntoView({ block: 'start' }) : markTopLine(page)
    },
  }
}

function markTopLine(page: Element): () => void {
  const { top, height } = page.getBoundingClientRect()
  const shareAbove = height > 0 ? Math.max(0, COVERED_TOP_PX - top) / height : 0
  const lineTop = top + shareAbove * height
  return () => {
    const now = page.getBoundingClientRect()
    let scroller = page.parentElement
    while (scroller && scroller.scrollTop === 0) scroller = scroller.parentElement
    scroller?.scrollBy({ top: now.top + shareAbove * now.height - lineTop, behavior: 'instant' })
  }
}

function mostVisible(ratios: ReadonlyMap<number, number>): number | undefined {
  const [first] = [...ratios].sort(([page, ratio], [other, otherRatio]) => otherRatio - ratio || page - other)
  return first?.[0]
}

/** Reports the intersecting pages, each with how much of it intersected when that was last measured. */
function watchPages(
  elements: ReadonlyMap<number, Element>,
  options: IntersectionObserverInit,
  onChange: (ratios: ReadonlyMap<number, number>) => void,
): () => void {
  const pageNumbers = new Map([...elements].map(([pageNumber, element]) => [element, pageNumber]))
  const ratios = new Map<number, number>()
  const [first] = elements.values()
  // The window's frame clips what lies beyond it, whatever the margins. An observer looks only below its root.
  const root = first?.closest('main') ?? null
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting, intersectionRatio } of entries) {
        const pageNumber = pageNumbers.get(target) ?? 0
        if (isIntersecting) ratios.set(pageNumber, intersectionRatio)
        else ratios.delete(pageNumber)
      }
      onChange(ratios)
    },
    { ...options, root },
  )
  for (const element of elements.values()) observer.observe(element)
  return () => observer.disconnect()
}
