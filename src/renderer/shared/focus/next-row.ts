/**
 * The active row of a list under a text field after a key, or null for other keys. It wraps around at both ends. Home,
 * End and the side arrows are left to the field.
 */
export function nextRow(key: string, active: number, count: number): number | null {
  if (count <= 0) return null
  if (key === 'ArrowDown') return (active + 1) % count
  if (key === 'ArrowUp') return active <= 0 ? count - 1 : active - 1
  return null
}
