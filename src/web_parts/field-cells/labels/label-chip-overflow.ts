import { useLayoutEffect, useMemo, useRef, useState } from 'react'

/** The chips' line has the same gap. */
const LABEL_CHIP_GAP_PX = 4
const LABEL_MORE_CHIP_PX = 44
export const LABEL_CHIP_MAX_PX = 160
const LABEL_CHIP_MIN_PX = 44
const CHIP_PADDING_PX = 18
const LETTER_PX = 6.6
/** Chinese, Japanese and Korean characters, and emoji. */
const WIDE_LETTER = /[\u2e80-\uffdc\u{1f000}-\u{1faff}]/u

type OverflowInput = {
  readonly containerWidth: number
  readonly chipWidths: readonly number[]
  readonly gap?: number
  readonly moreWidth?: number
  readonly addWidth?: number
}

/** How many chips fit on the line, from the first. All of them while the width isn't known. */
export function planLabelChipOverflow(input: OverflowInput) {
  const { containerWidth, chipWidths, gap = LABEL_CHIP_GAP_PX, moreWidth = LABEL_MORE_CHIP_PX, addWidth = 0 } = input
  const count = chipWidths.length
  const addReserve = addWidth > 0 ? gap + addWidth : 0
  const total = chipWidths.reduce((sum, width) => sum + width + gap, -gap)
  if (count === 0 || containerWidth <= 0 || total + addReserve <= containerWidth) {
    return { visibleCount: count, overflowCount: 0 }
  }
  let used = 0
  const firstHidden = chipWidths.findIndex((width, index) => {
    used += width + (index > 0 ? gap : 0)
    return used + gap + moreWidth + addReserve > containerWidth
  })
  const visibleCount = Math.max(firstHidden < 0 ? count : firstHidden, 1)
  return { visibleCount, overflowCount: count - visibleCount }
}

/** Estimates the chips from their texts, and measures only the line. Keep `labels` the same list while it is. */
export function useLabelChipOverflow(labels: readonly string[], addWidth: number) {
  const containerRef = useRef<HTMLSpanElement>(null)
  const [containerWidth, setContainerWidth] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another line of chips is measured anew.
  useLayoutEffect(() => {
    const container = containerRef.current
    if (!container) return
    const measure = () => setContainerWidth(container.clientWidth)
    measure()
    const observer = typeof ResizeObserver === 'undefined' ? null : new ResizeObserver(measure)
    observer?.observe(container)
    return () => observer?.disconnect()
  }, [labels, addWidth])
  const plan = useMemo(
    () => planLabelChipOverflow({ containerWidth, chipWidths: labels.map(estimateLabelChipWidth), addWidth }),
    [containerWidth, labels, addWidth],
  )
  return { containerRef, ...plan }
}

function estimateLabelChipWidth(label: string): number {
  const letters = [...label].reduce((sum, letter) => sum + (WIDE_LETTER.test(letter) ? 2 : 1), 0)
  return Math.min(Math.max(CHIP_PADDING_PX + letters * LETTER_PX, LABEL_CHIP_MIN_PX), LABEL_CHIP_MAX_PX)
}
