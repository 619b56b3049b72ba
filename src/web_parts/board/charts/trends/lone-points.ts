/** Whether a value has none on either side. No line touches it, so it needs a dot. */
export function isLone(values: readonly (number | null)[], index: number): boolean {
  const has = (at: number) => typeof values[at] === 'number'
  return has(index) && !has(index - 1) && !has(index + 1)
}
