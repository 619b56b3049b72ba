import { useId } from 'react'
import type { AnalyzerTrend } from '../../../bridge/calls/call-analyzer'
import { clamp } from '../../../bridge/clamp'
import { CALL_ANALYZER_COPY, DASH } from './call-analyzer-copy'

type Points = AnalyzerTrend['points']

const WIDTH = 600
const HEIGHT = 96
const PAD = 6
const DOT_RADIUS = 3
/** The room on the scale above the highest value and below the lowest. */
const SCALE_MARGIN = 10
const FULL_SCALE = { low: 0, high: 100 }

export function TrendCard({ trend }: { readonly trend: AnalyzerTrend }) {
  const { label, headline, changeText, points, summary } = trend
  const headingId = useId()
  return (
    <section
      aria-labelledby={headingId}
      className="grid gap-x-6 gap-y-2 rounded-card border border-border bg-surface p-4 @lg:grid-cols-[11rem_minmax(0,1fr)]"
    >
      <div>
        <h2 id={headingId} className="text-secondary type-caption">
          {label}
        </h2>
        <p className="py-1 tabular-nums type-display">{headline ?? DASH}</p>
        <p className="text-muted type-caption">{headline === null ? CALL_ANALYZER_COPY.noTrend : changeText}</p>
      </div>
      {points.length > 0 && (
        <figure className="min-w-0">
          <TrendLine points={points} />
          <div aria-hidden="true" className="flex justify-between gap-2 pt-1 text-secondary type-caption">
            {points.map((point, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: points have no ids, and two can share a label
              <span key={index} className="truncate">
                {point.label}
              </span>
            ))}
          </div>
          {summary !== null && <figcaption className="sr-only">{summary}</figcaption>}
        </figure>
      )}
    </section>
  )
}

/** It is stretched to the card's width, so a lone point is a round line end: a circle would become an ellipse. */
function TrendLine({ points }: { readonly points: Points }) {
  const base = HEIGHT - PAD
  return (
    <svg
      aria-hidden="true"
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      preserveAspectRatio="none"
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      className="h-24 w-full overflow-visible stroke-chart-0 *:[vector-effect:non-scaling-stroke]"
    >
      <line x1={PAD} y1={base} x2={WIDTH - PAD} y2={base} className="stroke-border" />
      {segments(points).map((run) =>
        run.includes(' ') ? (
          <polyline key={run} points={run} strokeWidth={2} />
        ) : (
          <path key={run} d={`M${run}h0`} strokeWidth={2 * DOT_RADIUS} />
        ),
      )}
    </svg>
  )
}

export function scaleOf(points: Points) {
  const values = points.flatMap(({ value }) => value ?? [])
  if (values.length === 0) return FULL_SCALE
  const low = Math.max(FULL_SCALE.low, Math.min(...values) - SCALE_MARGIN)
  const high = Math.min(FULL_SCALE.high, Math.max(...values) + SCALE_MARGIN)
  return high > low ? { low, high } : FULL_SCALE
}

/** The unbroken runs of the line, each as "x,y x,y". A point without a value keeps its place and ends a run. */
export function segments(points: Points): readonly string[] {
  const { low, high } = scaleOf(points)
  const step = points.length > 1 ? (WIDTH - 2 * PAD) / (points.length - 1) : 0
  const runs: string[][] = [[]]
  for (const [index, { value }] of points.entries()) {
    if (value === null) {
      runs.push([])
      continue
    }
    const share = (clamp(value, low, high) - low) / (high - low)
    const [x, y] = [PAD + index * step, HEIGHT - PAD - share * (HEIGHT - 2 * PAD)]
    runs.at(-1)?.push(`${x.toFixed(1)},${y.toFixed(1)}`)
  }
  return runs.filter((run) => run.length > 0).map((run) => run.join(' '))
}
