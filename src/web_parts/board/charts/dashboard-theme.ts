/** The named palettes. `board-themes.css` has their colours. */
export const DASHBOARD_THEMES = ['ocean', 'sunset', 'forest'] as const
export type DashboardPalette = (typeof DASHBOARD_THEMES)[number]

/** Takes its colours from the workspace's brand. */
export const BRAND_DASHBOARD_THEME = 'brand'
/**
 * Adding a name to DASHBOARD_THEMES extends the settings and both types at once.
 */
export const DASHBOARD_THEME_SETTINGS = [...DASHBOARD_THEMES, BRAND_DASHBOARD_THEME] as const
export type DashboardTheme = (typeof DASHBOARD_THEME_SETTINGS)[number]

/**
 * Accepts exact matches only: 'ocean' comes back as it is, while 'Ocean', a number or undefined
 * gives null.
 */
export function normaliseDashboardTheme(setting: unknown): DashboardTheme | null {
  return DASHBOARD_THEME_SETTINGS.find((theme) => theme === setting) ?? null
}

function isNamedDashboardPalette(theme: unknown): theme is DashboardPalette {
  return DASHBOARD_THEMES.some((palette) => palette === theme)
}

/**
 * The brand setting and null both give an empty object, so spreading the result sets no attribute.
 */
export function boardPaletteAttributes(theme: DashboardTheme | null): { readonly 'data-board-palette'?: string } {
  return isNamedDashboardPalette(theme) ? { 'data-board-palette': theme } : {}
}
