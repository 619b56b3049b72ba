/** Upper-case #RRGGBB, or null for anything else. */
export function canonicalBrandHex(color: unknown): string | null {
  const text = typeof color === 'string' ? color.trim() : ''
  return /^#[\da-f]{6}$/i.test(text) ? text.toUpperCase() : null
}

/** "#6B84B0" as "107 132 176". The colour has passed `canonicalBrandHex`. */
export const hexToChannelTriple = (hex: string) => channels(hex).join(' ')

/** How far apart two colours are: 0 for the same one, about 442 for black and white. */
export function seriesSeparation(one: string, other: string): number {
  const others = channels(other)
  return Math.hypot(...channels(one).map((channel, index) => channel - (others[index] ?? 0)))
}

const channels = (hex: string) => [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16))
