/*
 * Turns a payload of unknown shape into a card with a shaded world map and a list of leading
 * countries. `GeoMapView` normalizes the data and falls back to the caller's table when that gives
 * nothing; otherwise `GeoMapCard` shows a note or the map. One map of shade steps, keyed by
 * outline id, feeds both the drawing and the list, so a country has the same step in each. The
 * drawing itself is loaded late, behind a skeleton.
 */
import { type ReactNode, useMemo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import { Skeleton } from '../../../kit/controls/skeleton'
import type { SeriesRefusal } from '../../series/categories/category-series'
import { type GeoMapSeries, geoMapShadeSteps, normalizeGeoMapSeries } from '../../series/maps/geo-map-series'
import {
  GEO_MAP_SHADING_CAPTION,
  geoMapConflictCaption,
  geoMapEmptyStateMessage,
  geoMapFallbackNoteText,
  geoMapListCaption,
  geoMapListHeading,
  geoMapOutlineCaption,
  geoMapSeriesIsDrawable,
  geoMapSummary,
  geoMapTopCountries,
  geoMapValueText,
} from '../../series/maps/geo-map-texts'
import { TABLE_COLOR_SCALE_CLASSES } from '../../tables/color-scale-class'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { ChartFallback } from '../card/chart-fallback'

/** Projecting the outlines holds the page up, so the rest of the card is painted first. */
const GeoMapWorld = lazyComponent(async () => {
  // The import and the wait start together, and the slower one decides. The wait counts even when
  // the module is already loaded. A static import of the module elsewhere in this file would undo
  // the late loading.
  const [{ GeoMapWorld: World }] = await Promise.all([import('./geo-map-world'), nextPaint()])
  return World
})

function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    // A frame callback runs before the browser paints, so resolving there would be too early. The
    // timeout set inside it puts the rest off to a later task. Browsers hold frame callbacks back
    // in a hidden tab, and the map waits with them.
    requestAnimationFrame(() => setTimeout(resolve))
  })
}

export interface GeoMapProps {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly metric?: string | undefined
  /** Shown when the data tells no countries apart. */
  readonly table: ReactNode
}

/** One measure by country: a shaded map, beside the countries that lead. */
export function GeoMapView({ title, source, data, metric, table }: GeoMapProps) {
  // The memo goes by the identity of `data`. A caller that builds a new object on each render has
  // the series, and the steps that hang on it, worked out every time.
  const series = useMemo(() => normalizeGeoMapSeries(source, data, metric), [source, data, metric])
  if (!series) return <ChartFallback note={geoMapFallbackNoteText()}>{table}</ChartFallback>
  return <GeoMapCard title={title} series={series} />
}

export function GeoMapCard({
  title,
  series,
}: {
  readonly title: string
  readonly series: GeoMapSeries | SeriesRefusal
}) {
  // Hooks have to run in the same order on every render, so this stands before the early returns
  // and copes with a refusal itself.
  const steps = useMemo(() => (series.kind === 'series' ? geoMapShadeSteps(series) : null), [series])
  if (series.kind === 'refusal') return <ChartNote title={title} message={series.reason} />
  // A refusal has its own reason and has returned by now. What is left is a valid series with
  // nothing to draw, which gets a message about its metric.
  if (!steps || !geoMapSeriesIsDrawable(series)) {
    return <ChartNote title={title} message={geoMapEmptyStateMessage(series.metric)} />
  }
  const captions = [
    GEO_MAP_SHADING_CAPTION,
    geoMapListCaption(series),
    geoMapOutlineCaption(series),
    geoMapConflictCaption(series),
  ]
  return (
    <ChartCard title={title} captions={captions}>
      <div className="flex flex-wrap gap-4">
        <div className="aspect-2/1 min-w-0 grow basis-96">
          <GeoMapWorld
            steps={steps}
            summary={geoMapSummary(series)}
            fallback={<Skeleton className="size-full" ariaLabel="Loading map data" />}
          />
        </div>
        <GeoMapTopList series={series} steps={steps} />
      </div>
    </ChartCard>
  )
}

interface GeoMapTopListProps {
  readonly series: GeoMapSeries
  readonly steps: ReadonlyMap<string, number>
}

/**
 * A country without an outline keeps its place and its value in the list, with an empty swatch and
 * a remark that it is not on the map.
 */
function GeoMapTopList({ series, steps }: GeoMapTopListProps) {
  return (
    <div className="min-w-0 grow basis-56">
      <p className="type-strong">{geoMapListHeading(series)}</p>
      <ol className="mt-2 grid grid-cols-[minmax(0,1fr)] gap-1">
        {geoMapTopCountries(series).map((country, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two countries can have one name.
          <li key={index} className="flex items-center gap-2">
            <span
              aria-hidden
              className={cx(
                'size-3 shrink-0 rounded-[3px]',
                geoMapSwatchClass(country.outlineId === null ? undefined : steps.get(country.outlineId)),
              )}
            />
            <span className="min-w-0 truncate" data-tip-cut>
              {country.name}
            </span>
            {country.outlineId === null && <span className="shrink-0 text-muted type-caption">not on map</span>}
            <span className="ml-auto shrink-0 tabular-nums">{geoMapValueText(series, country)}</span>
          </li>
        ))}
      </ol>
    </div>
  )
}

function geoMapSwatchClass(step: number | undefined): string | undefined {
  // Step 0 is a real shade, so the test is for `undefined` and not for a falsy value. These
  // classes come from the tables, while the map has its own fills: a change to the number or order
  // of steps has to reach both.
  return step === undefined ? 'border border-border' : TABLE_COLOR_SCALE_CLASSES[step]
}
