/*
 * Draws a shop's sales split by channel or by content type, with a switch between the two. Both
 * lists stay mounted and one is hidden, so each keeps its own folded rows. The channel list adds a
 * ring chart and foldable rows, while the same row components serve both. Amounts can be missing,
 * and that state runs through everything: it decides the text in the money and share columns,
 * whether the ring shows, and whether a zero total is explained.
 */
import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { ChartCaption } from '../../charts/card/card-notes'
import { chartSeriesFill } from '../../charts/chart-series-fill'
import { CHART_BORDER } from '../../charts/plot/chart-constants'
import {
  TIKTOK_SHOP_CONTENT_TYPE_FOOTNOTE,
  TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT,
  TIKTOK_SHOP_SLIM_COPY,
} from '../../data/tiktok/tiktok-shop-copy'
import { tiktokShopMoneyOrNotReady } from '../../data/tiktok/tiktok-shop-performance'
import { ZERO_TOTAL_SHARES_SENTENCE } from '../../series/categories/category-cuts'
import { amountOf, missingAmountText, type ShopPayload, sparkValues, tiktokShopShareText } from './shop-figures'
import { ShopSection } from './shop-section'
import { Badge } from './tiktok-marks'

const SPARK_WIDTH = 64
const SPARK_HEIGHT = 22
const DONUT_RADIUS = 42
const DONUT_RING = 16

/**
 * The type allows parts within parts, but the list draws one level of them.
 */
type BreakdownRow = Pick<ShopPayload['channels'][number], 'label' | 'gmv' | 'trend'> & {
  readonly id: string
  readonly parts?: readonly BreakdownRow[] | undefined
}
type Breakdown = 'channel' | 'content_type'

/** The shop's sales by where they came from, or by what led to them. */
export function TikTokShopBreakdown({ payload }: { readonly payload: ShopPayload }) {
  const [chosen, setChosen] = useState<Breakdown>('channel')
  const { breakdown, breakdownSwitch, byChannel, byContentType, channelSources, contentTypeSources } =
    TIKTOK_SHOP_SLIM_COPY
  const isByChannel = chosen === 'channel'
  const { currency, contentTypes } = payload
  // The `shop_tab` row loses its parts in a copy, leaving the payload untouched. Without parts it
  // gets a plain label and no fold button.
  const channels = payload.channels.map((row) => (row.id === 'shop_tab' ? { ...row, parts: undefined } : row))
  const rows = { currency, missingText: missingAmountText(payload) }
  // While a channel amount is missing, the ring is made invisible but not removed, so the rows
  // beside it don't move once it appears.
  return (
    <ShopSection
      title={breakdown}
      sources={isByChannel ? channelSources : contentTypeSources}
      beside={
        // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms.
        <div role="group" aria-label={breakdownSwitch} className="flex rounded-control border border-border">
          <SwitchButton isChosen={isByChannel} onChoose={() => setChosen('channel')}>
            {byChannel}
          </SwitchButton>
          <SwitchButton isChosen={!isByChannel} onChoose={() => setChosen('content_type')}>
            {byContentType}
          </SwitchButton>
        </div>
      }
    >
      {/* What is folded stays so while the other rows are shown. */}
      <div hidden={!isByChannel}>
        <div className="grid items-center gap-4 @min-[700px]:grid-cols-[140px_minmax(0,1fr)]">
          <div className={cx('mx-auto', channels.some((row) => amountOf(row) === null) && 'invisible')}>
            <Donut channels={channels} />
          </div>
          <Rows {...rows} rows={channels} prefix="channel" folds />
        </div>
      </div>
      <div hidden={isByChannel}>
        <Rows {...rows} rows={contentTypes} prefix="content_type" footnote={TIKTOK_SHOP_CONTENT_TYPE_FOOTNOTE} />
      </div>
    </ShopSection>
  )
}

type SwitchButtonProps = {
  readonly isChosen: boolean
  readonly onChoose: () => void
  readonly children: ReactNode
}

function SwitchButton({ isChosen, onChoose, children }: SwitchButtonProps) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      className={cx(
        'min-h-7 px-2.5 type-caption first:rounded-s-control last:rounded-e-control pointer-coarse:min-h-11',
        isChosen ? 'bg-selected text-primary' : 'text-secondary hover:bg-hover',
      )}
      onClick={onChoose}
    >
      {children}
    </button>
  )
}

