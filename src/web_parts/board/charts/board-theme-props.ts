import './board-themes.css'
import type { CSSProperties } from 'react'
import { z } from 'zod'
import { colors } from '../../kit/design-tables'
import { canonicalBrandHex, hexToChannelTriple } from './brand-colors'
import { BRAND_DASHBOARD_THEME, boardPaletteAttributes, type DashboardTheme } from './dashboard-theme'

const address = z.string().min(1).nullable().catch(null)
const seriesSchema = z.object({ light: z.array(z.unknown()).catch([]), dark: z.array(z.unknown()).catch([]) })

/** A field that can't be read counts as missing. */
export const dashboardBrandSchema = z.object({
  /** Where the brand was taken from. */
  source: z.string().catch(''),
  logoUrl: address,
  logoDarkUrl: address,
  /** Ten colours each, as #RRGGBB. */
  series: seriesSchema.catch({ light: [], dark: [] }),
})
export type DashboardBrand = Readonly<z.infer<typeof dashboardBrandSchema>>
export type BrandSeries = DashboardBrand['series']

/** The theme in effect. The brand's needs a brand. */
export function effectiveDashboardTheme(theme: DashboardTheme | null, brand: unknown): DashboardTheme | null {
  return theme === BRAND_DASHBOARD_THEME && !brand ? null : theme
}

/** The brand, on a board that shows its logo and colours. */
export function shownBrand(theme: DashboardTheme | null, brand: DashboardBrand | null): DashboardBrand | null {
  return theme === BRAND_DASHBOARD_THEME ? brand : null
}

/** The attributes that give everything inside an element the theme's chart colours. */
export function boardThemeProps(theme: DashboardTheme | null, brand: DashboardBrand | null) {
  const shown = shownBrand(theme, brand)
  return shown ? { 'data-board-brand': '', style: brandSeriesStyle(shown.series) } : boardPaletteAttributes(theme)
}

/** The brand's colours as style variables. For one that is missing or can't be read, the usual one stands in. */
function brandSeriesStyle({ light, dark }: BrandSeries): CSSProperties {
  const variables: Record<string, string> = {}
  for (const [index, usual] of colors.chartSeriesPalette.entries()) {
    variables[`--board-brand-light-${index}`] = triple(light[index], usual.light)
    variables[`--board-brand-dark-${index}`] = triple(dark[index], usual.dark)
  }
  return variables
}

const triple = (color: unknown, fallback: string) => hexToChannelTriple(canonicalBrandHex(color) ?? fallback)
