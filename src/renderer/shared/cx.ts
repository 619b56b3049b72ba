/** One class list from several: what doesn't count as true is left out. */
export function cx(...classes: unknown[]): string {
  return classes.filter(Boolean).join(' ')
}
