import { ownEntry } from '../../contract/surface-spec'
import type { Measure } from '../measures/measure'
import { METRIC_MEASURES } from '../measures/metric-measures'
import { isDataSourceId, SOURCE_REGISTRY } from './source-registry'

/** Nothing for an unknown source, and for one that has a figure without naming any. */
function measuresFor(source: string): readonly Measure[] | null {
  return isDataSourceId(source) ? (ownEntry(METRIC_MEASURES, source) ?? null) : null
}

function reportsNoSingleFigure(source: string): boolean {
  return measuresFor(source)?.length === 0
}

/** @public */
export const NO_FIGURE_SOURCES: readonly string[] = Object.keys(SOURCE_REGISTRY).filter(reportsNoSingleFigure)

/** Stands in a figure card over such a source. */
export function noSingleFigureNote(sourceName: string): string {
  return `${sourceName} reports no single figure for a KPI tile.`
}
