import { SOURCE_REGISTRY } from '../data/registry/source-registry'

type HonouringSource = { readonly source: string; readonly condition?: string }

/** The sources whose read changes with a board's date range. */
export function reachableHonouringSources(): readonly HonouringSource[] {
  return Object.entries(SOURCE_REGISTRY).flatMap(([source, { honoursDateRange }]) => {
    if (!honoursDateRange) return []
    return [honoursDateRange === true ? { source } : { source, condition: honoursDateRange.condition }]
  })
}

/** "a, b or c (only when …)". */
export function honouringSourcesList(quote: (source: string) => string, leftOut: ReadonlySet<string>): string {
  const names = reachableHonouringSources()
    .filter(({ source }) => !leftOut.has(source))
    .map(({ source, condition }) => (condition ? `${quote(source)} (only when ${condition})` : quote(source)))
  const last = names.pop()
  if (last === undefined) return 'no source currently honours a date range'
  return names.length > 0 ? `${names.join(', ')} or ${last}` : last
}
