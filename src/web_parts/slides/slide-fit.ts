import { useLayoutEffect, useMemo, useState } from 'react'
import { clamp } from '../../bridge/clamp'

export type Size = { readonly width: number; readonly height: number }

/** The largest box of this width-to-height ratio that fits, in whole pixels. */
export function containSlideBox(availW: number, availH: number, ratio: number): Size {
  if (!(availW > 0 && availH > 0 && ratio > 0)) return { width: 0, height: 0 }
  const isTooTall = availW / ratio > availH
  return {
    width: Math.floor(isTooTall ? availH * ratio : availW),
    height: Math.floor(isTooTall ? availH : availW / ratio),
  }
}

/** Measures the element that gets `areaRef`, and fits a slide into it. Both sizes are null until then. */
export function useMeasuredSlideFit(enabled: boolean, ratio: number) {
  const [element, areaRef] = useState<HTMLElement | null>(null)
  const [area, setArea] = useState<Size | null>(null)
  useLayoutEffect(() => {
    if (!enabled || !element || typeof ResizeObserver === 'undefined') return setArea(null)
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element
      setArea((before) => (before?.width === width && before.height === height ? before : { width, height }))
    }
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    measure()
    return () => observer.disconnect()
  }, [enabled, element])
  const box = useMemo(() => area && containSlideBox(area.width, area.height, ratio), [area, ratio])
  return { areaRef, box, area }
}

/**
 * How far to shift a centred box along one axis when it is zoomed from its leading edge. `focus`, a fraction of the
 * box, comes as close to the middle as it can while the box still covers the viewport.
 */
export function axisOffset(focus: number, boxSize: number, viewportSize: number, zoom: number): number {
  if (!(boxSize > 0)) return 0
  const scaled = boxSize * zoom
  const resting = (viewportSize - boxSize) / 2
  if (scaled <= viewportSize) return (viewportSize - scaled) / 2 - resting
  const wanted = boxSize / 2 - clamp(focus, 0, 1) * scaled
  return clamp(wanted, viewportSize - scaled - resting, -resting)
}
