/*
 * Shows a hover readout as a chip, placed within the whole box and not just the plot. The chip is
 * first rendered invisible, then measured and placed in a layout effect before the browser paints.
 * Each new `hover` measures it again, since another readout can change its size.
 */
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { CHIP_CLASS, ReadoutText } from './chart-hover-chip'
import { type ChartHover, type ChipPosition, chartBoxChipPosition } from './chip-position'

const CHART_TOOLTIP_CHIP_WRAP_CLASS = cx(CHIP_CLASS, 'whitespace-pre-line')

interface ChartBoxHoverChipProps {
  readonly hover: ChartHover
  /** Holds the plot, its labels and the chip, and is positioned. */
  readonly boxRef: RefObject<HTMLElement | null>
  readonly plotRef: RefObject<HTMLElement | null>
}

/** The chip of a plot that shares its box with labels. It may stand over them. */
export function ChartBoxHoverChip({ hover, boxRef, plotRef }: ChartBoxHoverChipProps) {
  const chipRef = useRef<HTMLDivElement>(null)
  const [position, setPosition] = useState<ChipPosition | null>(null)

  useLayoutEffect(() => {
    const [chip, box, plot] = [chipRef.current, boxRef.current, plotRef.current]
    if (!chip || !box || !plot) return
    // Both rectangles refer to the viewport, so their difference is the plot's offset in the box.
    // With an offset of 20, an anchor at 10 and a chip 24 high, the top is 30 - 4 - 24 = 2, over
    // the labels.
    const boxPlace = box.getBoundingClientRect()
    const plotPlace = plot.getBoundingClientRect()
    const { left, top } = chartBoxChipPosition({
      hover,
      plotOffset: { left: plotPlace.left - boxPlace.left, top: plotPlace.top - boxPlace.top },
      plotWidth: plot.clientWidth,
      boxWidth: box.clientWidth,
      chipWidth: chip.offsetWidth,
      chipHeight: chip.offsetHeight,
    })
    // Returning the same object lets React skip a render when nothing moved.
    setPosition((last) => (last?.left === left && last.top === top ? last : { left, top }))
  }, [hover, boxRef, plotRef])

  return (
    <div
      ref={chipRef}
      aria-hidden
      className={cx(CHART_TOOLTIP_CHIP_WRAP_CLASS, !position && 'invisible')}
      style={{ left: position?.left ?? 0, top: position?.top ?? 0 }}
    >
      <ReadoutText>{hover.readout}</ReadoutText>
    </div>
  )
}
