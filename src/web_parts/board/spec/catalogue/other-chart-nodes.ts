/*
 * Builds the schemas for the funnel, map, heatmap and timeline, which share a title, a source
 * binding and an optional width. Each kind then names the columns or measures it draws, and the
 * funnel also checks its steps as a sequence.
 */
import { z } from 'zod'
import {
  FUNNEL_MAX_STEPS,
  FUNNEL_MIN_STEPS,
  FUNNEL_OUT_OF_ORDER_REASON,
  FUNNEL_STEP_MEASURES,
  funnelStepsInOrder,
} from '../../series/funnels/funnel-steps'
import {
  categoryColumnSchema,
  measureSchema,
  nodeSchema,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

const chart = { title: titleSchema, data: sourceBindingSchema, width: widthSchema.optional() }

/**
 * Leaving out "steps" skips its checks. A given list needs distinct steps in the order
 * funnelStepsInOrder accepts: three entries with one repeated make a set of two, so the sizes
 * differ and it fails.
 */
export const funnelChartNode = nodeSchema('FunnelChart', {
  ...chart,
  steps: z
    .array(z.enum(FUNNEL_STEP_MEASURES))
    .min(FUNNEL_MIN_STEPS)
    .max(FUNNEL_MAX_STEPS)
    .refine((steps) => new Set(steps).size === steps.length, 'a funnel step can appear only once')
    .refine(funnelStepsInOrder, FUNNEL_OUT_OF_ORDER_REASON)
    .optional(),
})

export const geoMapNode = nodeSchema('GeoMap', { ...chart, metric: measureSchema.optional() })

export const heatmapNode = nodeSchema('Heatmap', {
  ...chart,
  metric: measureSchema,
  rowBy: categoryColumnSchema,
  columnBy: categoryColumnSchema,
})

const timelineColumnSchema = categoryColumnSchema

export const timelineNode = nodeSchema('Timeline', {
  ...chart,
  label: timelineColumnSchema,
  start: timelineColumnSchema,
  /** The last day counts. */
  end: timelineColumnSchema,
  lane: timelineColumnSchema.optional(),
})
