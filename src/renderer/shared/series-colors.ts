/** What SVG shapes fill or stroke with. The main series comes first, then the comparison; categories go by rank. */
export const SERIES_TEXT = [
  'text-chart-0',
  'text-chart-1',
  'text-chart-2',
  'text-chart-3',
  'text-chart-4',
  'text-chart-5',
  'text-chart-6',
  'text-chart-7',
  'text-chart-8',
  'text-chart-9',
] as const

/** The same colours, for bars and swatches. */
export const SERIES_BG = [
  'bg-chart-0',
  'bg-chart-1',
  'bg-chart-2',
  'bg-chart-3',
  'bg-chart-4',
  'bg-chart-5',
  'bg-chart-6',
  'bg-chart-7',
  'bg-chart-8',
  'bg-chart-9',
] as const

/** The palettes start over after their last colour. */
export const seriesAt = (palette: typeof SERIES_TEXT | typeof SERIES_BG, position: number) =>
  palette[position % palette.length]
