import { TONE_CLASS } from '../controls/tone-class'

/** Gray is listed twice, so that two names in five get a neutral colour. */
const TONE_CLASSES = [TONE_CLASS.slate, TONE_CLASS.green, TONE_CLASS.terra, TONE_CLASS.gray, TONE_CLASS.gray]

const PALETTES = ['blue', 'green', 'rose', 'violet', 'zinc'] as const
export type Palette = (typeof PALETTES)[number]

const PALETTE_CLASS: Readonly<Record<Palette, string>> = {
  blue: TONE_CLASS.slate,
  green: TONE_CLASS.green,
  rose: TONE_CLASS.terra,
  violet: TONE_CLASS.olive,
  zinc: TONE_CLASS.gray,
}

/** The colours of an avatar without a photo, always the same for the same name. */
export function avatarToneClass(key: string): string {
  return TONE_CLASSES[hashOf(key) % TONE_CLASSES.length] ?? TONE_CLASS.gray
}

/** The same by user id, as the web app does it. */
export function userToneClass(userId: string): string {
  return PALETTE_CLASS[paletteFor(userId)]
}

export function paletteFor(id: string): Palette {
  return PALETTES[hashOf(id) % PALETTES.length] ?? 'zinc'
}

export function hashOf(text: string): number {
  let hash = 0
  for (let at = 0; at < text.length; at++) hash = (hash * 31 + text.charCodeAt(at)) | 0
  return Math.abs(hash)
}
