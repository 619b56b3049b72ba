import { z } from 'zod'
import { declaredControlSchema } from '../../contract/declared-controls'
import { a2uiComponentSchema } from '../catalogue/component-schema'

/** The deepest nesting of a board. The root is level 1. */
export const A2UI_MAX_DEPTH = 8
export const A2UI_MAX_SOURCE_ENTRIES = 200
/** A board with fewer pages has none. */
export const MIN_DASHBOARD_PAGES = 2
const MAX_COMPONENTS = 2000
const MAX_OPERANDS = 20

export const a2uiSourceLeafSchema = z.object({
  source: z.string().min(1),
  params: z.record(z.string(), z.unknown()).optional(),
  dependsOnControls: z.array(z.string()).optional(),
})

export const a2uiDerivedDescriptorSchema = z.object({
  derive: z.object({
    op: z.enum(['add', 'subtract', 'multiply', 'divide']),
    of: z.array(a2uiSourceLeafSchema).min(1).max(MAX_OPERANDS),
  }),
})

const pageSchema = z.object({ id: z.string().min(1), name: z.string().min(1), children: z.array(z.string()) })

/** A board's entries are checked one by one before (`sourceEntryIssues`), so that each gets the message of its form. */
export const a2uiSurfaceSpecSchema = z.object({
  surfaceId: z.string().optional(),
  components: z.array(a2uiComponentSchema).min(1).max(MAX_COMPONENTS),
  dataModel: z.object({
    sources: z
      .record(z.string(), z.union([a2uiDerivedDescriptorSchema, a2uiSourceLeafSchema]))
      .refine((sources) => Object.keys(sources).length <= A2UI_MAX_SOURCE_ENTRIES, {
        message: `a board reads at most ${A2UI_MAX_SOURCE_ENTRIES} entries`,
      }),
    form: z.record(z.string(), z.unknown()).optional(),
  }),
  controls: z.record(z.string(), declaredControlSchema).optional(),
  pages: z.array(pageSchema).min(MIN_DASHBOARD_PAGES).optional(),
  page: z.record(z.string(), z.unknown()).optional(),
})
