import { TONE_CLASS } from '../controls/tone-class'

/** Gray stands twice: two names in five stay quiet. */
const TONE_CLASSES = [TONE_CLASS.slate, TONE_CLASS.green, TONE_CLASS.terra, TONE_CLASS.gray, TONE_CLASS.gray]

/** The ground and ink of a face without a photo: the same for the same name, on every screen and every computer. */
export function avatarToneClass(key: string): string {
  let hash = 0
  for (let at = 0; at < key.length; at++) hash = (hash * 31 + key.charCodeAt(at)) | 0
  return TONE_CLASSES[Math.abs(hash) % TONE_CLASSES.length] ?? TONE_CLASS.gray
}