type RowsProps = {
  readonly rows: readonly BreakdownRow[]
  /**
   * Starts the badge keys: row `shop_tab` under 'channel' gives `channel_shop_tab`, and a part
   * adds an underscore and its own id.
   */
  readonly prefix: Breakdown
  readonly currency: string
  readonly missingText: string
  readonly folds?: boolean
  readonly footnote?: string
}

function Rows({ rows, prefix, currency, missingText, folds = false, footnote }: RowsProps) {
  // Holds the ids that are closed, not the open ones. Rows therefore start open, and so does a row
  // that turns up later.
  const [folded, setFolded] = useState<readonly string[]>([])
  // True for an empty list as well, which is why the zero check below also asks for a first row.
  const isReady = rows.every((row) => amountOf(row) !== null)
  // One trend in any row or part gives the whole list a fourth column, so the cells stay aligned.
  // Folded parts count too, which keeps the columns from jumping when a row is opened or closed.
  const hasTrends = rows.some((row) => [row, ...(row.parts ?? [])].some(({ trend }) => sparkValues(trend)))
  const cells = { rows, currency, missingText, isReady, hasTrends }
  // With all amounts present, a first row that still has no share text means that the total is
  // zero; a caption then explains the empty share column.
  const isZero = isReady && rows[0] !== undefined && tiktokShopShareText(rows[0], rows) === null
  const toggle = (id: string) =>
    setFolded((last) => (last.includes(id) ? last.filter((other) => other !== id) : [...last, id]))
  // Stands after the state hook, which has to run on each render, even for an empty list.
  if (rows.length === 0) return <p className="text-muted">{missingText}</p>
  return (
    <div className="min-w-0">
      <ul
        className={cx(
          'grid gap-x-3',
          hasTrends ? 'grid-cols-[minmax(0,1fr)_auto_auto_auto]' : 'grid-cols-[minmax(0,1fr)_auto_auto]',
        )}
      >
        {rows.map((row) => {
          const { id, label, parts = [] } = row
          // Where folding is off, as for content types, parts are always shown and the folded ids
          // are ignored.
          const isOpen = !folds || !folded.includes(id)
          const badge = <Badge figure={`${prefix}_${id}`} />
          return (
            <li
              key={id}
              className="col-span-full grid grid-cols-subgrid border-divider border-b py-1.5 last:border-b-0"
            >
              <RowCells {...cells} row={row}>
                {folds && parts.length > 0 ? (
                  <FoldButton isOpen={isOpen} onToggle={() => toggle(id)}>
                    {label}
                  </FoldButton>
                ) : (
                  label
                )}
                {badge}
              </RowCells>
              {isOpen && parts.length > 0 && (
                <ul className="col-span-full grid grid-cols-subgrid">
                  {parts.map((part) => (
                    <li key={part.id} className="col-span-full grid grid-cols-subgrid text-secondary">
                      <RowCells {...cells} row={part}>
                        <span className="ps-6">
                          <span className="sr-only">{label} </span>
                          {part.label}
                        </span>
                        <Badge figure={`${prefix}_${id}_${part.id}`} />
                      </RowCells>
                    </li>
                  ))}
                </ul>
              )}
            </li>
          )
        })}
      </ul>
      {isZero && <ChartCaption>{ZERO_TOTAL_SHARES_SENTENCE}</ChartCaption>}
      {footnote && <ChartCaption>{footnote}</ChartCaption>}
    </div>
  )
}

type FoldButtonProps = { readonly isOpen: boolean; readonly onToggle: () => void; readonly children: ReactNode }

function FoldButton({ isOpen, onToggle, children }: FoldButtonProps) {
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      className="-ms-1 inline-flex min-h-6 items-center gap-1 rounded-tick px-1 hover:bg-hover pointer-coarse:min-h-11"
      onClick={onToggle}
    >
      <ChevronRight
        aria-hidden
        size={14}
        strokeWidth={1.5}
        className={cx('motion-safe:transition-transform', isOpen && 'rotate-90')}
      />
      {children}
    </button>
  )
}

type RowCellsProps = Pick<RowsProps, 'rows' | 'currency' | 'missingText'> & {
  readonly row: BreakdownRow
  readonly isReady: boolean
  readonly hasTrends: boolean
  /** The label. */
  readonly children: ReactNode
}

/**
 * Serves rows and parts alike. A part is also given the top-level `rows`, so its share is worked
 * out against those and not against its sibling parts.
 */
