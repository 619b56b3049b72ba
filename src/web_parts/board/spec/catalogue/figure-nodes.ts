import { z } from 'zod'
import { DATASET_AGGREGATIONS } from '../../data/datasets/dataset-aggregations'
import {
  componentIdSchema,
  datasetColumnSchema,
  datasetRowsFilterSchema,
  measureSchema,
  nodeSchema,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

const A2UI_METRIC_FORMATS = ['number', 'currency', 'percent', 'duration'] as const

const figure = { title: titleSchema, data: sourceBindingSchema, width: widthSchema.optional() }

export const metricCardNode = nodeSchema('MetricCard', {
  ...figure,
  format: z.enum(A2UI_METRIC_FORMATS).optional(),
  comparison: z.literal('period-over-period').optional(),
  /** What the figure is worked out of, over a spreadsheet. */
  column: datasetColumnSchema.optional(),
  aggregate: z.enum(DATASET_AGGREGATIONS).optional(),
  compareColumn: datasetColumnSchema.optional(),
  rows: datasetRowsFilterSchema.optional(),
  /** Which figure it is, of a source that reports several. */
  measure: measureSchema.optional(),
  sparkline: z.boolean().optional(),
  /** The chart that the card's tick box shows and hides, and whether that starts on screen. */
  shows: componentIdSchema.optional(),
  shown: z.boolean().optional(),
})

/** It has no `format`: the currency of a change is the source's. */
export const deltaBadgeNode = nodeSchema('DeltaBadge', figure)
