/*
 * Picks the tone of a status. A canonical status has a fixed one; for others a colour with a known
 * name decides, then the hue of its hex digits, and last the tone of "open".
 */
import {
  HOUSE_TONES,
  isCanonicalIssueStatus,
  STATUS_COLOR_TONE,
  type StatusTone,
  statusColorNameFor,
} from '../../bridge/tasks/task-colors'

const GREY_SATURATION = 0.12
const HEX_COLOR = /^#?([0-9a-f]{3}|[0-9a-f]{6})$/i

type Rgb = { readonly red: number; readonly green: number; readonly blue: number }

export function statusTone(key: string, color: string | null): StatusTone {
  if (isCanonicalIssueStatus(key)) return HOUSE_TONES[key]
  const name = statusColorNameFor(color)
  return name ? STATUS_COLOR_TONE[name] : (colorTone(color) ?? HOUSE_TONES.open)
}

/** The family of a stored colour. Null for a text that is no hex colour. */
export function colorTone(color: string | null): StatusTone | null {
  const rgb = rgbOf(color)
  if (!rgb) return null
  const { hue, saturation } = hueOf(rgb)
  if (saturation < GREY_SATURATION) return 'gray'
  if (hue < 20 || hue >= 330) return 'red'
  if (hue < 70) return 'amber'
  if (hue < 185) return 'green'
  return hue < 250 ? 'blue' : 'purple'
}

function rgbOf(color: string | null): Rgb | null {
  const digits = color?.trim().match(HEX_COLOR)?.[1]
  if (!digits) return null
  // Doubles each digit of the short form: "f00" becomes "ff0000".
  const value = Number.parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16)
  return { red: value >> 16, green: (value >> 8) & 0xff, blue: value & 0xff }
}

/** As in HSL: the hue in degrees, the saturation from 0 to 1. */
function hueOf({ red, green, blue }: Rgb) {
  const max = Math.max(red, green, blue)
  const min = Math.min(red, green, blue)
  const range = max - min
  if (range === 0) return { hue: 0, saturation: 0 }
  // Only black and white would make the divisor 0, and they have returned above. For #5f5f68 this
  // is 9 / 199, about 0.045, which counts as gray.
  const saturation = range / (255 - Math.abs(max + min - 255))
  let sector = (red - green) / range + 4
  if (max === red) sector = (green - blue) / range
  else if (max === green) sector = (blue - red) / range + 2
  // Reds that lean to blue come out negative: -29.6 degrees becomes 330.4.
  return { hue: (sector * 60 + 360) % 360, saturation }
}
