/*
 * Draws a purchase funnel as an ordered list of steps, with the loss between two steps written
 * above the lower one. `normalizeFunnelSeries` turns the payload into a series, a refusal or
 * nothing, and the view settles those cases before it draws. Bars share one scale, the largest
 * step, so their lengths can be compared down the list. The small functions at the end turn single
 * values into text, returning null where a line should be left out.
 */
import { type ReactNode, useMemo } from 'react'
import { ChartCaption, ChartNote } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChartFallback } from '../../charts/card/chart-fallback'
import { ChatCard } from '../../charts/card/chat-card'
import { chartSeriesFill } from '../../charts/chart-series-fill'
import { CHANGE_ARROW } from '../../contract/change-words'
import { shownAsTableNote } from '../../contract/chart-fallback'
import { formatMetricValue } from '../../contract/figure-format'
import {
  type FunnelSeries,
  type FunnelStep,
  funnelEmptyStateMessage,
  funnelSeriesIsDrawable,
  normalizeFunnelSeries,
  percentText,
} from '../../series/funnels/funnel-series'
import { daySpanLabel } from '../../series/weeks/calendar-days'

type FunnelChartViewProps = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  /** All four, unless a board names them. */
  readonly steps?: readonly string[] | undefined
  /** For data that is no funnel. */
  readonly fallback: ReactNode
}

/** How many visits reach each step of a purchase, and how many are lost between two. */
export function FunnelChartView({ title, source, data, steps, fallback }: FunnelChartViewProps) {
  // `steps` is compared by identity, so a caller that passes a new array on each render makes the
  // series be worked out again.
  const funnel = useMemo(() => normalizeFunnelSeries(source, data, steps), [source, data, steps])
  // The order of these three exits matters: `funnelSeriesIsDrawable` and the code below take a
  // real series, so null and refusals must be gone by then. Null shows the caller's fallback with
  // a note, while the other two show a message alone.
  if (!funnel) return <ChartFallback note={funnelChartFallbackNoteText()}>{fallback}</ChartFallback>
  if (funnel.kind === 'refusal') return <ChartNote title={title} message={funnel.reason} />
  if (!funnelSeriesIsDrawable(funnel)) return <ChartNote title={title} message={funnelEmptyStateMessage(funnel)} />

  // Unknown values count as 0 here, and the leading 0 keeps the result from being -Infinity if
  // there are no steps. `dropOffs[place - 1]` below is the change from the step above into the
  // step at `place`.
  const scale = Math.max(0, ...funnel.steps.map(({ value }) => value ?? 0))
  const notes = [funnelWindowCaption(funnel), funnelIncreaseNote(funnel)]
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <ol className="grid gap-2">
          {funnel.steps.map((step, place) => (
            <li key={step.measure} className="grid gap-2">
              {place > 0 && (
                <p className="text-secondary tabular-nums type-caption">
                  {funnelDropOffText(funnel.dropOffs[place - 1]?.fraction ?? null)}
                </p>
              )}
              <FunnelStepRow step={step} shareText={funnelShareText(funnel, place)} scale={scale} />
            </li>
          ))}
        </ol>
        {notes.map((note) => note && <ChartCaption key={note}>{note}</ChartCaption>)}
      </div>
    </ChatCard>
  )
}

type FunnelStepRowProps = {
  readonly step: FunnelStep
  readonly shareText: string | null
  /** The largest step. */
  readonly scale: number
}

/**
 * A null value gets a dash and no bar. A value of 0 is a real figure: it is printed, and its bar
 * is an empty track as long as another step is above 0.
 */
function FunnelStepRow({ step, shareText, scale }: FunnelStepRowProps) {
  const { label, value } = step
  const missing = funnelStepMissingNote(step)
  const { fill, fillOpacity } = chartSeriesFill(0)
  return (
    <div>
      <p className="flex flex-wrap justify-between gap-x-3">
        <span>{label}</span>
        <span className="tabular-nums type-strong">{funnelStepValueText(value)}</span>
      </p>
      {shareText && <p className="text-secondary tabular-nums type-caption">{shareText}</p>}
      {value !== null && scale > 0 && (
        <div aria-hidden className="mt-1 h-3 rounded-tick bg-subtle">
          <div
            data-funnel-bar
            className="h-full rounded-tick"
            style={{ width: `${barLength(value, scale)}%`, background: fill, opacity: fillOpacity }}
          />
        </div>
      )}
      {missing && <p className="text-secondary type-caption">{missing}</p>}
    </div>
  )
}

/** In percent. */
function barLength(value: number, scale: number): number {
  // Clamps the share to 0–1, then rounds to two decimals of a percent: 1 of 3 gives 3333 / 100, so
  // 33.33. Callers must pass a scale above 0, which the row checks before it draws the bar.
  return Math.round(Math.min(1, Math.max(0, value / scale)) * 10_000) / 100
}

/**
 * A negative fraction means the step grew, so its sign is turned before printing: -0.25 is worded
 * as a quarter more, not as a negative loss. A fraction of 0 still reads as a drop-off, unlike
 * null, which is not known.
 */
function funnelDropOffText(fraction: number | null): string {
  if (fraction === null) return 'Drop-off not known'
  return fraction < 0
    ? `${CHANGE_ARROW.up} ${percentText(-fraction)} more than the step above`
    : `${CHANGE_ARROW.down} ${percentText(fraction)} drop-off`
}

function funnelStepValueText(value: number | null): string {
  return value === null ? '—' : formatMetricValue(value)
}

/**
 * The first step gets no share because it would be compared with itself.
 */
function funnelShareText({ steps }: FunnelSeries, place: number): string | null {
  const share = steps[place]?.shareOfFirst ?? null
  return place === 0 || share === null ? null : `${percentText(share)} of ${steps[0]?.label.toLowerCase()}`
}

function funnelStepMissingNote({ missing }: FunnelStep): string | null {
  return missing === 'no-figure' ? 'Shopify reported no figure for this step.' : null
}

/**
 * Both days are needed; a window with one end open has no caption.
 */
function funnelWindowCaption({ since, until }: FunnelSeries): string | null {
  return since && until ? daySpanLabel(since, until) : null
}

/**
 * Explains the upward arrows once for the whole card, however many steps grew.
 */
function funnelIncreaseNote({ dropOffs }: FunnelSeries): string | null {
  return dropOffs.some(({ fraction }) => fraction !== null && fraction < 0)
    ? 'A step can be larger than the one above it, because some visits enter the store there.'
    : null
}

function funnelChartFallbackNoteText(): string {
  return shownAsTableNote('it has no steps of a purchase.')
}
