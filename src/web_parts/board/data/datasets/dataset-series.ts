import type { CategorySeries } from '../../series/categories/category-series'
import type { TrendSeries } from '../../series/trends/trend-series'
import type { TabularDataset } from './tabular-dataset'

// Not built yet.
export function datasetCategorySeries(
  _bound: TabularDataset,
  _metric?: string | null,
  _groupBy?: string | null,
): CategorySeries | null {
  return null
}

// Not built yet.
export function datasetCategoryRefusal(
  _bound: TabularDataset,
  _sourceName: string,
  _groupBy?: string | null,
  _metric?: string | null,
): string | null {
  return null
}

// Not built yet.
export function datasetTrendSeries(_bound: TabularDataset, _metric?: string | null): TrendSeries | null {
  return null
}
