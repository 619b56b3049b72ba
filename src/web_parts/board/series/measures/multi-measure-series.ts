import { boundTabularDataset } from '../../data/datasets/bound-tabular-dataset'
import { datasetMultiMeasureSeries } from '../../data/datasets/dataset-series'
import { isTabularSourceId } from '../../data/datasets/tabular-sources'
import type { SharedAxisOptions } from '../categories/align-measures'
import { BAR_MAX_CATEGORIES } from '../categories/category-cuts'
import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'

/** Several measures of a payload over one axis of categories. */
// Not built yet: payloads that are no tables.
export function normalizeMultiMeasureCategorySeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string,
  max = BAR_MAX_CATEGORIES,
  options: SharedAxisOptions = {},
): MeasureAxisSeries | SeriesRefusal | null {
  const bound = isTabularSourceId(source) ? boundTabularDataset(data) : null
  return bound && datasetMultiMeasureSeries(bound, measures, groupBy, max, options)
}
