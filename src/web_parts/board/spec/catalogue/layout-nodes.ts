import { z } from 'zod'
import { askedForSchema, componentIdSchema, nodeSchema, titleSchema, widthSchema } from './shared-properties'

const TEXT_MAX_LENGTH = 20_000

const children = z.array(componentIdSchema)
const width = widthSchema.optional()
/** When an agent wrote the text, as an instant. */
const writtenAt = z.string().optional()

export const columnNode = nodeSchema('Column', { children, width })

/** Its children stand side by side on the grid. */
export const rowNode = nodeSchema('Row', { children, width })

export const sectionNode = nodeSchema('Section', {
  children,
  title: titleSchema.optional(),
  caption: z.string().optional(),
  writtenAt,
  width,
})

export const textNode = nodeSchema('Text', {
  /** Markdown. */
  text: z.string().max(TEXT_MAX_LENGTH),
  /** The person's own words that asked for it. */
  askedFor: askedForSchema.optional(),
  writtenAt,
  width,
})
