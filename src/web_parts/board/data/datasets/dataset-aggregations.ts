/** What a figure card can work out of one column. */
export const DATASET_AGGREGATIONS = ['count', 'total', 'average'] as const

export type DatasetAggregation = (typeof DATASET_AGGREGATIONS)[number]
