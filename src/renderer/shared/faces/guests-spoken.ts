import { counted } from '../../../bridge/counted'

/** The screen reader text of an avatar stack: "With Ann, Jean and 3 more". */
export function guestsSpoken(names: readonly (string | null | undefined)[], max: number): string {
  const named = names.slice(0, max).filter((name) => name?.trim())
  const others = names.length - named.length
  if (named.length === 0) return `With ${counted(others, 'guest')}`
  if (others > 0) return `With ${named.join(', ')} and ${others} more`
  const last = named.pop()
  return named.length === 0 ? `With ${last}` : `With ${named.join(', ')} and ${last}`
}
