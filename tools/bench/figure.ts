/** One line of the report: a measured value, and what to compare it with on the same machine in the same run. */
export type Figure = {
  readonly name: string
  readonly unit: 'ms' | 'KB' | 'MB' | '%' | 'times'
  readonly value: number
  readonly baseline: { readonly name: string; readonly value: number }
}

/** Unlike the mean, it ignores the odd run that something else on the machine disturbed. */
export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}

export async function timeOf(run: () => unknown): Promise<number> {
  const startedAt = performance.now()
  await run()
  return performance.now() - startedAt
}