function RowCells({ row, rows, currency, missingText, isReady, hasTrends, children }: RowCellsProps) {
  const isUnavailable = !isReady && missingText === TIKTOK_SHOP_MONEY_NOT_AVAILABLE_TEXT
  // A missing share stays blank unless amounts are missing and the reason is the "not available"
  // text, which is then repeated in this column. Other reasons appear only in the money column.
  const share = tiktokShopShareText(row, rows) ?? (isUnavailable ? missingText : null)
  return (
    <>
      <span className="min-w-0 wrap-anywhere">{children}</span>
      <span className="text-end tabular-nums">{tiktokShopMoneyOrNotReady(row.gmv, currency, missingText)}</span>
      <span className="min-w-12 text-end text-secondary tabular-nums">{share}</span>
      {hasTrends && <RowSparkline trend={row.trend} />}
    </>
  )
}

function RowSparkline({ trend }: Pick<BreakdownRow, 'trend'>) {
  const values = sparkValues(trend)
  // The span keeps its width without a line, so a row that lacks a trend still fills its cell in
  // the column.
  return (
    <span className="flex items-center justify-end" style={{ minWidth: SPARK_WIDTH }}>
      {values && (
        <svg aria-hidden width={SPARK_WIDTH} height={SPARK_HEIGHT} className="overflow-visible">
          <path
            d={rowSparklinePath(values)}
            fill="none"
            stroke={chartSeriesFill(0).fill}
            strokeWidth={1.5}
            strokeLinejoin="round"
            strokeLinecap="round"
          />
        </svg>
      )}
    </span>
  )
}

/** Takes at least two values. */
function rowSparklinePath(values: readonly number[]): string {
  const min = Math.min(...values)
  // Equal values would give a span of 0 and a division by zero. With 1 in its place, the line runs
  // flat at y 18.
  const span = Math.max(...values) - min || 1
  // Heights run from 18 for the smallest value up to 4 for the largest, which leaves room for the
  // stroke inside the 22-pixel height. The values 10, 20 and 30 give "M0.0 18.0 L32.0 11.0 L64.0
  // 4.0". A single value would divide 0 by 0 in x.
  return values
    .map((value, index) => {
      const x = (index * SPARK_WIDTH) / (values.length - 1)
      const y = 18 - ((value - min) / span) * 14
      return `${index === 0 ? 'M' : 'L'}${x.toFixed(1)} ${y.toFixed(1)}`
    })
    .join(' ')
}

/** The rows beside it have the same figures for screen readers. */
function Donut({ channels }: { readonly channels: readonly BreakdownRow[] }) {
  // Amounts become whole hundredths, so that adding them up brings in no decimal fractions. A
  // negative amount weighs 0, as an arc can't have a negative length.
  const weights = channels.map((row) => Math.max(0, Math.round((amountOf(row) ?? 0) * 100)))
  // While one amount is missing, the others aren't the whole ring.
  const isWhole = channels.every((row) => amountOf(row) !== null)
  // A total of 0 leaves only the plain background ring and keeps the arc lengths from being
  // divided by zero.
  const total = isWhole ? weights.reduce((sum, weight) => sum + weight, 0) : 0
  const circumference = 2 * Math.PI * DONUT_RADIUS
  const ring = { cx: 60, cy: 60, r: DONUT_RADIUS, fill: 'none', strokeWidth: DONUT_RING }
  // Sum of the arc lengths drawn so far. The map below changes it as it goes, so the arcs must be
  // made in channel order.
  let before = 0
  return (
    <svg aria-hidden viewBox="0 0 120 120" width={120} height={120}>
      <circle {...ring} stroke={CHART_BORDER} />
      {total > 0 &&
        channels.map(({ id }, place) => {
          // Each arc is one dash on a full circle, moved along by the arcs before it. Weights of
          // 300 and 100 on a circumference of 263.89 give lengths of 197.92 and 65.97, the second
          // with an offset of -197.92. The rotation by -90 degrees puts the start at the top.
          const length = (circumference * (weights[place] ?? 0)) / total
          const offset = -before
          before += length
          // The colour follows the place in the list, so reordering the channels recolours the
          // ring.
          const { fill, fillOpacity } = chartSeriesFill(place)
          return (
            <circle
              key={id}
              {...ring}
              stroke={fill}
              strokeOpacity={fillOpacity}
              strokeDasharray={`${length.toFixed(2)} ${(circumference - length).toFixed(2)}`}
              strokeDashoffset={offset.toFixed(2)}
              transform="rotate(-90 60 60)"
            />
          )
        })}
    </svg>
  )
}
