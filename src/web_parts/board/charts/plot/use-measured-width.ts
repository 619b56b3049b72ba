import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { CHART_FALLBACK_WIDTH } from './chart-constants'

/** The width of the element that gets `ref`, in whole px. A hidden element keeps its last one. */
export function useMeasuredWidth<Measured extends HTMLElement = HTMLDivElement>(): {
  readonly ref: RefObject<Measured | null>
  readonly width: number
  /** False for the first render alone, which is never painted. Marks can wait for it, and are then made once. */
  readonly isMeasured: boolean
} {
  const ref = useRef<Measured>(null)
  const [width, setWidth] = useState(CHART_FALLBACK_WIDTH)
  const [isMeasured, setMeasured] = useState(false)
  useLayoutEffect(() => {
    setMeasured(true)
    return followWidth(ref.current, setWidth)
  }, [])
  return { ref, width, isMeasured }
}

/** Reports the width at once, and whenever it changes. Returns a stop function. */
export function followWidth(element: HTMLElement | null, onWidth: (width: number) => void): () => void {
  if (!element) return () => {}
  const read = () => {
    const width = Math.round(element.getBoundingClientRect().width)
    if (width > 0) onWidth(width)
  }
  read()
  if (!('ResizeObserver' in window)) return () => {} // Unit tests run without.
  const observer = new ResizeObserver(read)
  observer.observe(element)
  return () => observer.disconnect()
}
