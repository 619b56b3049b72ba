import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import {
  CHART_READOUT_SEPARATOR,
  SHOPIFY_ORDERS_STORE_PARTIAL_TOTAL_LABEL,
  SHOPIFY_ORDERS_STORE_TOTAL_LABEL,
} from '../../series/chart-texts'
import { chartSeriesFill } from '../chart-series-fill'
import { type ChartHover, type ChipPosition, chartAnchorX, clampChipPosition, clipBoxOf } from './chip-position'

/** Names the line that counts a store's orders. */
export const CHART_CHIP_ORDERS_LABEL = 'Orders'

/** How a chip looks, wherever it stands. */
export const CHIP_CLASS =
  'pointer-events-none absolute z-10 w-max max-w-full rounded-control bg-slab px-2 py-1 text-on-slab shadow-float type-caption'
const CHART_TOOLTIP_CHIP_CLASS = cx(CHIP_CLASS, 'whitespace-pre-wrap')
const CHART_TOOLTIP_SIDE_CHIP_CLASS = cx(CHIP_CLASS, 'tabular-nums')
const TOTAL_NAMES: readonly string[] = [SHOPIFY_ORDERS_STORE_TOTAL_LABEL, SHOPIFY_ORDERS_STORE_PARTIAL_TOTAL_LABEL]

const DATES = /(\d{4}-\d{2}(?:-\d{2})?|\b[A-Z][a-z]{2} \d{1,2}\b)/

/** A readout whose dates, such as "2026-11-12" and "Nov 12", each stay on one line. */
export function ReadoutText({ children }: { readonly children: string }) {
  return children.split(DATES).map((part, place) =>
    place % 2 === 0 ? (
      part
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: a part is known by its place.
      <span key={place} className="whitespace-nowrap">
        {part}
      </span>
    ),
  )
}

interface ChartHoverChipProps {
  readonly hover: ChartHover
  /** Holds the plot and the chip, and is positioned. */
  readonly wrapper: RefObject<HTMLElement | null>
}

/** Says what the pointer or the focus is on. Each chart tells screen readers the same in its own way. */
export function ChartHoverChip({ hover, wrapper }: ChartHoverChipProps) {
  const chipRef = useRef<HTMLDivElement>(null)
  const [position, setPosition] = useState<ChipPosition | null>(null)
  const isBeside = hover.placement === 'beside'

  useLayoutEffect(() => {
    const chip = chipRef.current
    const box = wrapper.current
    if (!chip || !box) return
    const clip = clipBoxOf(box)
    const { left, top: wanted } = clampChipPosition({
      anchorX: chartAnchorX(hover, box.clientWidth),
      anchorY: hover.y,
      belowY: hover.yBelow,
      wrapWidth: box.clientWidth,
      chipWidth: chip.offsetWidth,
      chipHeight: chip.offsetHeight,
      ...(hover.placement === 'beside' && { placement: 'beside', ...clip }),
    })
    const top = insideOf(clip, wanted, chip.offsetHeight)
    setPosition((last) => (last?.left === left && last.top === top ? last : { left, top }))
  }, [hover, wrapper])

  return (
    <div
      ref={chipRef}
      aria-hidden
      className={cx(isBeside ? CHART_TOOLTIP_SIDE_CHIP_CLASS : CHART_TOOLTIP_CHIP_CLASS, !position && 'invisible')}
      style={{ left: position?.left ?? 0, top: position?.top ?? 0 }}
    >
      {isBeside ? <SideChipLines readout={hover.readout} /> : <ReadoutText>{hover.readout}</ReadoutText>}
    </div>
  )
}

/** A chip with many lines can be taller than the plot. The card must not cut it. */
function insideOf({ clipTop, clipBottom }: ReturnType<typeof clipBoxOf>, top: number, height: number): number {
  if (clipTop === undefined || clipBottom === undefined) return top
  return Math.max(clipTop, Math.min(top, clipBottom - height))
}

/** The first line of each block is its heading. The n-th store of a block has the colour of the n-th series. */
export function SideChipLines({ readout }: { readonly readout: string }) {
  let place = 0
  let stores = 0
  return readout.split(CHART_READOUT_SEPARATOR).map((line, index) => {
    const isHeading = place === 0
    place += 1
    // biome-ignore-start lint/suspicious/noArrayIndexKey: lines can repeat, and never move.
    if (!line) {
      place = 0
      stores = 0
      return <div key={index}>{'\u00a0'}</div>
    }
    const split = line.lastIndexOf(': ')
    if (isHeading || split < 0) {
      return (
        <div key={index} className={cx('truncate', isHeading && 'font-semibold')}>
          {line}
        </div>
      )
    }
    const name = line.slice(0, split)
    const isTotal = TOTAL_NAMES.includes(name)
    const isStore = !isTotal && name !== CHART_CHIP_ORDERS_LABEL
    if (isStore) stores += 1
    return (
      <div
        key={index}
        className={cx('flex items-center gap-1.5', isTotal && 'mt-1 border-on-slab/25 border-t pt-1 font-semibold')}
      >
        {isStore && <StoreSwatch series={stores - 1} />}
        <span className="min-w-0 truncate">{name}</span>
        <span className="ml-auto shrink-0 whitespace-pre">{line.slice(split)}</span>
      </div>
    )
    // biome-ignore-end lint/suspicious/noArrayIndexKey: see above.
  })
}

function StoreSwatch({ series }: { readonly series: number }) {
  const { fill, fillOpacity } = chartSeriesFill(series)
  return <span className="size-2 shrink-0 rounded-[2px]" style={{ backgroundColor: fill, opacity: fillOpacity }} />
}
