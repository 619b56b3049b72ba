const LEADING_ICON_PREFIX = 'icon:'

/** What is stored for a glyph of the icon set, where an emoji or a picture's address may be stored too. */
export function formatIconValue(name: string): string {
  return `${LEADING_ICON_PREFIX}${name}`
}
