/** Where the hover chip of a chart stands. All lengths are in px, inside the box that holds the plot. */

const CHART_TOOLTIP_GAP = 4

export type ChipPlacement = 'above' | 'beside'

export interface ChartHover {
  /** Lines joined by `CHART_READOUT_SEPARATOR`. */
  readonly readout: string
  /** The anchor, unless `xFraction` says where it is. */
  readonly x: number
  readonly y: number
  /** The lower edge of the mark, for a chip that has no room above it. */
  readonly yBelow?: number
  /** From 0 to 1 along the plot, which begins at `xInset` and ends `xEndInset` before the box does. */
  readonly xFraction?: number
  readonly xInset?: number
  readonly xEndInset?: number
  /** Centred over the anchor, or to the side of it. */
  readonly placement?: ChipPlacement
}

export function chartAnchorX({ x, xFraction, xInset = 0, xEndInset = 0 }: ChartHover, wrapWidth: number): number {
  if (xFraction === undefined) return x
  return xInset + xFraction * Math.max(wrapWidth - xInset - xEndInset, 0)
}

interface ClipBox {
  readonly clipTop?: number
  readonly clipBottom?: number
}

interface ChipMeasures extends ClipBox {
  readonly anchorX: number
  readonly anchorY: number
  readonly belowY?: number | undefined
  readonly wrapWidth: number
  readonly chipWidth: number
  readonly chipHeight: number
  readonly placement?: ChipPlacement
}

export interface ChipPosition {
  readonly left: number
  readonly top: number
}

export function clampChipPosition({
  anchorX,
  anchorY,
  belowY = anchorY,
  wrapWidth,
  chipWidth,
  chipHeight,
  placement = 'above',
  clipTop = 0,
  clipBottom = Number.POSITIVE_INFINITY,
}: ChipMeasures): ChipPosition {
  const pinned = (left: number) => Math.max(0, Math.min(left, Math.max(0, wrapWidth - chipWidth)))
  if (placement === 'beside') {
    const right = anchorX + CHART_TOOLTIP_GAP
    const left = right + chipWidth <= wrapWidth ? right : anchorX - CHART_TOOLTIP_GAP - chipWidth
    return { left: pinned(left), top: Math.max(clipTop, Math.min(anchorY, clipBottom - chipHeight)) }
  }
  const above = anchorY - CHART_TOOLTIP_GAP - chipHeight
  return { left: pinned(anchorX - chipWidth / 2), top: above < 0 ? belowY + CHART_TOOLTIP_GAP : above }
}

interface ChartBoxMeasures {
  readonly hover: ChartHover
  /** Where the plot stands in its box, which also holds labels. */
  readonly plotOffset: ChipPosition
  readonly plotWidth: number
  readonly boxWidth: number
  readonly chipWidth: number
  readonly chipHeight: number
}

/** The place of a chip in a box that holds more than the plot. The anchor refers to the plot alone. */
export function chartBoxChipPosition({
  hover,
  plotOffset,
  plotWidth,
  boxWidth,
  ...chip
}: ChartBoxMeasures): ChipPosition {
  return clampChipPosition({
    ...chip,
    anchorX: plotOffset.left + chartAnchorX(hover, plotWidth),
    anchorY: plotOffset.top + hover.y,
    belowY: plotOffset.top + (hover.yBelow ?? hover.y),
    wrapWidth: boxWidth,
  })
}

/** How far the nearest ancestor that cuts off its content lets a chip reach. */
export function clipBoxOf(wrapper: Element): ClipBox {
  for (let element = wrapper.parentElement; element; element = element.parentElement) {
    const { overflow, overflowY } = getComputedStyle(element)
    if (![overflow, overflowY].some((value) => value === 'hidden' || value === 'clip')) continue
    const box = element.getBoundingClientRect()
    if (box.height <= 0) return {}
    const { top } = wrapper.getBoundingClientRect()
    return { clipTop: box.top - top, clipBottom: box.bottom - top }
  }
  return {}
}
