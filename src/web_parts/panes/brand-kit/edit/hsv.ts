import { clamp } from '../../../../bridge/clamp'

/** Hue in degrees below 360; saturation and value from 0 to 1. Unlike a code, it keeps the hue of a grey. */
export type Hsv = { readonly h: number; readonly s: number; readonly v: number }

export const clampUnit = (value: number) => clamp(value, 0, 1)

export function hexToHsv(hex: string): Hsv | null {
  if (!/^#[\da-f]{6}$/i.test(hex)) return null
  const channelAt = (start: number) => Number.parseInt(hex.slice(start, start + 2), 16) / 255
  const [r, g, b] = [channelAt(1), channelAt(3), channelAt(5)]
  const max = Math.max(r, g, b)
  const delta = max - Math.min(r, g, b)
  if (delta === 0) return { h: 0, s: 0, v: max }

  let sector = (r - g) / delta + 4
  if (max === r) sector = (g - b) / delta
  else if (max === g) sector = (b - r) / delta + 2
  return { h: (60 * sector + 360) % 360, s: delta / max, v: max }
}

export function hsvToHex({ h, s, v }: Hsv): string {
  const sector = (((h % 360) + 360) % 360) / 60
  const chroma = clampUnit(v) * clampUnit(s)
  const x = chroma * (1 - Math.abs((sector % 2) - 1))
  // biome-ignore format: a table, by sixths of the hue circle
  const sharesBySector = [[chroma, x, 0], [x, chroma, 0], [0, chroma, x], [0, x, chroma], [x, 0, chroma]]
  const shares = sharesBySector[Math.floor(sector)] ?? [chroma, 0, x]
  const channels = shares.map((share) => Math.round((share + (clampUnit(v) - chroma)) * 255))
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`.toUpperCase()
}
