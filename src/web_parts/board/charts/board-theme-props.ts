import './board-themes.css'
import type { CSSProperties } from 'react'
import { z } from 'zod'
import { BRAND_SERIES_LENGTH, canonicalBrandHex, hexToChannelTriple } from './brand-colors'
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

/** The charts' usual colours. They stand in for those that a brand lacks. */
const DEFAULT_LIGHT = '#6B84B0 #B08535 #5D9F95 #B06B86 #8A9152 #8B7AB1 #8A8A92 #B5715A #6C89A9 #5D9E66'.split(' ')
const DEFAULT_DARK = '#9DB1D5 #D6AF66 #8CC7BE #D59DB3 #B9C079 #B8ACD6 #B2B2C0 #D8A18E #9DB5CF #8BC693'.split(' ')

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

/** The brand's colours as style variables. A colour that can't be read is replaced alone. */
function brandSeriesStyle({ light, dark }: BrandSeries): CSSProperties {
  const variables: Record<string, string> = {}
  for (let index = 0; index < BRAND_SERIES_LENGTH; index += 1) {
    variables[`--board-brand-light-${index}`] = triple(light[index], DEFAULT_LIGHT[index])
    variables[`--board-brand-dark-${index}`] = triple(dark[index], DEFAULT_DARK[index])
  }
  return variables
}

const triple = (color: unknown, fallback = '#000000') => hexToChannelTriple(canonicalBrandHex(color) ?? fallback)
