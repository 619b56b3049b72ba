import { cx } from '../../../../renderer/shared/cx'
import { GEO_MAP_HEIGHT, GEO_MAP_WIDTH, worldOutlines } from './world-outlines'

/** One for each step, from the lowest values to the highest. */
const GEO_MAP_FILL_CLASSES = [
  'fill-[rgb(var(--chart-series-0)/0.1)]',
  'fill-[rgb(var(--chart-series-0)/0.21)]',
  'fill-[rgb(var(--chart-series-0)/0.32)]',
  'fill-[rgb(var(--chart-series-0)/0.43)]',
  'fill-[rgb(var(--chart-series-0)/0.54)]',
]

interface GeoMapWorldProps {
  /** The shade of each country that has a value. */
  readonly steps: ReadonlyMap<string, number>
  readonly summary: string
}

export function GeoMapWorld({ steps, summary }: GeoMapWorldProps) {
  return (
    <svg role="img" aria-label={summary} viewBox={`0 0 ${GEO_MAP_WIDTH} ${GEO_MAP_HEIGHT}`} className="block w-full">
      {worldOutlines().map(({ id, d }, index) => (
        <path
          key={id ?? index}
          aria-hidden
          d={d}
          strokeWidth={0.5}
          vectorEffect="non-scaling-stroke"
          className={geoMapOutlineClass(id === null ? undefined : steps.get(id))}
        />
      ))}
    </svg>
  )
}

/** A country without a value is an outline. */
function geoMapOutlineClass(step: number | undefined): string {
  return step === undefined ? 'fill-none stroke-border' : cx(GEO_MAP_FILL_CLASSES[step], 'stroke-surface')
}
