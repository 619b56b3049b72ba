import { parseEditorImageSrc } from '../pictures/editor-image-rules'
import { isLeadingIconName, type LeadingIconName } from './icon-set'

const LEADING_ICON_PREFIX = 'icon:'
/** In UTF-16 code units. The longest emoji, a family with skin tones, has 35. */
const EMOJI_ICON_MAX_LENGTH = 40
// biome-ignore lint/complexity/useRegexLiterals: TypeScript doesn't take this flag in a literal.
const ONE_EMOJI = new RegExp('^\\p{RGI_Emoji}$', 'v')

/** What stands before the name of a list or a task. */
export type LeadingIcon =
  | { readonly kind: 'icon'; readonly name: LeadingIconName }
  | { readonly kind: 'picture'; readonly src: string }
  | { readonly kind: 'emoji'; readonly char: string }

/** What is stored for a glyph of the icon set, where an emoji or a picture's address may be stored too. */
export function formatIconValue(name: string): string {
  return `${LEADING_ICON_PREFIX}${name}`
}

/** Null for no icon, and for what can't be read as one. */
export function parseLeadingIcon(value: unknown): LeadingIcon | null {
  if (typeof value !== 'string') return null
  if (value.startsWith(LEADING_ICON_PREFIX)) {
    const name = value.slice(LEADING_ICON_PREFIX.length)
    return isLeadingIconName(name) ? { kind: 'icon', name } : null
  }
  if (isPictureIconValue(value)) return { kind: 'picture', src: value }
  return value.length <= EMOJI_ICON_MAX_LENGTH && ONE_EMOJI.test(value) ? { kind: 'emoji', char: value } : null
}

/** The address of a picture that the icon picker has stored. */
const isPictureIconValue = (value: string) => parseEditorImageSrc(value) !== null
