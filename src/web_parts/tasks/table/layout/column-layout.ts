// The order and the widths of a Table's columns, as a person left them in one place. The web app's list keeps its
// layout in the same form, so what this Table has no use for is carried over.
import { z } from 'zod'

const keys = z
  .unknown()
  .array()
  .transform((items) => items.filter((item) => typeof item === 'string'))

const sortSchema = z.object({ key: z.string().min(1), dir: z.enum(['asc', 'desc']) })

const layoutSchema = z.object({
  order: keys.optional().catch(undefined),
  widths: z.record(z.string(), z.unknown()).transform(cleanWidths).optional().catch(undefined),
  hidden: keys.optional().catch(undefined),
  shown: keys.optional().catch(undefined),
  sort: sortSchema.optional().catch(undefined),
})
export type ListTabColumnLayout = Readonly<Partial<z.infer<typeof layoutSchema>>>

/** Null for anything but a record. A member that can't be read is dropped alone. */
export function parseListTabColumnLayout(value: unknown): ListTabColumnLayout | null {
  const layout = layoutSchema.safeParse(value).data
  return layout ? Object.fromEntries(Object.entries(layout).filter(([, member]) => member !== undefined)) : null
}

/** In pixels, by column key. */
function cleanWidths(widths: Readonly<Record<string, unknown>>): Readonly<Record<string, number>> {
  const isWidth = (width: unknown): width is number => typeof width === 'number' && Number.isFinite(width) && width > 0
  return Object.fromEntries(Object.entries(widths).flatMap(([key, width]) => (isWidth(width) ? [[key, width]] : [])))
}

/** `order` as far as the neighbours know it, with each key that it lacks after the one that precedes it there. */
function spliceMissing(order: readonly string[], neighbours: readonly string[]): string[] {
  const known = new Set(neighbours)
  return withMissing(
    order.filter((key) => known.has(key)),
    neighbours,
  )
}

/** The full order after a move among the columns that the table shows. Those that it doesn't show stay in place. */
export function mergeReportedOrder(full: readonly string[], reported: readonly string[]): string[] {
  return spliceMissing(reported, withMissing(full, reported))
}

/** The stored layout after such a move. */
export function withReportedOrder(
  layout: ListTabColumnLayout | null,
  columnKeys: readonly string[],
  reported: readonly string[],
): ListTabColumnLayout {
  return { ...layout, order: mergeReportedOrder(fullOrder(layout, columnKeys), reported) }
}

/** Every column once, in the saved order. It also holds saved columns that aren't in the place now. */
export function fullOrder(layout: ListTabColumnLayout | null, columnKeys: readonly string[]): string[] {
  return withMissing(layout?.order ?? [], columnKeys)
}

function withMissing(order: readonly string[], source: readonly string[]): string[] {
  const result = [...new Set(order)]
  const keys = [...new Set(source)]
  for (const [at, key] of keys.entries()) {
    if (result.includes(key)) continue
    const previous = keys[at - 1]
    result.splice(previous === undefined ? 0 : result.indexOf(previous) + 1, 0, key)
  }
  return result
}
