/** Joins class names, skipping falsy values. */
export function cx(...classes: unknown[]): string {
  return classes.filter(Boolean).join(' ')
}
