import { useLayoutEffect, useRef, useState } from 'react'

/** The row's `gap-1.5`. */
const GAP_PX = 6
/** The more button's width before it is there to measure. */
const MORE_FALLBACK_PX = 40

/** How many chips fit, from the first on. When not all do, the more button needs room too. */
export function fittingChipCount(widths: readonly number[], room: number, moreWidth: number, gap: number): number {
  if (widths.reduce((sum, width) => sum + width + gap, -gap) <= room) return widths.length
  let used = moreWidth
  let count = 0
  for (const width of widths) {
    used += width + gap
    if (used > room) break
    count += 1
  }
  return count
}

/** Measures before paint. The row marks its parts with `data-chip`, `data-chips-extra` and `data-chips-more`. */
export function useChipFit(signature: string, count: number) {
  const boxRef = useRef<HTMLDivElement>(null)
  const [fitting, setFitting] = useState(Number.POSITIVE_INFINITY)

  // biome-ignore lint/correctness/useExhaustiveDependencies: other texts have other widths.
  useLayoutEffect(() => {
    const box = boxRef.current
    if (!box || typeof ResizeObserver === 'undefined') return
    const measure = () => setFitting(measureRow(box, count))
    measure()
    const observer = new ResizeObserver(measure)
    for (const element of [box, ...box.querySelectorAll('[data-chips-extra]')]) observer.observe(element)
    return () => observer.disconnect()
  }, [signature, count])

  return { boxRef, shown: Math.min(fitting, count) }
}

function measureRow(box: HTMLElement, count: number): number {
  const rowWidth = box.clientWidth
  if (rowWidth === 0) return count
  const widths = [...box.querySelectorAll('[data-chip]')].map((chip) => chip.getBoundingClientRect().width)
  const moreWidth = box.querySelector('[data-chips-more]')?.getBoundingClientRect().width ?? MORE_FALLBACK_PX
  const extraWidth = box.querySelector('[data-chips-extra]')?.scrollWidth ?? 0
  const extraRoom = Math.max(0, Math.min(extraWidth, rowWidth - moreWidth - GAP_PX))
  return fittingChipCount(widths, rowWidth - (extraRoom > 0 ? extraRoom + GAP_PX : 0), moreWidth, GAP_PX)
}
