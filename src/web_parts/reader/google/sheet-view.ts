import { z } from 'zod'

const cellSchema = z.union([z.string(), z.number(), z.boolean(), z.null()]).transform((cell) => String(cell ?? ''))

const tabSchema = z.object({
  /** From 1. */
  tabNumber: z.number(),
  /** May be fewer, and shorter, than the tab has. */
  rows: z.array(z.array(cellSchema)),
  totalRows: z.number(),
  totalColumns: z.number(),
})

const sheetAnswerSchema = tabSchema.extend({
  sheetNames: z.array(z.string()),
  tabCount: z.number(),
  tabs: z.array(z.unknown()).catch([]),
})

/** One tab of a Google sheet. `tabs` are others that came along with it. */
export type SheetView = Omit<z.infer<typeof sheetAnswerSchema>, 'tabs'> & {
  readonly tabs?: readonly z.infer<typeof tabSchema>[]
}

/** A carried tab that is malformed is left out, and read by itself when it is opened. */
export function parseSheetView(value: unknown): SheetView | null {
  const { data } = sheetAnswerSchema.safeParse(value)
  if (!data) return null
  const tabs = data.tabs.flatMap((tab) => tabSchema.safeParse(tab).data ?? [])
  return { ...data, tabs: tabs.filter((tab) => isCarriedTab(tab, data.sheetNames.length)) }
}

function isCarriedTab({ tabNumber }: z.infer<typeof tabSchema>, tabCount: number): boolean {
  return Number.isInteger(tabNumber) && tabNumber >= 1 && tabNumber <= tabCount
}

/** Each with its index, from 0. */
export function carriedViews({ tabs = [], tabCount, sheetNames }: SheetView): (readonly [number, SheetView])[] {
  return tabs.map((tab) => [tab.tabNumber - 1, { ...tab, tabCount, sheetNames }])
}

/** "A" to "Z", then "AA". */
export function sheetColumnLabels(count: number): string[] {
  return Array.from({ length: count }, (_, index) => columnLabel(index))
}

function columnLabel(index: number): string {
  const letter = String.fromCharCode(65 + (index % 26))
  return index < 26 ? letter : columnLabel(Math.floor(index / 26) - 1) + letter
}
