/** One line of the table: what was measured, beside the least that it could be on this machine in this run. */
export type Figure = {
  readonly name: string
  readonly unit: 'ms' | 'KB' | 'MB' | '%'
  readonly measured: number
  readonly baseline: { readonly name: string; readonly measured: number }
}

/** Robust against the one run that something else on the machine disturbed. */
export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}
