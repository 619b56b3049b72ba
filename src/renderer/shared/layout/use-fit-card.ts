import { useCallback } from 'react'
import { clamp } from '../../../bridge/clamp'
import type { DesktopApi } from '../../../bridge/contract'

const CARD_HEIGHT = { min: 80, max: 640 }

type Fit = (bridge: DesktopApi, pixels: number) => Promise<unknown>

/** A ref for the root of a small window. It reports the root's height through `sendHeight`, which must be a stable function. */
export function useFitCard(sendHeight: Fit, failure: string) {
  return useFitWindow(clampCardHeight, sendHeight, failure)
}

/** The same for any one measure of an element. Both functions must be stable. */
export function useFitWindow(sizeOf: (box: DOMRect) => number, send: Fit, failure: string) {
  return useCallback(
    (element: HTMLElement | null) => {
      if (!element) return
      let sent: number | null = null
      const measure = () => {
        const size = sizeOf(element.getBoundingClientRect())
        if (size === sent) return
        sent = size
        send(vemra, size).catch((error) => {
          sent = null // The next change of size sends it again.
          console.error(failure, error)
        })
      }
      measure()
      if (typeof ResizeObserver === 'undefined') return // Unit tests run without layout.
      const observer = new ResizeObserver(measure)
      observer.observe(element)
      return () => observer.disconnect()
    },
    [sizeOf, send, failure],
  )
}

function clampCardHeight({ height }: DOMRect): number {
  return clamp(Math.ceil(height), CARD_HEIGHT.min, CARD_HEIGHT.max)
}
