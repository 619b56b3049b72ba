import { TONE_CLASS } from '../controls/tone-class'

/** Gray is listed twice, so that two names in five get a neutral colour. */
const TONE_CLASSES = [TONE_CLASS.slate, TONE_CLASS.green, TONE_CLASS.terra, TONE_CLASS.gray, TONE_CLASS.gray]

/** The colours of an avatar without a photo, always the same for the same name. */
export function avatarToneClass(key: string): string {
  return TONE_CLASSES[nameHash(key) % TONE_CLASSES.length] ?? TONE_CLASS.gray
}

/** A whole number from 0 up, always the same for the same text. */
export function nameHash(key: string): number {
  let hash = 0
  for (let at = 0; at < key.length; at++) hash = (hash * 31 + key.charCodeAt(at)) | 0
  return Math.abs(hash)
}
