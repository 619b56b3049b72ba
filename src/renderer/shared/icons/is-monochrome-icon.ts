const MONOCHROME_CONNECTOR_ICONS = new Set([
  './connector-icons/custom-mcp.svg',
  './connector-icons/github.svg',
  './connector-icons/notion.svg',
  './connector-icons/omnisend.svg',
])

/** These are black artwork, which the dark theme must invert. */
export function isMonochromeIcon(iconPath: string | null | undefined): boolean {
  return MONOCHROME_CONNECTOR_ICONS.has(iconPath ?? '')
}
