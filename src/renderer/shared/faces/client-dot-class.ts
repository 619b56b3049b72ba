const DOTS = [
  'bg-(--t-blue)',
  'bg-(--t-terra)',
  'bg-(--t-leaf)',
  'bg-(--t-purple)',
  'bg-(--t-orange)',
  'bg-(--t-pink)',
  'bg-(--t-slate)',
  'bg-(--t-olive)',
]

/** A client's colour: the same on every screen. */
export function clientDotClass(clientId: string): string {
  let sum = 0
  for (const character of clientId) sum += character.charCodeAt(0)
  return DOTS[sum % DOTS.length] ?? 'bg-muted'
}
